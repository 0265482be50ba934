import { addDays } from '@shared/days/civil-day';
import { aggregateDailyHealth, type DailyPoint } from '@shared/metrics/daily-fold';
import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { allKeysFor } from '@shared/metrics/keys';
import { dailySampleOf, type SensorRow } from '../../metrics/daily-sample';
import { type ClientFrame, duringDays } from '../client-frame';

/** For one key. More would block the event loop for too long. */
const ROW_LIMIT = 5000;

export interface LocalReadings {
  /** Newest first. */
  readonly rows: readonly SensorRow[];
  readonly daily: readonly DailyPoint[];
  readonly truncated: boolean;
}

export const dayOfReading = (row: SensorRow, key: string, timeZone: string): string =>
  row.__dailyMirrorDay ?? dayKeyFnFor(key, timeZone)(row.measured_at ?? '');

/** What the mirror holds of a key, in any spelling and from any source, from a day through today. */
export function localReadings(client: ClientFrame, key: string, from: string): LocalReadings {
  const { reader, userId, timeZone, today } = client;
  const found = reader.rows('metric_entries', {
    where: {
      user_id: userId,
      metric_key: { in: allKeysFor(key) },
      // Wider, since a night begins the day before and cached days may be cut in another zone.
      measured_at: duringDays(client, addDays(from, -2), addDays(today, 2)),
    },
    orderBy: { measured_at: 'desc' },
    limit: ROW_LIMIT + 1,
  });
  // The day in which the limit falls is incomplete, so it is left out.
  const cut = found[ROW_LIMIT];
  const firstWhole = cut ? addDays(dayOfReading(cut, key, timeZone), 1) : from;
  const rows = found.filter((row) => {
    const day = dayOfReading(row, key, timeZone);
    return day >= from && day >= firstWhole && day <= today;
  });
  const samples = rows.flatMap((row) => dailySampleOf(row) ?? []);
  return {
    rows,
    daily: aggregateDailyHealth(samples, key, timeZone),
    truncated: firstWhole > from,
  };
}
