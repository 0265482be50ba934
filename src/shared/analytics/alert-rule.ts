import { z } from 'zod';
import { orNull } from '../core/lenient';

/** A company-wide rule by which the server raises alerts about clients. */
export const alertRuleSchema = z.object({
  rule_kind: z.string(),
  enabled: z.boolean(),
  thresholds: orNull(z.record(z.string(), z.number()).default({})),
});

/** A half-typed threshold goes out as text; the server refuses it in its own words. */
export const alertRuleChangeSchema = z.strictObject({
  enabled: z.boolean(),
  thresholds: z.record(z.string(), z.union([z.number(), z.string()])),
});

export type AlertRule = z.infer<typeof alertRuleSchema>;
export type AlertRuleChange = z.infer<typeof alertRuleChangeSchema>;
