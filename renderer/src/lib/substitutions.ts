import { DAY_MS, HOUR_MS } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import type { TableRow } from '@shared/sdk/table-row';

export type Substitution = TableRow<'trainer_substitutions'>;

export type SubstitutionState = 'active' | 'upcoming' | 'ended' | 'cancelled';

/** Both bounds are inclusive. Without an end a substitution covers nobody, so it counts as ended. */
export function substitutionState(
  { status, starts_at, ends_at }: Pick<Substitution, 'status' | 'starts_at' | 'ends_at'>,
  now: number,
): SubstitutionState {
  if (status === 'cancelled') return 'cancelled';
  if (status !== 'active' || !ends_at || Date.parse(ends_at) < now) return 'ended';
  return starts_at && Date.parse(starts_at) > now ? 'upcoming' : 'active';
}

/** The substitute's own absence in the same days, for which nobody covers. */
export const absenceOfSubstitute = (row: Substitution, others: readonly Substitution[]) =>
  others.find(
    ({ absent_trainer_id, starts_at, ends_at }) =>
      absent_trainer_id === row.substitute_trainer_id &&
      (starts_at ?? '') <= (row.ends_at ?? '') &&
      (row.starts_at ?? '') <= (ends_at ?? ''),
  );

/** From the start of the first to the end of the last day on this machine. */
export const substitutionPeriod = (firstDay: string, lastDay: string) => ({
  starts_at: new Date(`${firstDay}T00:00:00.000`).toISOString(),
  ends_at: new Date(`${lastDay}T23:59:59.999`).toISOString(),
});

/**
 * The day whose midnight somebody has entered, also for a reader elsewhere: days begin up to 13 hours
 * before that of UTC, and up to 10 after it.
 */
const enteredDay = (midnight: number) => dayKeyInZone(midnight + 13.5 * HOUR_MS, 'UTC');

export const substitutionDays = (row: Pick<Substitution, 'starts_at' | 'ends_at'>) => ({
  from: enteredDay(Date.parse(row.starts_at ?? '')),
  to: enteredDay(Date.parse(row.ends_at ?? '') - DAY_MS),
});
