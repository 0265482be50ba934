import { startOfZonedDay } from '@shared/days/zoned-clock';
import {
  DAILY_MIRROR_V2_KEYS,
  type DailyMirrorKey,
  type DailyMirrorScope,
} from '@shared/metrics/daily-mirror';
import type { StoreDatabase } from '../store/connection';
import { COVERAGE, DENIALS, OF_KEY, ROWS } from './cache-schema';
import { type MetricDailySnapshot, projectedRow } from './snapshot';
import { exists, run } from './statements';
import { dailyMirrorTimestamp, evidenceTime } from './timestamp';

function startOf(day: string, zone: string): string {
  const start = dailyMirrorTimestamp(startOfZonedDay(day, zone)?.toISOString());
  if (start === null) throw new Error('Daily mirror range has no place in time');
  return start;
}

/** Certifies the snapshot's range for each of its keys and replaces the days within. */
export function installSnapshot(
  db: StoreDatabase,
  scope: DailyMirrorScope,
  subject: string,
  snapshot: MetricDailySnapshot,
): number {
  const { from, to, subject_timezone: zone } = snapshot;
  const bounds = [startOf(from, zone), startOf(to, zone)];
  const asOf = evidenceTime(snapshot.as_of);

  const installKey = (key: DailyMirrorKey): number => {
    const days = snapshot.days[key];
    if (!days || snapshot.withheld.includes(key)) return 0;
    const owner = [scope.actorId, scope.companyId, subject, key] as const;
    run(db, `DELETE FROM ${DENIALS} WHERE ${OF_KEY} AND as_of < ?`, ...owner, asOf);
    // What is left was refused on evidence at least as new as this snapshot.
    if (exists(db, `SELECT 1 FROM ${DENIALS} WHERE ${OF_KEY}`, ...owner)) return 0;
    run(db, `DELETE FROM ${ROWS} WHERE ${OF_KEY} AND day >= ? AND day < ?`, ...owner, from, to);
    run(
      db,
      `INSERT OR REPLACE INTO ${COVERAGE} (id, actor, company, subject, metric_key,
        from_day, to_day, utc_start, utc_end, as_of, timezone)
        VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      ...[JSON.stringify([...owner, from, to]), ...owner, from, to, ...bounds, asOf, zone],
    );
    for (const day of days) {
      const row = projectedRow(scope, subject, key, day, snapshot);
      run(
        db,
        `INSERT INTO ${ROWS} (id, actor, company, subject, metric_key, day, data, updated_at)
          VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
        ...[row.id, ...owner, day.day, JSON.stringify(row), row.updated_at],
      );
    }
    return days.length;
  };
  return DAILY_MIRROR_V2_KEYS.reduce((written, key) => written + installKey(key), 0);
}
