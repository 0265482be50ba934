import { logger } from '@main/logger';
import { isTableName } from '@shared/sdk/generated/tables';
import { ClientSummaries } from './client-summaries';
import type { StoreDatabase } from './connection';
import { countKeptOutboxRows, KEPT_OUTBOX_TABLE, moveOutboxToKept } from './kept-outbox';
import { MirrorOwner } from './mirror-owner';

/**
 * Survive a wipe: the bookkeeping tables (emptied), the migrations (running them again would force
 * a full download at every sign-in), and the consent state, which is kept per user and may hold a
 * withdrawal that the server has not received.
 */
const CLEAR_ALL_PRESERVED_TABLES: readonly string[] = [
  '_sync_metadata',
  '_sync_cursors',
  '_client_summaries',
  '_client_totals',
  '_local_migrations',
  '_legal_health_state',
];

const VIEWS_OVER_LOCAL_TABLES =
  "SELECT name FROM sqlite_master WHERE type = 'view' AND name GLOB '_*'";

/**
 * Wipes the mirror, in one transaction: were the owner's stamp gone and the rest still there,
 * the next account would take over the rows. With `keepOutboxFor`, that account's unsent work is
 * moved aside first, unless the mirror belongs to somebody else.
 */
export function clearMirror(db: StoreDatabase, keepOutboxFor?: string): void {
  db.transaction(() => {
    const owner = new MirrorOwner(db).get();
    const preserved = new Set(CLEAR_ALL_PRESERVED_TABLES);
    if (keepOutboxFor) {
      const kept = moveOutboxToKept(db, keepOutboxFor, owner === null || owner === keepOutboxFor);
      preserved.add(KEPT_OUTBOX_TABLE);
      if (kept > 0) {
        logger.info(
          `[SdkStorage] Kept ${kept} unsent outbox row(s) for the same account's next sign-in`,
        );
      }
    } else {
      const discarded = countKeptOutboxRows(db);
      if (discarded > 0) {
        logger.warn(
          `[SdkStorage] Discarding ${discarded} kept outbox row(s) of a previous session`,
        );
      }
    }
    // A view left without its tables would make every later ALTER TABLE fail.
    const views = db.prepare<[], string>(VIEWS_OVER_LOCAL_TABLES).pluck().all();
    for (const view of views) db.exec(`DROP VIEW "${view}"`);
    const tables = db
      .prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table'")
      .pluck()
      .all();
    for (const table of tables) {
      if (table.startsWith('sqlite_') || preserved.has(table)) continue;
      // Catalogued tables always exist, so that no query has to check first.
      db.exec(isTableName(table) ? `DELETE FROM "${table}"` : `DROP TABLE "${table}"`);
    }
    db.exec('DELETE FROM _sync_metadata; DELETE FROM _sync_cursors;');
    new ClientSummaries(db).clear();
  })();
  logger.info('[SdkStorage] Cleared all data');
}
