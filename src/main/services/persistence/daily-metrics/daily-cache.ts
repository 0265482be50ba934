import type { DailyMirrorScope } from '@shared/metrics/daily-mirror';
import type { StoreDatabase } from '../store/connection';
import { ensureSchemaObject } from '../store/schema-objects';
import { DAILY_CACHE_BUDGET, evictBeyond } from './cache-budget';
import {
  ACCESS,
  CONTEXT,
  COVERAGE,
  CREATE_READ_VIEW,
  CREATE_TABLES,
  DENIALS,
  OF_KEY,
  OF_SUBJECT,
  ROWS,
} from './cache-schema';
import { DAILY_READ_VIEW } from './read-rewrite';
import type { MetricDailySnapshot } from './snapshot';
import { type Installation, installSnapshot } from './snapshot-install';
import { exists, run } from './statements';
import { evidenceTime, registerDailyStamp } from './timestamp';

/** A range of days that the server has certified, in the client's zone. */
export interface CoveredRange {
  readonly from_day: string;
  /** First day after the range. */
  readonly to_day: string;
  readonly utc_start: string;
  readonly utc_end: string;
  readonly timezone: string;
}

const IN_CONTEXT = `(actor, company) IN (SELECT actor, company FROM ${CONTEXT} WHERE id = 0)`;

/**
 * The server's finished daily values, kept beside the raw readings of `metric_entries` that they
 * summarise. Writes run inside the caller's transaction, after the caller has made sure that the
 * account is still the one that the work began with.
 */
export class MetricDailyCache {
  constructor(private readonly db: StoreDatabase) {}

  /** Creates what is missing and brings the read view up to date. */
  ensure(): void {
    const { db } = this;
    registerDailyStamp(db);
    db.exec(CREATE_TABLES);
    if (!exists(db, `SELECT 1 FROM pragma_table_info('${DENIALS}') WHERE name = 'as_of'`)) {
      db.exec(`ALTER TABLE ${DENIALS} ADD COLUMN as_of TEXT NOT NULL DEFAULT ''`);
    }
    ensureSchemaObject(db, 'view', DAILY_READ_VIEW, CREATE_READ_VIEW);
  }

  /** Makes the cache of one scope, or of none, the one that queries see. */
  activate(scope: DailyMirrorScope | null): void {
    const active = [scope?.actorId ?? null, scope?.companyId ?? null];
    const isActive = `SELECT 1 FROM ${CONTEXT} WHERE id = 0 AND actor IS ? AND company IS ?`;
    // A needless write would move the read revision and so empty the query caches.
    if (exists(this.db, isActive, ...active)) return;
    run(
      this.db,
      `INSERT OR REPLACE INTO ${CONTEXT} (id, actor, company) VALUES (0, ?, ?)`,
      ...active,
    );
  }

  /**
   * Whether the active scope has anything cached for `metric_entries`, of anybody or of some. The
   * days and what they replace come from sensors; only a denial concerns other entries, too.
   */
  hasProjection(subjects?: readonly unknown[], leavesOutSensors = false): boolean {
    const wanted = subjects ? ' AND subject IN (SELECT value FROM json_each(?))' : '';
    const inTable = (table: string) =>
      `EXISTS (SELECT 1 FROM ${table} WHERE ${IN_CONTEXT}${wanted})`;
    const tables = leavesOutSensors ? [DENIALS] : [COVERAGE, DENIALS];
    const sql = `SELECT 1 WHERE ${tables.map(inTable).join(' OR ')}`;
    const list = JSON.stringify(subjects);
    return exists(this.db, sql, ...(subjects ? tables.map(() => list) : []));
  }

  /** The exact texts of the active scope's cached rows, by id. */
  confirmedProjectionData(ids: readonly string[]): ReadonlyMap<string, string> {
    if (ids.length === 0) return new Map();
    const sql = `SELECT id, data FROM ${ROWS}
      WHERE ${IN_CONTEXT} AND id IN (SELECT value FROM json_each(?))`;
    const texts = this.db.prepare<[string], [id: string, data: string]>(sql).raw();
    return new Map(texts.all(JSON.stringify(ids)));
  }

  /** The certified ranges of a client, oldest first. */
  ranges(scope: DailyMirrorScope, subject: string): readonly CoveredRange[] {
    this.touch(scope, subject);
    const sql = `SELECT DISTINCT from_day, to_day, utc_start, utc_end, timezone
      FROM ${COVERAGE} WHERE ${OF_SUBJECT} ORDER BY from_day`;
    const ranges = this.db.prepare<string[], CoveredRange>(sql);
    return ranges.all(scope.actorId, scope.companyId, subject);
  }

  /** Marks the client as used now, so that others are evicted first. */
  touch({ actorId, companyId }: DailyMirrorScope, subject: string): void {
    // As in `activate`: a screen asks many times for the client that it shows.
    const isLatest = `SELECT 1 FROM ${ACCESS} WHERE ${OF_SUBJECT}
      AND touched = (SELECT max(touched) FROM ${ACCESS})`;
    if (exists(this.db, isLatest, actorId, companyId, subject)) return;
    const sql = `INSERT OR REPLACE INTO ${ACCESS} (actor, company, subject, touched)
      VALUES (?, ?, ?, ?)`;
    run(this.db, sql, actorId, companyId, subject, Date.now());
  }

