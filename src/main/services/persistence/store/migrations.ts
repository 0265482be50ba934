import { logger } from '@main/logger';
import type { StoreDatabase } from './connection';
import { EXPRESSION_INDEXES } from './expression-indexes';
import { ensureExpressionIndexes, hasTable } from './layout';
import { PROGRAM_ADOPTIONS } from './queue-tables';

interface Migration {
  /** Its identity: never changes once released. */
  readonly name: string;
  /** Must be safe to repeat after a partial run. */
  readonly run: (db: StoreDatabase) => void;
}

/** Makes the next pull of these tables a full download, which replaces rows of an older shape. */
function downloadAgain(db: StoreDatabase, tables: readonly string[]): void {
  for (const table of tables) {
    db.prepare('DELETE FROM _sync_cursors WHERE table_name = ?').run(table);
    if (hasTable(db, table)) db.exec(`DELETE FROM "${table}"`);
  }
}

/** Rebuilds the curated indexes of a table, without the one that they replace. */
function reindex(db: StoreDatabase, table: string, replaced?: string): void {
  if (!hasTable(db, table)) return;
  if (replaced) db.exec(`DROP INDEX IF EXISTS ${replaced}`);
  ensureExpressionIndexes(db, table);
}

const USER_ID_TABLES = [
  'workouts',
  'workout_exercises',
  'workout_plans',
  'workout_sessions',
  'workout_session_exercises',
  'workout_session_sets',
  'client_plan_instances',
  'progression_history',
] as const;
const STALE_ROW_TABLES = ['metric_entries', 'chat_conversations'] as const;
const WIRE_SHAPE_TABLES = [...STALE_ROW_TABLES, 'workout_plans', 'workout_sessions'] as const;

const MIGRATIONS: readonly Migration[] = [
  {
    name: '001_clear_user_id_table_cursors',
    run: (db) => {
      downloadAgain(db, USER_ID_TABLES);
      logger.info(
        `[SdkStorage] Migration 001: cleared cursors & data for ${USER_ID_TABLES.length} user_id tables`,
      );
    },
  },
  {
    name: '003_refresh_stale_chat_metric_rows',
    run: (db) => {
      downloadAgain(db, STALE_ROW_TABLES);
      logger.info(
        `[SdkStorage] Migration 003: cleared cursors & data for ${STALE_ROW_TABLES.length} stale-row tables`,
      );
    },
  },
  {
    name: '004_refresh_after_server_wire_fix',
    run: (db) => {
      downloadAgain(db, WIRE_SHAPE_TABLES);
      logger.info(
        `[SdkStorage] Migration 004: cleared cursors & data for ${WIRE_SHAPE_TABLES.length} wire-shape-affected tables`,
      );
    },
  },
  {
    name: '005_json_extract_expression_indexes',
    run: (db) => {
      const existing = Object.keys(EXPRESSION_INDEXES).filter((table) => hasTable(db, table));
      for (const table of existing) ensureExpressionIndexes(db, table);
      logger.info(
        `[SdkStorage] Migration 005: ensured expression indexes on ${existing.length} existing tables`,
      );
    },
  },
  {
    name: '006_chat_reactions_message_id_index',
    run: (db) => {
      if (!hasTable(db, 'chat_message_reactions')) return;
      ensureExpressionIndexes(db, 'chat_message_reactions');
      logger.info('[SdkStorage] Migration 006: ensured chat_message_reactions(message_id) index');
    },
  },
  {
    name: '011_workout_session_child_live_parent_indexes',
    run: (db) => {
      reindex(
        db,
        'workout_session_exercises',
        'idx_workout_session_exercises_je_workout_session_id',
      );
      reindex(
        db,
        'workout_session_sets',
        'idx_workout_session_sets_je_workout_session_exercise_id',
      );
    },
  },
  {
    name: '017_portfolio_plan_subject_indexes',
    run: (db) => {
      reindex(db, 'nutrition_plans');
      reindex(db, 'supplement_plans');
      reindex(db, 'workout_plans', 'idx_workout_plans_je_user_id');
      reindex(db, 'workouts', 'idx_workouts_je_workout_plan_id');
    },
  },
  { name: '018_program_adoption_indexes', run: (db) => reindex(db, PROGRAM_ADOPTIONS) },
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
    run(db);
    db.prepare('INSERT INTO _local_migrations (name) VALUES (?)').run(name);
  } catch (error) {
    logger.error(`[SdkStorage] Local migration '${name}' failed:`, error);
  }
}
