/*
 * Validates decoded rows, treating projected days of `metric_entries` apart from stored ones.
 * Ordinary rows go through `validateRows` in one batch; projected days must match, character for
 * character, what the daily cache confirms for the account that owns the mirror. One day that
 * doesn't match fails the whole read.
 */
import { DAILY_MIRROR_ROW_PREFIX } from '@shared/metrics/daily-mirror';
import type { DailyMirror } from '../daily-metrics/daily-mirror';
import { MetricDailyProjectedRowSchema } from '../daily-metrics/projected-row';
import { validateRows } from '../schema/validate-rows';
import type { MirrorRow } from '../store/rows';

/** Projected days are read-only and come from the daily metric mirror, never from the server's table. */
const isProjection = (row: MirrorRow): boolean =>
  row.__dailyMirror === true ||
  (typeof row.id === 'string' && row.id.startsWith(DAILY_MIRROR_ROW_PREFIX));

/** Brings rows into the form of their schema, in their order. */
export function validateReadRows(
  table: string,
  rows: MirrorRow[],
  dailyMirror: DailyMirror,
  owner: () => string | null,
): MirrorRow[] {
  if (table !== 'metric_entries' || !rows.some(isProjection)) return validateRows(table, rows);

  const scope = dailyMirror.dailyMirrorScope();
  if (!scope || scope.actorId !== owner()) throw new Error('Daily projection account unavailable');
  const cache = dailyMirror.dailyCache();
  cache.activate(scope);
  const certified = cache.confirmedProjectionData(
    rows.filter(isProjection).map(({ id }) => String(id)),
  );

  // An iterator, because the loop below takes one validated row for each ordinary one it meets:
  // for stored a, projected p, stored b it gives a, isn't asked at p, then gives b.
  const ordinary = validateRows(
    table,
    rows.filter((row) => !isProjection(row)),
  ).values();
  return rows.map((row) => {
    if (!isProjection(row)) return ordinary.next().value ?? row;
    // Compares serialised text, so a different order of fields is a mismatch too, and so is an id
    // that the cache doesn't know.
    if (JSON.stringify(row) !== certified.get(String(row.id))) {
      throw new Error('Uncertified daily projection');
    }
    return MetricDailyProjectedRowSchema.parse(row);
  });
}