  /** The client's keys that the server withholds. */
  refusedKeys({ actorId, companyId }: DailyMirrorScope, subject: string): readonly string[] {
    const sql = `SELECT metric_key FROM ${DENIALS} WHERE ${OF_SUBJECT}`;
    return this.db.prepare<string[], string>(sql).pluck().all(actorId, companyId, subject);
  }

  /** Whether exactly this range is certified. */
  covers(
    { actorId, companyId }: DailyMirrorScope,
    subject: string,
    fromDay: string,
    toDay: string,
  ): boolean {
    const sql = `SELECT 1 FROM ${COVERAGE} WHERE ${OF_SUBJECT} AND from_day = ? AND to_day = ?`;
    return exists(this.db, sql, actorId, companyId, subject, fromDay, toDay);
  }

  /** Writes a snapshot's days and certifies its range. */
  install(
    scope: DailyMirrorScope,
    subject: string,
    snapshot: MetricDailySnapshot,
    assertAccount: () => void,
  ): Installation {
    assertAccount();
    return installSnapshot(this.db, scope, subject, snapshot);
  }

  /** Makes room for the requested client; returns how many others were evicted. */
  enforceBudget(scope: DailyMirrorScope, subject: string, limits = DAILY_CACHE_BUDGET): number {
    this.touch(scope, subject);
    return evictBeyond(this.db, limits, scope, subject);
  }

  /**
   * Stores the server's refusals; returns the number of keys that changed. Evidence counts by its
   * own time, never by its arrival, so a late response changes nothing.
   */
  applyDenials(
    { actorId, companyId }: DailyMirrorScope,
    subject: string,
    keys: readonly string[],
    asOf: string,
  ): number {
    const { db } = this;
    const time = evidenceTime(asOf);
    const changed = keys.filter((key) => {
      const owner = [actorId, companyId, subject, key];
      const isOutdated =
        exists(db, `SELECT 1 FROM ${COVERAGE} WHERE ${OF_KEY} AND as_of > ?`, ...owner, time) ||
        exists(db, `SELECT 1 FROM ${DENIALS} WHERE ${OF_KEY} AND as_of >= ?`, ...owner, time);
      if (isOutdated) return false;
      const deny = `INSERT OR REPLACE INTO ${DENIALS} (actor, company, subject, metric_key, as_of)
        VALUES (?, ?, ?, ?, ?)`;
      run(db, deny, ...owner, time);
      for (const table of [ROWS, COVERAGE])
        run(db, `DELETE FROM ${table} WHERE ${OF_KEY}`, ...owner);
      return true;
    });
    return changed.length;
  }

  /**
   * Refuses to replace a client's cache by evidence that is older than what is held. A refusal that
   * the new evidence repeats doesn't contradict it.
   */
  assertReplacementFresh(
    { actorId, companyId }: DailyMirrorScope,
    subject: string,
    asOf: string,
    withheld: readonly string[] = [],
  ): void {
    const { db } = this;
    const evidence = [actorId, companyId, subject, evidenceTime(asOf)];
    const isSuperseded =
      exists(db, `SELECT 1 FROM ${COVERAGE} WHERE ${OF_SUBJECT} AND as_of > ?`, ...evidence) ||
      exists(
        db,
        `SELECT 1 FROM ${DENIALS} WHERE ${OF_SUBJECT} AND as_of >= ?
          AND metric_key NOT IN (SELECT value FROM json_each(?))`,
        ...evidence,
        JSON.stringify(withheld),
      );
    if (isSuperseded) throw new Error('Daily mirror evidence superseded');
  }

  /** Deletes rows, coverage and refusals, narrowed by whatever is given. */
  purge(subjects?: readonly string[], scope?: DailyMirrorScope, keys?: readonly string[]): void {
    if (keys?.length === 0) return;
    const conditions = [
      ['actor = ?', scope?.actorId],
      ['company = ?', scope?.companyId],
      ['subject IN (SELECT value FROM json_each(?))', subjects && JSON.stringify(subjects)],
      ['metric_key IN (SELECT value FROM json_each(?))', keys && JSON.stringify(keys)],
    ] as const;
    const given = conditions.flatMap(([sql, value]) =>
      value === undefined ? [] : [{ sql, value }],
    );
    const where = given.map(({ sql }) => sql).join(' AND ') || 'TRUE';
    for (const table of [ROWS, COVERAGE, DENIALS]) {
      run(this.db, `DELETE FROM ${table} WHERE ${where}`, ...given.map(({ value }) => value));
    }
  }

  /** Deletes everything cached for a viewer in a company, except the refusals. */
  dropScope({ actorId, companyId }: DailyMirrorScope): void {
    for (const table of [ROWS, COVERAGE, ACCESS]) {
      run(this.db, `DELETE FROM ${table} WHERE actor = ? AND company = ?`, actorId, companyId);
    }
  }

  /** Deletes a client's days to which a source type contributed, in every scope. */
  purgeImport(subject: string, sourceType: string): void {
    const sql = `DELETE FROM ${ROWS} WHERE subject = ? AND EXISTS
      (SELECT 1 FROM json_each(data, '$.__dailyMirrorSourceTypes') WHERE value = ?)`;
    run(this.db, sql, subject, sourceType);
  }
}
