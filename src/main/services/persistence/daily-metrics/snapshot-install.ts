import { startOfZonedDay } from '@shared/days/zoned-clock';
import {
  DAILY_MIRROR_V2_KEYS,
  type DailyMirrorKey,
  type DailyMirrorScope,
} from '@shared/metrics/daily-mirror';
import type { StoreDatabase } from '../store/connection';
import { hasTable } from '../store/layout';
import { COVERAGE, DENIALS, IS_SENSOR_ROW, OF_KEY, ROWS } from './cache-schema';
import type { MetricDailyProjectedRow } from './projected-row';
import { DAILY_READ_VIEW } from './read-rewrite';
import { type MetricDailySnapshot, projectedRow } from './snapshot';
import { exists, run } from './statements';
import { dailyMirrorTimestamp, evidenceTime } from './timestamp';

function startOf(day: string, zone: string): string {
  const start = dailyMirrorTimestamp(startOfZonedDay(day, zone)?.toISOString());
  if (start === null) throw new Error('Daily mirror range has no place in time');
  return start;
}

export interface Installation {
  /** Days that were written. */
  readonly written: number;
  /** Whether queries of metric entries return something else than before. */
  readonly isVisible: boolean;
}

const NOTHING: Installation = { written: 0, isVisible: false };

type Owner = readonly [actor: string, company: string, subject: string, key: DailyMirrorKey];

/** Whether the cache holds these days and no others, whenever the server computed them. */
function holdsDays(
  db: StoreDatabase,
  owner: Owner,
  { from, to }: MetricDailySnapshot,
  rows: readonly MetricDailyProjectedRow[],
): boolean {
  const sql = `SELECT id, updated_at, data FROM ${ROWS} WHERE ${OF_KEY} AND day >= ? AND day < ?`;
  const stored = db.prepare<string[], [id: string, updatedAt: string, data: string]>(sql).raw();
  const held = new Map(stored.all(...owner, from, to).map(([id, ...row]) => [id, row]));
  return (
    held.size === rows.length &&
    rows.every((row) => {
      const [updated_at, data] = held.get(row.id) ?? [];
      return updated_at !== undefined && JSON.stringify({ ...row, updated_at }) === data;
    })
  );
}

/** Whether queries still return raw sensor readings that a range between these instants hides. */
function showsReadings(
  db: StoreDatabase,
  [, company, subject, key]: Owner,
  bounds: readonly [string, string],
): boolean {
  if (!hasTable(db, 'metric_entries')) return false;
  const sql = `SELECT 1 FROM ${DAILY_READ_VIEW}
    WHERE deleted_at IS NULL
      AND json_extract(data, '$.user_id') = ? AND json_extract(data, '$.metric_key') = ?
      AND json_extract(data, '$.company_id') = ? AND ${IS_SENSOR_ROW} AND _rowid_ > 0
      AND qvd_daily_stamp(json_extract(data, '$.measured_at')) >= ?
      AND qvd_daily_stamp(json_extract(data, '$.measured_at')) < ?`;
  return exists(db, sql, subject, key, company, ...bounds);
}

interface UtcRange {
  readonly id: string;
  readonly start: string;
  readonly end: string;
}

/** Whether ranges, given by their start, leave no gap within another one. */
function spanWithoutGap(ranges: readonly UtcRange[], { start, end }: UtcRange): boolean {
  const reached = ranges.reduce(
    (at, range) => (range.start <= at && range.end > at ? range.end : at),
    start,
  );
  return reached >= end;
}

/**
 * Deletes the ranges that others certify as well, now that this one is there. Screens ask for the
 * last days, so a client who is opened every day would gain ranges every day, and each query looks
 * through all of them.
 */
function dropRedundantRanges(db: StoreDatabase, owner: Owner, installed: UtcRange): void {
  const sql = `SELECT id, utc_start AS start, utc_end AS end FROM ${COVERAGE}
    WHERE ${OF_KEY} ORDER BY utc_start`;
  let ranges = db.prepare<string[], UtcRange>(sql).all(...owner);
  const overlapping = ranges.filter(
    ({ id, start, end }) => id !== installed.id && start < installed.end && end > installed.start,
  );
  for (const range of overlapping) {
    const others = ranges.filter((other) => other !== range);
    if (!spanWithoutGap(others, range)) continue;
    run(db, `DELETE FROM ${COVERAGE} WHERE id = ?`, range.id);
    ranges = others;
  }
}

/**
 * Certifies the snapshot's range for each of its keys and replaces the days within. What is held
 * already isn't written again, since every write empties the query caches. Its evidence time stays
 * too: at worst, a late refusal then hides a key until the next fetch.
 */
export function installSnapshot(
  db: StoreDatabase,
  scope: DailyMirrorScope,
  subject: string,
  snapshot: MetricDailySnapshot,
): Installation {
  const { from, to, subject_timezone: zone } = snapshot;
  const bounds = [startOf(from, zone), startOf(to, zone)] as const;
  const asOf = evidenceTime(snapshot.as_of);

  const installKey = (key: DailyMirrorKey): Installation => {
    const days = snapshot.days[key];
    if (!days || snapshot.withheld.includes(key)) return NOTHING;
    const owner: Owner = [scope.actorId, scope.companyId, subject, key];
    const rows = days.map((day) => projectedRow(scope, subject, key, day, snapshot));
    const range = JSON.stringify([...owner, from, to]);
    const isHeld = holdsDays(db, owner, snapshot, rows);
    const certified = `SELECT 1 FROM ${COVERAGE} WHERE id = ? AND timezone = ?`;
    const isCertified = exists(db, certified, range, zone);
    if (isHeld && isCertified) return NOTHING;

    const isRefused = `SELECT 1 FROM ${DENIALS} WHERE ${OF_KEY}`;
    const wasRefused = exists(db, isRefused, ...owner);
    run(db, `DELETE FROM ${DENIALS} WHERE ${OF_KEY} AND as_of < ?`, ...owner, asOf);
    // What is left was refused on evidence at least as new as this snapshot.
    if (exists(db, isRefused, ...owner)) return NOTHING;
    const isVisible = wasRefused || !isHeld || showsReadings(db, owner, bounds);
    run(
      db,
      `INSERT OR REPLACE INTO ${COVERAGE} (id, actor, company, subject, metric_key,
        from_day, to_day, utc_start, utc_end, as_of, timezone)
        VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      ...[range, ...owner, from, to, ...bounds, asOf, zone],
    );
    if (!isCertified)
      dropRedundantRanges(db, owner, { id: range, start: bounds[0], end: bounds[1] });
    if (isHeld) return { written: 0, isVisible };

    run(db, `DELETE FROM ${ROWS} WHERE ${OF_KEY} AND day >= ? AND day < ?`, ...owner, from, to);
    for (const row of rows) {
      run(
        db,
        `INSERT INTO ${ROWS} (id, actor, company, subject, metric_key, day, data, updated_at)
          VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
        ...[row.id, ...owner, row.__dailyMirrorDay, JSON.stringify(row), row.updated_at],
      );
    }
    return { written: rows.length, isVisible };
  };
  const installed = DAILY_MIRROR_V2_KEYS.map(installKey);
  return {
    written: installed.reduce((sum, { written }) => sum + written, 0),
    isVisible: installed.some(({ isVisible }) => isVisible),
  };
}
