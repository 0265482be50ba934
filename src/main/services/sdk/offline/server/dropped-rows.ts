import { forgetOldest } from '@shared/core/forget-oldest';
import { parentLinksFor } from '@shared/sdk/schema/references';

/** An insert that will never exist on the server. */
export interface DroppedRow {
  readonly table: string;
  readonly id: string;
  readonly code: string;
  readonly message: string;
  /** Epoch milliseconds. */
  readonly at: number;
}

const keyOf = (table: string, id: string): string => `${table}::${id}`;

/** Remembers abandoned inserts for a while, so that rows which depend on them are recognised. */
export class DroppedRowRegistry {
  static readonly TTL_MS = 30 * 60_000;
  static readonly MAX_ENTRIES = 500;

  private readonly rows = new Map<string, DroppedRow>();

  constructor(private readonly now: () => number = Date.now) {}

  note(row: DroppedRow): void {
    this.rows.set(keyOf(row.table, row.id), row);
    for (const [key, { at }] of this.rows) if (this.isOver(at)) this.rows.delete(key);
    forgetOldest(this.rows, DroppedRowRegistry.MAX_ENTRIES);
  }

  find(table: string, id: string): DroppedRow | undefined {
    const row = this.rows.get(keyOf(table, id));
    if (!row || !this.isOver(row.at)) return row;
    this.rows.delete(keyOf(table, id));
    return undefined;
  }

  /** The first dropped row that a child points to; the caller says where the child's links are. */
  findParentOf(childTable: string, linkValue: (column: string) => unknown): DroppedRow | undefined {
    for (const { column, table } of parentLinksFor(childTable)) {
      const id = linkValue(column);
      const dropped = typeof id === 'string' && id !== '' ? this.find(table, id) : undefined;
      if (dropped) return dropped;
    }
    return undefined;
  }

  private isOver(at: number): boolean {
    return this.now() - at > DroppedRowRegistry.TTL_MS;
  }
}

export const droppedRows = new DroppedRowRegistry();
