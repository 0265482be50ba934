import { addDays, daysBetween } from '@shared/days/civil-day';
import { aggregateDailyHealth, type DailyPoint } from '@shared/metrics/daily-fold';
import { allKeysFor } from '@shared/metrics/keys';
import { ALLOWANCE_ADD_ACTIVE } from '@shared/nutrition/activity-allowance';
import { dailySampleOf } from '../metrics/daily-sample';
import { ofClient } from '../persistence/reader/of-client';
import { type ClientFrame, duringDays } from './client-frame';
import { metricSources } from './metrics/metric-sources';

const KEY = 'active_energy_kcal';

/** What a client's devices recorded from a day through another, if a nutrition plan credits any of it. */
export function creditedActivity(client: ClientFrame, from: string, to: string): DailyPoint[] {
  const { reader, userId: user_id, timeZone } = client;
  const credits = { activity_allowance_mode: ALLOWANCE_ADD_ACTIVE, ...ofClient(reader, user_id) };
  if (!reader.first('nutrition_plans', { where: credits, withPast: true })) return [];
  // A pull leaves them on the server. Once here, they make the open screens read again.
  metricSources.ensureDailyMirror(user_id, daysBetween(from, client.today)).catch(() => {});
  // Wider, since cached days may be cut in another zone.
  const measured_at = duringDays(client, addDays(from, -1), addDays(to, 1));
  const entries = reader.rows('metric_entries', {
    where: { user_id, metric_key: { in: allKeysFor(KEY) }, measured_at },
  });
  const samples = entries.flatMap((entry) => dailySampleOf(entry) ?? []);
  return aggregateDailyHealth(samples, KEY, timeZone).filter(({ day }) => from <= day && day <= to);
}
