import { logger } from '@main/logger';
import { isTableName } from '@shared/sdk/schema/tables';
import { ClientSummaries } from './client-summaries';
import type { StoreDatabase } from './connection';
import { discardKeptOutbox, KEPT_OUTBOX_TABLE, moveOutboxToKept } from './kept-outbox';
import { MirrorOwner } from './mirror-owner';
import { PAGE_ITEMS_TABLE, PageItems } from './page-items';
import { readableRows } from './readable-rows';

/**
 * Running the migrations again would force a full download at every sign-in. The consent state is
 * kept per user, and may hold a withdrawal that the server has not received. Unsent work and what
 * waits in the pages' storage stay for their author.
 */
const SURVIVING_TABLES = [
  '_local_migrations',
  '_legal_health_state',
  KEPT_OUTBOX_TABLE,
  PAGE_ITEMS_TABLE,
];

/** The others are emptied. */
const CLEAR_ALL_PRESERVED_TABLES = [
  ...SURVIVING_TABLES,
  '_sync_metadata',
  '_sync_cursors',
  '_client_summaries',
  '_client_totals',
];

const VIEWS_OVER_LOCAL_TABLES =
  "SELECT name FROM sqlite_master WHERE type = 'view' AND name GLOB '_*'";

/**
 * Puts the unsent work aside in `to`, which may be `db` itself, or drops it. It belongs to whoever
 * the mirror belongs to, even when somebody else's session ends before that has one.
 */
function settleOutbox(db: StoreDatabase, to: StoreDatabase, keepOutboxFor?: string): void {
  const owner = new MirrorOwner(db).get() ?? keepOutboxFor;
  if (!owner) return;
  new PageItems(to).endSession(owner, keepOutboxFor !== undefined);
  if (!keepOutboxFor) {
    discardKeptOutbox(to, owner);
    return;
  }
  const kept = moveOutboxToKept(db, to, owner);
  if (kept > 0) {
    logger.info(
      `[SdkStorage] Kept ${kept} unsent outbox row(s) for the same account's next sign-in`,
    );
  }
}

/**
 * Gives an empty mirror what `clearMirror` would leave in `db`, which itself stays as it is: until
 * the empty one has replaced it, a crash must find the queues where they were. Not in a transaction
 * of `db`, in which nothing more can be read after a damaged page.
 */
export function copySurvivors(db: StoreDatabase, empty: StoreDatabase, keepOutboxFor?: string) {
  for (const table of SURVIVING_TABLES) copyTable(db, empty, table);
  settleOutbox(db, empty, keepOutboxFor);
}

function copyTable(from: StoreDatabase, to: StoreDatabase, table: string): void {
  const schema = from
    .prepare<[string], string>(
      "SELECT sql FROM sqlite_master WHERE tbl_name = ? AND sql > '' ORDER BY type = 'index'",
    )
    .pluck()
    .all(table);
  if (schema.length === 0) return;
  to.exec(schema.join(';'));
  const rows = readableRows(from, 'SELECT *', table);
  if (!rows[0]) return;
  const insert = to.prepare(`INSERT INTO "${table}" VALUES (${rows[0].map(() => '?').join()})`);
  for (const row of rows) insert.run(row);
}

/**
 * Wipes the mirror, in one transaction: were the owner's stamp gone and the rest still there,
 * the next account would take over the rows. With `keepOutboxFor`, the unsent work is moved aside
 * first.
 */
export function clearMirror(db: StoreDatabase, keepOutboxFor?: string): void {
  db.transaction(() => {
    settleOutbox(db, db, keepOutboxFor);
    const preserved = new Set(CLEAR_ALL_PRESERVED_TABLES);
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
