import { DAILY_MIRROR_ROW_PREFIX } from '@shared/metrics/daily-mirror';
import { rulesOf } from './edit-rules';

export const metricEntries = rulesOf<'metric_entries'>({
  check({ id, __dailyMirror }) {
    const projected = typeof id === 'string' && id.startsWith(DAILY_MIRROR_ROW_PREFIX);
    if (projected || __dailyMirror === true) throw new Error('Server daily values are read-only');
  },
});
