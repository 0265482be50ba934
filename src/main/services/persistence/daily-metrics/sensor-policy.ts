import { isRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { sensorKeys } from '@shared/metrics/catalogue';
import { isDailyMirrorSource } from '@shared/metrics/daily-mirror';
import type { StoreDatabase } from '../store/connection';
import { IS_SENSOR_ROW } from './cache-schema';
import { dailyMirrorTimestamp } from './timestamp';

/** How much of the raw sensor readings the server still serves, and the mirror still keeps. */
export interface SensorMirrorPolicy {
  /** Normal form; older sensor readings are not kept. */
  readonly before: string;
  /** Keys whose sensor readings are not kept at all. */
  readonly omitted: readonly string[];
}

const HISTORY_DAYS = 90;
const GRACE_MS = 60_000;
const ROWS_PER_STATEMENT = 1000;

const sensorKeySet: ReadonlySet<unknown> = new Set(sensorKeys);

/** The policy that a pull's response echoes; null unless it leaves the last 90 days untouched. */
export function parseSensorMirrorPolicy(
  response: unknown,
  now: number = Date.now(),
): SensorMirrorPolicy | null {
  if (!isRecord(response) || response.sensor_history_days !== HISTORY_DAYS) return null;
  const before = dailyMirrorTimestamp(response.sensor_history_before);
  if (before === null || Date.parse(before) > now - HISTORY_DAYS * DAY_MS + GRACE_MS) return null;
  const keys = response.omitted_metric_keys;
  if (!Array.isArray(keys) || !keys.every((key) => sensorKeySet.has(key))) return null;
  return { before, omitted: [...new Set<string>(keys)] };
}

const POLICY = '_sensor_mirror_policy';

const field = (name: string): string => `json_extract(data, '$.${name}')`;
const measured = `qvd_daily_stamp(${field('measured_at')})`;

const CREATE_INDEX = `
  CREATE INDEX IF NOT EXISTS idx_metric_sensor_policy ON metric_entries
    (${field('company_id')}, ${field('metric_key')}, ${measured})
    WHERE deleted_at IS NULL AND ${IS_SENSOR_ROW}`;

/** Deletes a bounded number of raw readings, so that no transaction locks the database for long. */
const deleteReadings = (condition: string): string => `
  DELETE FROM metric_entries WHERE _rowid_ IN (
    SELECT _rowid_ FROM metric_entries
      WHERE deleted_at IS NULL AND ${IS_SENSOR_ROW} AND ${field('company_id')} = @company
        AND ${field('metric_key')} IN (SELECT value FROM json_each(@keys)) AND ${condition}
        AND id NOT IN (SELECT value FROM json_each(@kept))
      LIMIT ${ROWS_PER_STATEMENT})`;

/** The policy of each account and company. It only tightens until it is cleared. */
export class SensorMirrorPolicyStore {
  constructor(private readonly db: StoreDatabase) {}

  ensure(): void {
    this.db.exec(
      `CREATE TABLE IF NOT EXISTS ${POLICY} (actor TEXT NOT NULL, company TEXT NOT NULL,
        before_utc TEXT NOT NULL, omitted TEXT NOT NULL, PRIMARY KEY (actor, company))`,
    );
  }

  read(actor: string, company: string): SensorMirrorPolicy | null {
    const row = this.db
      .prepare<[string, string], { before: string; omitted: string }>(
        `SELECT before_utc AS before, omitted FROM ${POLICY} WHERE actor = ? AND company = ?`,
      )
      .get(actor, company);
    return row ? { before: row.before, omitted: JSON.parse(row.omitted) } : null;
  }

  clear(actor: string, company: string): void {
    this.db.prepare(`DELETE FROM ${POLICY} WHERE actor = ? AND company = ?`).run(actor, company);
  }

  /**
   * Stores the policy and deletes a first portion of what it excludes, inside the caller's
   * transaction. Repeat it until it deletes nothing. Rows with an unsent change are never touched.
   */
  apply(
    actor: string,
    company: string,
    policy: SensorMirrorPolicy,
    queuedIds: readonly string[],
  ): number {
    const held = this.read(actor, company);
    const before = held && held.before > policy.before ? held.before : policy.before;
    const omitted = [...new Set([...(held?.omitted ?? []), ...policy.omitted])];
    this.db
      .prepare(
        `INSERT OR REPLACE INTO ${POLICY} (actor, company, before_utc, omitted) VALUES (?, ?, ?, ?)`,
      )
      .run(actor, company, before, JSON.stringify(omitted));
    this.db.exec(CREATE_INDEX);
    const remove = (condition: string, keys: readonly string[]): number =>
      this.db
        .prepare(deleteReadings(condition))
        .run({ company, before, keys: JSON.stringify(keys), kept: JSON.stringify(queuedIds) })
        .changes;
    const expired = remove(`${measured} < @before`, sensorKeys);
    return expired + (omitted.length > 0 ? remove('TRUE', omitted) : 0);
  }

  /** Whether a raw row may enter the mirror under the policy. */
  admits(row: Readonly<Record<string, unknown>>, { before, omitted }: SensorMirrorPolicy): boolean {
    const { deleted_at, source_type, metric_key, measured_at } = row;
    if (deleted_at || !isDailyMirrorSource(source_type) || !sensorKeySet.has(metric_key))
      return true;
    const measuredAt = dailyMirrorTimestamp(measured_at);
    return measuredAt === null || (measuredAt >= before && !omitted.includes(String(metric_key)));
  }
}
