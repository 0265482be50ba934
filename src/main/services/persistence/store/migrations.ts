import { logger } from '@main/logger';
import type { StoreDatabase } from './connection';
import { EXPRESSION_INDEXES } from './expression-indexes';
import { ensureExpressionIndexes, hasTable } from './layout';

interface Migration {
  /** Its identity: never changes once released. */
  readonly name: string;
  /** Must be safe to repeat after a partial run. A text that it returns is logged. */
  readonly run: (db: StoreDatabase) => unknown;
}

/** Makes the next pull of these tables a full download, which replaces rows of an older shape. */
const downloadAgain =
  (kind: string, ...tables: readonly string[]) =>
  (db: StoreDatabase): string => {
    for (const table of tables) {
      db.prepare('DELETE FROM _sync_cursors WHERE table_name = ?').run(table);
      if (hasTable(db, table)) db.exec(`DELETE FROM "${table}"`);
    }
    return `cleared cursors & data for ${tables.length} ${kind} tables`;
  };

/** Brings the curated indexes of these tables up to date; returns how many there are. */
function reindex(db: StoreDatabase, ...tables: readonly string[]): number {
  const existing = tables.filter((table) => hasTable(db, table));
  ensureExpressionIndexes(db, ...existing);
  return existing.length;
}

const STALE_ROW_TABLES = ['metric_entries', 'chat_conversations'] as const;

const MIGRATIONS: readonly Migration[] = [
  {
    name: '001_clear_user_id_table_cursors',
    run: downloadAgain(
      'user_id',
      'workouts',
      'workout_exercises',
      'workout_plans',
      'workout_sessions',
      'workout_session_exercises',
      'workout_session_sets',
      'client_plan_instances',
      'progression_history',
    ),
  },
  {
    name: '003_refresh_stale_chat_metric_rows',
    run: downloadAgain('stale-row', ...STALE_ROW_TABLES),
  },
  {
    name: '004_refresh_after_server_wire_fix',
    run: downloadAgain(
      'wire-shape-affected',
      ...STALE_ROW_TABLES,
      'workout_plans',
      'workout_sessions',
    ),
  },
  {
    name: '005_json_extract_expression_indexes',
    run: (db) =>
      `ensured expression indexes on ${reindex(db, ...Object.keys(EXPRESSION_INDEXES))} existing tables`,
  },
  {
    name: '006_chat_reactions_message_id_index',
    run: (db) =>
      reindex(db, 'chat_message_reactions') > 0 &&
      'ensured chat_message_reactions(message_id) index',
  },
  {
    name: '011_workout_session_child_live_parent_indexes',
    run: (db) => reindex(db, 'workout_session_exercises', 'workout_session_sets'),
  },
  {
    name: '017_portfolio_plan_subject_indexes',
    run: (db) => reindex(db, 'nutrition_plans', 'supplement_plans', 'workout_plans', 'workouts'),
  },
];

/** Brings a database of an older release up to date; each migration completes once per file. */
export function runLocalMigrations(
  db: StoreDatabase,
  migrations: readonly Migration[] = MIGRATIONS,
): void {
  db.exec(`CREATE TABLE IF NOT EXISTS _local_migrations (
    name TEXT PRIMARY KEY,
    completed_at TEXT DEFAULT (datetime('now'))
  )`);
  for (const migration of migrations) runMigration(db, migration);
}

function runMigration(db: StoreDatabase, { name, run }: Migration): void {
  if (db.prepare('SELECT 1 FROM _local_migrations WHERE name = ?').get(name)) return;
  try {
    const done = run(db);
    if (typeof done === 'string')
      logger.info(`[SdkStorage] Migration ${name.slice(0, 3)}: ${done}`);
    db.prepare('INSERT INTO _local_migrations (name) VALUES (?)').run(name);
  } catch (error) {
    logger.error(`[SdkStorage] Local migration '${name}' failed:`, error);
  }
}
