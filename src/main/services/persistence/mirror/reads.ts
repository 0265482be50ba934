import { logger } from '@main/logger';
import { measureDesktopPerformance } from '@main/services/performance/telemetry';
import { DAILY_MIRROR_ROW_PREFIX } from '@shared/metrics/daily-mirror';
import type { PagedResult, PageFilter, PageParams, PageQuery } from '@shared/mirror/page-query';
import { isTableName } from '@shared/sdk/schema/tables';
import type { DailyMirror } from '../daily-metrics/daily-mirror';
import { DAILY_READ_VIEW } from '../daily-metrics/read-rewrite';
import { selectBasicPage } from '../query/basic-page';
import { METRIC_KEY_CANDIDATE_LIMIT } from '../query/metric-candidates';
import type { SqlPage } from '../query/page-query';
import { rawQueryPerformanceMetadata } from '../query/sql-tokens';
import { validateRow } from '../schema/validate-rows';
import type { SqlValue, StoreDatabase } from '../store/connection';
import { isMissingTable } from '../store/engine-errors';
import { hasTable, quoteTable } from '../store/layout';
import { PreparedStatements } from '../store/prepared-statements';
import { type MirrorRow, parseRow } from '../store/rows';
import { noticingDamage } from './damage';
import type { HealthAdmission } from './health-admission';
import { validateReadRows } from './read-validation';
import type { ScanWarnings } from './scan-warnings';
import { noteTableRead } from './tables-read';

const READ_ONLY = /^\s*(?:select|with)\b/i;

const isPersonFilter = ({ field, type, op, value }: PageFilter): boolean =>
  field === 'user_id' && type === 'text' && op === 'eq' && typeof value === 'string';

interface Measured {
  readonly table?: string;
  readonly phase?: string;
  readonly count?: number | undefined;
}

function measured<T>(metadata: Measured, work: () => T): T {
  noteTableRead(metadata.table);
  return measureDesktopPerformance('storage.read', metadata, () => noticingDamage(work));
}

const phased = <T>(table: string, phase: string, count: number | undefined, work: () => T): T =>
  measured({ table, phase, count }, work);

/** Reads the `data` column of a SELECT; as the first column it comes without a wrapping object. */
function dataReader(db: StoreDatabase, sql: string): (values: readonly SqlValue[]) => string[] {
  const statement = db.prepare<SqlValue[], string | { data: string }>(sql);
  statement.pluck(statement.columns()[0]?.name === 'data');
  return (values) =>
    statement.all(...values).map((row) => (typeof row === 'string' ? row : row.data));
}

/**
 * All queries of one connection. Rows are decoded, validated and admitted, always in that order; a
 * table that was never synced reads as an empty one.
 */
export class MirrorReads {
  readonly #points;
  readonly #selects;
  readonly #counts;
  readonly #records;

  constructor(
    private readonly db: StoreDatabase,
    private readonly dailyMirror: DailyMirror,
    private readonly admission: HealthAdmission,
    private readonly owner: () => string | null,
    private readonly scanWarnings: ScanWarnings | null,
  ) {
    this.#points = new PreparedStatements((sql) => db.prepare<[string], string>(sql).pluck());
    this.#selects = new PreparedStatements((sql) => dataReader(db, sql));
    this.#counts = new PreparedStatements((sql) => db.prepare<SqlValue[]>(sql).pluck());
    this.#records = new PreparedStatements((sql) => db.prepare<SqlValue[]>(sql));
  }

