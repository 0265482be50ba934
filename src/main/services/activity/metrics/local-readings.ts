import { heavyTurn } from '@main/services/heavy-turn';
import { addDays } from '@shared/days/civil-day';
import { aggregateDailyHealth, type DailyPoint } from '@shared/metrics/daily-fold';
import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { allKeysFor } from '@shared/metrics/keys';
import { NEWEST_ENTRY_FIRST } from '@shared/metrics/newest-entry';
import { dailySampleOf, type SensorRow } from '../../metrics/daily-sample';
import { type ClientFrame, duringDays } from '../client-frame';

/** For one key. */
const ROW_LIMIT = 5000;
/** More would block the event loop for too long. */
const ROWS_PER_TURN = 1000;

interface LocalReadings {
  /** Newest first. */
  readonly rows: readonly SensorRow[];
  readonly daily: readonly DailyPoint[];
  readonly truncated: boolean;
}

export const dayOfReading = (row: SensorRow, key: string, timeZone: string): string =>
  row.__dailyMirrorDay ?? dayKeyFnFor(key, timeZone)(row.measured_at ?? '');

/** Newest first. Each page begins at the instant on which the last one ended, and repeats its rows. */
async function newestRows(
  { reader, userId }: ClientFrame,
  key: string,
  during: ReturnType<typeof duringDays>,
  sources: readonly string[] | undefined,
) {
  const found = new Map<string, SensorRow>();
  let until: string | undefined;
  for (let size = ROWS_PER_TURN; found.size <= ROW_LIMIT; ) {
    await heavyTurn();
    const page = reader.rows('metric_entries', {
      where: {
        user_id: userId,
        metric_key: { in: allKeysFor(key) },
        source_type: { in: sources },
        measured_at: { ...during, lte: until },
      },
      orderBy: NEWEST_ENTRY_FIRST,
      limit: size,
    });
    const before = found.size;
    for (const row of page) found.set(row.id, row);
    if (page.length < size) break;
    until = page.at(-1)?.measured_at ?? undefined;
    if (found.size === before) size *= 2;
  }
  await heavyTurn();
  return [...found.values()];
}

/** What the mirror holds of a key, in any spelling, from a day through today. */
export async function localReadings(
  client: ClientFrame,
  key: string,
  from: string,
  sources?: readonly string[],
): Promise<LocalReadings> {
  const { timeZone, today } = client;
  // Wider, since a night begins the day before and cached days may be cut in another zone.
  const found = await newestRows(
    client,
    key,
    duringDays(client, addDays(from, -2), addDays(today, 2)),
    sources,
  );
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
