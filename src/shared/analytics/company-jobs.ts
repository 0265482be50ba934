/** The results of the two jobs that cover the whole company. Rates are fractions from 0 to 1. */
import { z } from 'zod';
import { countOrZero as count, serverList } from '../core/lenient';

const cohortBucket = z.object({
  /** `YYYY-MM` */
  cohortMonth: z.string(),
  totalClients: count,
  activeClients: count,
  churnedClients: count,
  retentionRate: z.number(),
  avgContractMonths: z.number(),
});
export type CohortBucket = z.infer<typeof cohortBucket>;

const retentionPoint = z.object({
  monthsSinceStart: count,
  retentionRate: z.number(),
  clientsRemaining: count,
  clientsTotal: count,
});
export type RetentionPoint = z.infer<typeof retentionPoint>;

/** Both are oldest first. */
export const cohortResultSchema = z.object({
  cohorts: serverList(cohortBucket),
  retention: z
    .record(z.string(), serverList(retentionPoint))
    .nullable()
    .transform((series) => series ?? {}),
});
export type CohortResult = z.infer<typeof cohortResultSchema>;

/** In the funnel's order, each with the field that counts it. */
export const FUNNEL_STAGES = [
  { key: 'invited', field: 'invitationsSent' },
  { key: 'accepted', field: 'invitationsAccepted' },
  { key: 'contracted', field: 'contractsCreated' },
  { key: 'firstSession', field: 'firstSession' },
  { key: 'active30d', field: 'active30d' },
] as const;
export const STAGE_KEYS = FUNNEL_STAGES.map(({ key }) => key);

const funnelStages = z.object({
  invitationsSent: count,
  invitationsAccepted: count,
  contractsCreated: count,
  firstSession: count,
  active30d: count,
  overallConversion: z.number(),
});
export type FunnelStages = z.infer<typeof funnelStages>;

const dropOff = z.object({
  /** The stage that the largest share did not reach. */
  biggestDropStage: z.string(),
  dropRate: z.number(),
  recommendation: z.string().nullish(),
});
export type DropOffAnalysis = z.infer<typeof dropOff>;

const trainerFunnel = funnelStages.extend({
  trainerId: z.string(),
  trainerName: z.string().nullish(),
});
export type TrainerFunnel = z.infer<typeof trainerFunnel>;

export const funnelResultSchema = z.object({
  stages: funnelStages.nullable(),
  dropOff: dropOff.nullish(),
  byTrainer: serverList(trainerFunnel),
});
export type FunnelResult = z.infer<typeof funnelResultSchema>;
