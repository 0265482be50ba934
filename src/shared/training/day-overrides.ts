import { groupBy } from '../core/group-by';
import { textOrNull } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import { dateOnly } from '../days/civil-day';
import type { RowFields } from '../sdk/table-row';
import { latestUpdated } from '../supplements/dose-slots';

export const DAY_OVERRIDE_FEATURES = ['workout', 'nutrition', 'supplement', 'survey'] as const;
export type DayOverrideFeature = (typeof DAY_OVERRIDE_FEATURES)[number];

export const DAY_OVERRIDE_MODES = ['skip', 'replace', 'note'] as const;
export type DayOverrideMode = (typeof DAY_OVERRIDE_MODES)[number];

export const MAX_VACATION_DAYS = 366;

/**
 * The days on which a client is excused from everything, and so from habits as well, for which there
 * is no skip of their own.
 */
export function daysOffFrom(
  overrides: readonly RowFields<
    'day_overrides',
    'feature' | 'override_date' | 'mode' | 'updated_at' | 'deleted_at'
  >[],
): Set<string> {
  const byDay = groupBy(
    overrides.filter((row) => !row.deleted_at),
    (row) => dateOnly(row.override_date),
  );
  const isOff = (rows: typeof overrides) =>
    DAY_OVERRIDE_FEATURES.every(
      (feature) => latestUpdated(rows.filter((row) => row.feature === feature))?.mode === 'skip',
    );
  return new Set([...byDay].flatMap(([day, rows]) => (day && isOff(rows) ? day : [])));
}

/** The workout that is due instead of the planned one, if the override names any. */
export const replacementOf = (
  override: RowFields<'day_overrides', 'mode' | 'payload'> | undefined,
): string | null =>
  override?.mode === 'replace' ? textOrNull(jsonRecord(override.payload).workout_id) : null;

/** What single days change of the workout plans. */
export function workoutExceptions(
  overrides: readonly RowFields<
    'day_overrides',
    'feature' | 'override_date' | 'mode' | 'payload' | 'updated_at' | 'deleted_at'
  >[],
) {
  const own = overrides.filter((row) => row.feature === 'workout' && !row.deleted_at);
  return {
    skipDates: own.flatMap((row) => (row.mode === 'skip' ? (row.override_date ?? []) : [])),
    replacements: new Map(
      own.flatMap((row) => {
        const [day, workoutId] = [dateOnly(row.override_date), replacementOf(row)];
        return day && workoutId ? [[day, workoutId] as const] : [];
      }),
    ),
  };
}
