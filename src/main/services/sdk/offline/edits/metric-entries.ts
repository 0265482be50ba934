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
    const metricKeys = { user_id, metric_key: { in: allKeysFor(metric_key) } };
    // Wherever the client lives.
    const [from, to] = [-1, 2].map((days) => addDays(measured_at.slice(0, 10), days));
    const readings = reader.rows('metric_entries', {
      where: { ...metricKeys, measured_at: { gte: `${from}T00:00:00Z`, lt: `${to}T00:00:00Z` } },
    });
    const { zone } = calendarOf(change);
    return { ...change, measured_at: correctingInstant(measured_at, metric_key, zone, readings) };
  },
});
