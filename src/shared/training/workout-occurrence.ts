import { asRecord, isRecord, isUuid, type UnknownRecord } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import type { TableRow } from '../sdk/table-row';

/** One workout of a client's plan on one day. */
export interface WorkoutOccurrenceIdentity {
  readonly workoutId: string;
  readonly clientContractId: string;
  readonly date: string;
}

export interface WorkoutOccurrenceTarget {
  readonly identity: WorkoutOccurrenceIdentity;
  readonly workout: TableRow<'workouts'>;
  readonly plan: TableRow<'workout_plans'>;
  readonly exercises: readonly {
    readonly row: TableRow<'workout_exercises'>;
    readonly catalog: TableRow<'exercises'> | null;
  }[];
  /** The client's workout override of that day. */
  readonly override: TableRow<'day_overrides'> | null;
  readonly clientUserId: string;
}

/** Stored prescriptions by the id of their `workout_exercises` row. */
export type DatedPrescriptions = Readonly<Record<string, UnknownRecord>>;

export interface WorkoutOccurrenceSaveInput extends WorkoutOccurrenceIdentity {
  readonly exercisePrescriptions: DatedPrescriptions;
  /** By the same ids: each row's `updated_at` as the editor loaded it. */
  readonly sourceVersions: Readonly<Record<string, string | null>>;
  readonly expectedOverrideId?: string;
  readonly expectedUpdatedAt?: string;
  /** Sent earlier and without a response: what the server holds of them is no change elsewhere. */
  readonly unanswered?: readonly DatedPrescriptions[];
}

const isDatedPrescriptions = (value: unknown): value is DatedPrescriptions =>
  isRecord(value) && Object.entries(value).every(([id, entry]) => isUuid(id) && isRecord(entry));

/** A write replaces the whole payload of a day, so its adjusted targets have to travel with it. */
export function withAdjustedTargets(replacement: unknown, stored: unknown) {
  const { workout_prescriptions } = jsonRecord(stored);
  return workout_prescriptions ? { ...asRecord(replacement), workout_prescriptions } : replacement;
}

/** The targets that a day override sets for one workout. Null when the payload is malformed. */
export function workoutPrescriptionsForDate(
  payload: unknown,
  workoutId: string,
): DatedPrescriptions | null {
  let level: unknown = payload ?? {};
  for (const key of ['workout_prescriptions', workoutId]) {
    if (!isRecord(level)) return null;
    level = level[key] ?? {};
  }
  return isDatedPrescriptions(level) ? level : null;
}
