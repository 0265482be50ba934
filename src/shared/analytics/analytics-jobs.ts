/** Analyses that the server's worker runs, and the presets that they are started from. */
import { z } from 'zod';
import { orNull, textOrEmpty } from '../core/lenient';

const PRESET_TYPES = ['trend', 'correlation', 'dashboard'] as const;
const ANALYTICS_JOB_TYPES = [...PRESET_TYPES, 'cohort', 'funnel'] as const;
export const analyticsJobTypeSchema = z.enum(ANALYTICS_JOB_TYPES);
export type AnalyticsJobType = (typeof ANALYTICS_JOB_TYPES)[number];

/** The worker defines the fields, by job type. */
export const jobConfigSchema = z.record(z.string(), z.unknown());
export type AnalyticsJobConfig = Readonly<z.infer<typeof jobConfigSchema>>;

/** Type and status are open texts: one job of a newer server must not fail the whole list. */
export const analyticsJobSchema = z.looseObject({
  id: z.string(),
  clientId: textOrEmpty,
  companyId: textOrEmpty,
  jobType: z.string(),
  status: z.string(),
  createdAt: orNull(z.string().optional()),
  errorMessage: z.string().nullish(),
  /** Any list or map in it may be null when it is empty. */
  result: z.unknown().optional(),
  paramsHash: z.string().nullish(),
  expiresAt: z.string().nullish(),
});
export type AnalyticsJob = z.infer<typeof analyticsJobSchema>;

export const jobResponseSchema = z.looseObject({ job: analyticsJobSchema });
export type SubmitAnalyticsJobResponse = z.infer<typeof jobResponseSchema>;

export const jobOptionsSchema = z.strictObject({
  presetId: z.string().optional(),
  forceRecompute: z.boolean().optional(),
});
export type AnalyticsJobOptions = z.infer<typeof jobOptionsSchema>;

export const analyticsPresetSchema = z.looseObject({
  id: z.string(),
  name: textOrEmpty,
  description: z.string().nullish(),
  scope: z.enum(['system', 'company', 'trainer']),
  type: z.enum(PRESET_TYPES),
  config: orNull(jobConfigSchema.default({})),
});
export type AnalyticsPreset = z.infer<typeof analyticsPresetSchema>;

const INCOMPLETE = 'name, type, and config are required';

export const createPresetSchema = z.object(
  {
    name: z.string(INCOMPLETE).min(1, INCOMPLETE),
    type: z.enum(PRESET_TYPES, INCOMPLETE),
    config: z.record(z.string(), z.unknown(), INCOMPLETE),
    scope: z.enum(['company', 'trainer']).optional(),
    description: z.string().optional(),
  },
  INCOMPLETE,
);
export type CreateAnalyticsPresetInput = z.infer<typeof createPresetSchema>;

const UNCHANGED = 'name or config required';

export const updatePresetSchema = z
  .object(
    {
      name: z.string().optional(),
      description: z.string().optional(),
      config: jobConfigSchema.optional(),
    },
    UNCHANGED,
  )
  .refine(({ name, config }) => Boolean(name || config), UNCHANGED);
export type UpdateAnalyticsPresetInput = z.infer<typeof updatePresetSchema>;