  getRows(table: string, includeSoftDeleted: boolean, bypassHealthAdmission: boolean): MirrorRow[] {
    return this.#emptyWhenMissing(table, 'getRows', () => {
      const sql = `SELECT data FROM ${quoteTable(table)}${
        includeSoftDeleted ? '' : ' WHERE deleted_at IS NULL'
      } ORDER BY _rowid_`;
      return this.#select(table, sql, [], bypassHealthAdmission);
    });
  }

  getRowsSince(table: string, since: string): MirrorRow[] {
    return this.#emptyWhenMissing(table, 'getRowsSince', () =>
      this.#select(
        table,
        `SELECT data FROM ${quoteTable(table)} WHERE updated_at > ? AND deleted_at IS NULL ORDER BY updated_at ASC`,
        [since],
      ),
    );
  }

  getRowById(table: string, id: string): MirrorRow | null {
    if (table === 'metric_entries' && id.startsWith(DAILY_MIRROR_ROW_PREFIX)) {
      return this.getRowsSql(table, 'SELECT data FROM metric_entries WHERE id=?', [id])[0] ?? null;
    }
    return measured({ table }, () => {
      if (!this.#isThere(table)) return null;
      try {
        const data = this.#pointReadStatement(table, false).get(id);
        if (data === undefined) return null;
        const row = validateRow(table, parseRow(data));
        return this.admission.admitHealthRows(table, [row], this.owner)[0] ?? null;
      } catch (error) {
        logger.error(`[SdkStorage] getRowById failed for ${table} id=${id}:`, error);
        throw error;
      }
    });
  }

  /** Applies health consent to rows that did not come from a query. */
  admit(table: string, rows: MirrorRow[]): MirrorRow[] {
    return this.admission.admitHealthRows(table, rows, this.owner);
  }

  /** The row exactly as stored, tombstones included: for writers that merge into it. */
  getRawRowById(table: string, id: string): MirrorRow | null {
    return measured({ table }, () => {
      const data = this.#isThere(table) && this.#pointReadStatement(table, true).get(id);
      return data ? parseRow(data) : null;
    });
  }

  getRowsSql(table: string, sql: string, values: readonly SqlValue[]): MirrorRow[] {
    return measured({ table }, () => this.#select(table, sql, values));
  }

  getPageSql(table: string, page: SqlPage): PagedResult<MirrorRow> {
    return measured({ table }, () => {
      try {
        const total = this.#count(table, page);
        const values = [...page.values, page.limit, page.offset];
        this.warnIfScanning(page.countSql, page.values);
        this.warnIfScanning(page.sql, values);
        return { items: this.#select(table, this.#pageSql(table, page, total), values), total };
      } catch (error) {
        if (isMissingTable(error) && !hasTable(this.db, table)) return { items: [], total: 0 };
        throw error;
      }
    });
  }

  /** Null when the page can't be chosen in SQL; the caller then computes it from all rows. */
  getBasicPageSql(table: string, params: PageParams): PagedResult<MirrorRow> | null {
    if (!this.canPageBy(table, params)) return null;
    if (!hasTable(this.db, table)) return { items: [], total: 0 };
    if (this.sourceOf(table) === DAILY_READ_VIEW) return null;
    const page = noticingDamage(() => selectBasicPage(this.db, table, params));
    if (!page) return null;
    if (page.ids.length === 0) return { items: [], total: page.total };
    const items = this.getRowsSql(
      table,
      `SELECT entry.data FROM json_each(?) AS wanted JOIN ${quoteTable(table)} AS entry
        ON entry.id = wanted.value WHERE entry.deleted_at IS NULL ORDER BY wanted.key`,
      [JSON.stringify(page.ids)],
    );
    return { items, total: page.total };
  }

  /**
   * Column tuples of an aggregate or join, neither validated nor admitted. The first word alone
   * proves nothing (a WITH statement can delete), so SQLite's own read-only flag counts too.
   */
  rawSelect(sql: string, values: readonly SqlValue[], physicalMaintenance: boolean): unknown[][] {
    return measured(rawQueryPerformanceMetadata(sql), () => {
      if (!READ_ONLY.test(sql)) {
        throw new Error('rawSelect accepts read-only SELECT/WITH statements only');
      }
      const statement = this.db.prepare<SqlValue[], unknown[]>(
        physicalMaintenance ? sql : this.dailyMirror.metricReadSql(sql),
      );
      if (!statement.readonly) throw new Error('rawSelect accepts read-only statements only');
      return statement.raw().all(...values);
    });
  }

  /** Runs a read-only statement exactly as written; the rows are keyed by column name. */
  selectRecords(sql: string, values: readonly SqlValue[]): unknown[] {
    return measured(rawQueryPerformanceMetadata(sql), () => {
      const statement = this.#records.get(sql);
      if (!statement.readonly) throw new Error('selectRecords accepts read-only statements only');
      return statement.all(...values);
    });
  }

  /**
   * What follows FROM to read a table's rows, even where a CTE has the table's name. `people`:
   * the only ones whose rows the query selects. `leavesOutSensors`: it selects none of a sensor.
   */
  sourceOf(table: string, people?: readonly unknown[], leavesOutSensors?: boolean): string {
    noteTableRead(table);
    const isProjected =
      table === 'metric_entries' && this.dailyMirror.projects(people, leavesOutSensors);
    return isProjected ? DAILY_READ_VIEW : `main.${quoteTable(table)}`;
  }

  warnIfScanning(sql: string, values: readonly SqlValue[]): void {
    this.scanWarnings?.check(sql, values);
  }

  subjectsLosingRows(table: string): readonly string[] | null {
    return this.admission.subjectsLosingRows(table, this.owner());
  }

  canPage(table: string): boolean {
    return this.admission.canPage(table, this.owner());
  }

  /**
   * `canPage` for one query: it also holds where admission drops only rows of other people, and only
   * blanks fields that the query doesn't use.
   */
  canPageBy(table: string, { search, orderBy, filters = [] }: PageQuery): boolean {
    if (this.canPage(table)) return true;
    const person = filters.find(isPersonFilter)?.value;
    const losing = this.subjectsLosingRows(table);
    if (search || !losing || losing.some((id) => !person || id === person)) return false;
    return this.canFilter(table, [orderBy || 'id', ...filters.map(({ field }) => field)]);
  }

  canFilter(table: string, fields: readonly string[]): boolean {
    return this.admission.canFilter(table, fields, this.owner());
  }

  /** Asked before: every edit looks into queues that most people never fill, and an error costs more. */
  #isThere(table: string): boolean {
    return isTableName(table) || hasTable(this.db, table);
  }

  #pointReadStatement(table: string, includeSoftDeleted: boolean) {
    return this.#points.get(
      `SELECT data FROM "${table}" WHERE id = ?${includeSoftDeleted ? '' : ' AND deleted_at IS NULL'}`,
    );
  }

  #count(table: string, page: SqlPage): number {
    const sql = this.dailyMirror.metricReadSql(page.countSql);
    return phased(table, 'query', undefined, () => {
      const count = this.#counts.get(sql).get(...page.values);
      return typeof count === 'number' ? count : 0;
    });
  }

  /** Few matches are found by index before they are sorted, unless that would build a whole view. */
  #pageSql(table: string, { sql, boundedKeySql }: SqlPage, total: number): string {
    if (!boundedKeySql || total > METRIC_KEY_CANDIDATE_LIMIT || !this.canPage(table)) return sql;
    return this.dailyMirror.metricReadSql(boundedKeySql) === boundedKeySql ? boundedKeySql : sql;
  }

  /** The pipeline that all multi-row queries share. */
  #select(
    table: string,
    sql: string,
    values: readonly SqlValue[],
    physicalAndUnadmitted = false,
  ): MirrorRow[] {
    const readSql = physicalAndUnadmitted ? sql : this.dailyMirror.metricReadSql(sql);
    const found = phased(table, 'query', undefined, () => this.#selects.get(readSql)(values));
    const count = found.length;
    const decoded = phased(table, 'decode', count, () => found.map(parseRow));
    const valid = phased(table, 'validate', count, () =>
      validateReadRows(table, decoded, this.dailyMirror, this.owner),
    );
    if (physicalAndUnadmitted) return valid;
    return phased(table, 'admit', count, () =>
      this.admission.admitHealthRows(table, valid, this.owner),
    );
  }

  #emptyWhenMissing(table: string, operation: string, read: () => MirrorRow[]): MirrorRow[] {
    return measured({ table }, () => {
      if (!this.#isThere(table)) return [];
      try {
        return read();
      } catch (error) {
        logger.error(`[SdkStorage] ${operation} failed for ${table}:`, error);
        throw error;
      }
    });
  }
}
