import {
  DAILY_MIRROR_ROW_PREFIX,
  DAILY_MIRROR_SOURCES,
  DAILY_MIRROR_V2_KEYS,
} from '@shared/metrics/daily-mirror';
import { z } from 'zod';

const source = z.enum(DAILY_MIRROR_SOURCES);
const day = z.string().regex(/^\d{4}-\d{2}-\d{2}$/);

/**
 * A day's value as the server gave it, in the shape of a metric entry so that readers treat it as
 * one. Nothing but the daily cache writes such rows.
 */
export const MetricDailyProjectedRowSchema = z.strictObject({
  id: z.string().startsWith(DAILY_MIRROR_ROW_PREFIX),
  user_id: z.string(),
  company_id: z.string(),
  metric_key: z.enum(DAILY_MIRROR_V2_KEYS),
  measured_at: z.string(),
  value_number: z.number(),
  source_type: source,
  source_id: z.string().nullable(),
  source_name: z.string().optional(),
  deleted_at: z.null(),
  updated_at: z.string(),
  __dailyMirror: z.literal(true),
  __dailyMirrorDay: day,
  __dailyMirrorCount: z.number(),
  __dailyMirrorAggregation: z.enum(['sum', 'avg', 'latest']),
  __dailyMirrorLastValue: z.number().nullable(),
  __dailyMirrorSourceTypes: z.array(source).min(1),
});

export type MetricDailyProjectedRow = z.infer<typeof MetricDailyProjectedRowSchema>;
