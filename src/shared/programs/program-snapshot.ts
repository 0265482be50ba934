import { asRecord, isRecord, isText } from '../core/guards';
import type { EntryKind } from '../training/activity-entry';

export interface ProgramEntry {
  readonly id: string;
  readonly exercise_id: string | null;
  readonly kind: EntryKind;
  readonly activity_type: string | null;
  readonly order_index: number;
  readonly prescription: unknown;
  readonly notes: string | null;
}

export interface ProgramWorkout {
  readonly id: string;
  readonly name: string;
  readonly day_index: number | null;
  readonly order_in_day: number | null;
  readonly specific_dates: readonly string[] | null;
  readonly notes: string | null;
  readonly entries: readonly ProgramEntry[];
}

export interface ProgramPlan {
  readonly id: string;
  readonly name: string;
  readonly start_date: string | null;
  readonly end_date: string | null;
  readonly workouts: readonly ProgramWorkout[];
}

export interface ProgramPhase {
  readonly id: string;
  readonly name: string;
  readonly start_date: string | null;
  readonly end_date: string | null;
  readonly plans: readonly ProgramPlan[];
}

/** A compiled program, laid out on the calendar. */
export interface ProgramSnapshot {
  readonly source: { readonly id: string; readonly content_version: number };
  readonly start_date: string;
  readonly phases: readonly ProgramPhase[];
}

/** A program as it was adopted. Company and contract are null for a personal one. */
export interface ProgramInstance {
  readonly id: string;
  readonly user_id: string;
  readonly company_id: string | null;
  readonly client_contract_id: string | null;
  readonly created_by: string;
  readonly created_at: string;
  readonly snapshot: ProgramSnapshot;
}

/** Whether the lists named by `levels` nest all the way down, with an id on every part. */
function nests(parent: unknown, [level, ...below]: readonly string[]): boolean {
  if (level === undefined) return true;
  const parts = asRecord(parent)[level];
  return (
    Array.isArray(parts) && parts.every((part) => isText(asRecord(part).id) && nests(part, below))
  );
}

/** Checks the structure that readers walk, not every value. */
const isProgramSnapshot = (value: unknown): value is ProgramSnapshot =>
  isRecord(asRecord(value).source) && nests(value, ['phases', 'plans', 'workouts', 'entries']);

export function isProgramInstance(value: unknown): value is ProgramInstance {
  const { id, created_at, snapshot } = asRecord(value);
  const hasInstant = isText(created_at) && !Number.isNaN(Date.parse(created_at));
  return isText(id) && hasInstant && isProgramSnapshot(snapshot);
}
