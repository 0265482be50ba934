import { logger } from '@main/logger';
import { isTableName } from '@shared/sdk/schema/tables';
import type { SqlValue, StoreDatabase } from '../store/connection';

const TOLERATED_ROWS = 1000;

/** Nearly every row is live, so a search by `deleted_at` alone visits the whole table too. */
const FULL_SCAN = /^(?:SCAN|SEARCH) (?:(?:main\.)?(\w+)$|\S+ USING INDEX idx_(\w+)_deleted_at\b)/;

/** Only a statement that looks into the rows' JSON is slow to scan; no index helps a text search. */
const wantsIndex = (sql: string): boolean =>
  sql.includes('json_extract') && !sql.includes('qvd_entity_search');

/** Warns developers, once per statement, that a query lacks its index. */
export class ScanWarnings {
  /** By statement, the tables that it scans and that haven't been reported yet. */
  readonly #unreported = new Map<string, readonly string[]>();

  constructor(private readonly db: StoreDatabase) {}

  check(sql: string, values: readonly SqlValue[]): void {
    if (!wantsIndex(sql)) return;
    const scanned = this.#unreported.get(sql) ?? this.#scannedTables(sql, values);
    const large = scanned.find((table) => this.#isLarge(table));
    this.#unreported.set(sql, large ? [] : scanned);
    if (!large) return;
    logger.warn(
      `[SdkStorage] A query scans all of ${large}; add its filter and order to the table's "indexes" in the catalogue: ${sql}`,
    );
  }

  #scannedTables(sql: string, values: readonly SqlValue[]): string[] {
    return this.db
      .prepare<SqlValue[], { detail: string }>(`EXPLAIN QUERY PLAN ${sql}`)
      .all(...values)
      .flatMap(({ detail }) => FULL_SCAN.exec(detail)?.slice(1) ?? [])
      .filter(isTableName);
  }

  #isLarge(table: string): boolean {
    const beyond = this.db.prepare(`SELECT 1 FROM "${table}" LIMIT 1 OFFSET ${TOLERATED_ROWS}`);
    return beyond.get() !== undefined;
  }
}
