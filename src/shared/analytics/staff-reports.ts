/** What the server reports about trainers and managers. Rates are fractions from 0 to 1. */
import { z } from 'zod';
import { countOrZero as count, serverList, textOrEmpty } from '../core/lenient';

/**
 * Both null and a missing field pass and stay as they are, where a count goes through countOrZero.
 * Code that shows a mean must therefore tell "no value" from a real 0, for example a retention of
 * 0.
 */
const mean = z.number().nullish();

/**
 * The loose object keeps fields that are not listed here instead of dropping them, typed as
 * unknown. Only trainerId must be a string; the means may be absent.
 */
const trainerKpi = z.looseObject({
  trainerId: z.string(),
  activeClients: count,
  sessionsDelivered: count,
  avgSessionRating: mean,
  messagesSent: count,
  notesWritten: count,
  avgResponseHours: mean,
  clientRetentionRate: mean,
});

const managerKpi = z.looseObject({
  managerId: z.string(),
  trainerCount: count,
  totalClients: count,
  activeClients: count,
  totalSessions: count,
  avgTrainerRetention: mean,
  totalMessages: count,
});

/**
 * The comparison needs this object itself, even though the mean inside it may be null or absent.
 */
const benchmarks = z.looseObject({ avgRetention: mean });

/** The time that one member spent in one area, and on one client, during one bucket. */
const activityRow = z.looseObject({
  /** The instant at which the bucket starts. */
  bucket: z.string(),
  user_id: z.string().nullish(),
  client_id: z.string().nullish(),
  feature_area: textOrEmpty,
  total_seconds: count,
});

/**
 * One schema for each kind of answer. A single trainer or manager is the bare record, while lists
 * sit under a key, so the two shapes cannot be swapped.
 */
export const staffResponses = {
  trainer: trainerKpi,
  trainers: z.looseObject({ trainers: serverList(trainerKpi) }),
  comparison: z.looseObject({ trainers: serverList(trainerKpi), benchmarks }),
  manager: managerKpi,
  managers: z.looseObject({ managers: serverList(managerKpi) }),
  activity: z.looseObject({ rows: serverList(activityRow) }),
};

export type TrainerKPI = z.infer<typeof trainerKpi>;
export type ManagerKPI = z.infer<typeof managerKpi>;
export type StaffBenchmarks = z.infer<typeof benchmarks>;
export type StaffTrainers = z.infer<typeof staffResponses.trainers>;
export type StaffComparison = z.infer<typeof staffResponses.comparison>;
export type StaffManagers = z.infer<typeof staffResponses.managers>;
export type StaffActivityResult = z.infer<typeof staffResponses.activity>;

/**
 * One text for three failures: a bound that is no string, an empty bound, and filters that are no
 * object at all.
 */
const UNBOUNDED = 'from and to are required';
/**
 * The type check alone would let '' through, so min(1) turns it away with the same text.
 */
const bound = z.string(UNBOUNDED).min(1, UNBOUNDED);

export const staffActivityFiltersSchema = z.object(
  {
    from: bound,
    to: bound,
    bucket: z.enum(['day', 'week']).optional(),
    userId: z.string().optional(),
    clientId: z.string().optional(),
    featureArea: z.string().optional(),
  },
  UNBOUNDED,
);
export type StaffActivityFilters = z.infer<typeof staffActivityFiltersSchema>;
