/*
 * Refuses writes to projected daily values, and settles the instant of a new reading typed by a
 * trainer by the client's zone and the readings around it. Edits of stored readings and other
 * sources keep their instant.
 */
import { addDays } from '@shared/days/civil-day';
import { DAILY_MIRROR_ROW_PREFIX } from '@shared/metrics/daily-mirror';
import { allKeysFor } from '@shared/metrics/keys';
import { correctingInstant } from '@shared/metrics/typed-entry';
import { rulesOf } from './edit-rules';

export const metricEntries = rulesOf<'metric_entries'>({
  check({ id, __dailyMirror }) {
    const projected = typeof id === 'string' && id.startsWith(DAILY_MIRROR_ROW_PREFIX);
    if (projected || __dailyMirror === true) throw new Error('Server daily values are read-only');
  },
  completed({ before, change }, { reader, calendarOf }) {
    const { user_id, metric_key, measured_at, source_type } = change;
    if (before || source_type !== 'trainer' || !metric_key || !measured_at) return change;
    // For 5 March this reads from 4 March up to, but not including, 7 March in UTC, so the
    // client's local day fits in whatever the zone.
    const midnight = (days: number) => `${addDays(measured_at.slice(0, 10), days)}T00:00:00Z`;
    const around = { gte: midnight(-1), lt: midnight(2) };
    const where = { user_id, metric_key: { in: allKeysFor(metric_key) }, measured_at: around };
    const readings = reader.rows('metric_entries', { where });
    const { zone } = calendarOf(change);
    return { ...change, measured_at: correctingInstant(measured_at, metric_key, zone, readings) };
  },
});
