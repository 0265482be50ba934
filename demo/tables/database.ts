import { randomUUID } from 'node:crypto';
import type { UnknownRecord } from '@shared/core/guards';
import type { TableDefinition } from '@shared/sdk/schema/table-definition';
import { isTableName, TABLES, type TableName, tableNames } from '@shared/sdk/schema/tables';
import type { Instant, ServerClock } from '../clock';
import { type Row, StoredTable } from './stored-table';

export type Operation = 'created' | 'updated' | 'deleted';

/** A write that has been applied. */
export interface Commit {
  readonly table: TableName;
  readonly key: string;
  readonly operation: Operation;
  /** The row as it is now; as it was, when the write removed it outright. */
  readonly row: Row;
  /** The row as it was before, when there was one. */
  readonly before: Row | undefined;
}

type CommitListener = (commits: readonly Commit[]) => void;

export const definitionOf = (table: TableName): TableDefinition => TABLES[table];

/**
 * All tables of the server. Every write gets the server's own stamp and is reported to the
 * listeners, those of one `together` in one go.
 */
export class Database {
  readonly #tables: Readonly<Record<string, StoredTable>>;
  readonly #listeners = new Set<CommitListener>();
  /** Keys written since the demo's data were laid down. */
  readonly #touched = new Map<TableName, Set<string>>();
  #depth = 0;
  #pending: Commit[] = [];

  constructor(readonly clock: ServerClock) {
    this.#tables = Object.fromEntries(
      tableNames.map((name) => [name, new StoredTable(name, definitionOf(name).key ?? 'id')]),
    );
  }

  table(name: TableName): StoredTable {
    const table = this.#tables[name];
    if (!table) throw new Error(`No table ${name}`);
    return table;
  }

  get(table: TableName, key: unknown): Row | undefined {
    return this.table(table).get(key);
  }

  /** A row that has not been deleted. */
  live(table: TableName, key: unknown): Row | undefined {
    const row = this.get(table, key);
    return row && isLive(row) ? row : undefined;
  }

  /** The rows of a table that have not been deleted and fit. */
  find(table: TableName, fits: (row: Row) => boolean = () => true): Row[] {
    const found: Row[] = [];
    for (const row of this.table(table).rows()) if (isLive(row) && fits(row)) found.push(row);
    return found;
  }

  /** `find` among one user's rows, which stays quick in a table of millions. */
  findOfUser(table: TableName, userId: unknown, fits: (row: Row) => boolean): Row[] {
    return [...this.table(table).rowsOfUser(userId)].filter((row) => isLive(row) && fits(row));
  }

  /** Creates a row or changes the given columns of one. */
  write(table: TableName, columns: UnknownRecord): Row {
    const stored = this.table(table);
    const stamp = this.clock.stamp();
    const key = columns[stored.key] ?? randomUUID();
    const before = stored.get(key);
    const version = typeof before?.sync_version === 'number' ? before.sync_version : 0;
    const row: Row = {
      [stored.key]: key,
      created_at: stamp,
      ...(definitionOf(table).softDelete === false ? {} : { deleted_at: null }),
      ...before,
      ...columns,
      updated_at: stamp,
      sync_version: version + 1,
    };
    stored.put(row);
    this.#committed(table, row, before && isLive(before) ? 'updated' : 'created', before);
    return row;
  }

  /** Marks a row as deleted, or removes it where the table keeps no such mark. */
  delete(table: TableName, key: string): Row | undefined {
    const row = this.live(table, key);
    if (!row) return undefined;
    if (definitionOf(table).softDelete === false) {
      this.remove(table, key);
      return row;
    }
    const stamp = this.clock.stamp();
    const deleted = {
      ...row,
      deleted_at: stamp,
      updated_at: stamp,
      sync_version: Number(row.sync_version ?? 0) + 1,
    };
    this.table(table).put(deleted);
    this.#committed(table, deleted, 'deleted', row);
    return deleted;
  }

  /** Removes a row outright, as if it had never been. */
  remove(table: TableName, key: string): void {
    const row = this.get(table, key);
    if (!row) return;
    this.table(table).remove(key);
    this.#committed(table, row, 'deleted', row);
  }

  /**
   * Stores a row verbatim, without notifying listeners: the demo's data and what a snapshot kept.
   */
  seed(table: TableName, row: Row): void {
    this.table(table).put(row);
  }

  /** Tells the listeners about all writes of this work at once. */
  together<T>(work: () => T): T {
    this.#depth += 1;
    try {
      return work();
    } finally {
      this.#depth -= 1;
      this.#tell();
    }
  }

  onCommit(listener: CommitListener): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  /** What was written since the data were laid down; null for a row that is gone. */
  *changes(): Generator<readonly [table: TableName, key: string, row: Row | null]> {
    for (const [table, keys] of this.#touched) {
      for (const key of keys) yield [table, key, this.get(table, key) ?? null];
    }
  }

  /** Restores what `changes` returned in an earlier run. */
  restore(table: string, key: string, row: Row | null): void {
    if (!isTableName(table)) return;
    this.#touch(table, key);
    if (row) {
      this.clock.handedOut(row.updated_at);
      this.seed(table, row);
    } else {
      this.table(table).remove(key);
    }
  }

  latest(table: TableName): Instant | null {
    return this.table(table).latest();
  }

  #committed(table: TableName, row: Row, operation: Operation, before: Row | undefined): void {
    const key = this.table(table).keyOf(row);
    this.#touch(table, key);
    this.#pending.push({ table, key, operation, row, before });
    this.#tell();
  }

  #touch(table: TableName, key: string): void {
    const keys = this.#touched.get(table) ?? new Set();
    this.#touched.set(table, keys.add(key));
  }

  #tell(): void {
    if (this.#depth > 0 || this.#pending.length === 0) return;
    const commits = this.#pending;
    this.#pending = [];
    for (const listener of this.#listeners) listener(commits);
  }
}

export const isLive = (row: Row): boolean => typeof row.deleted_at !== 'string';
