/*
 * Mirrors what one window would show: tables are read from the store on opening, and afterwards
 * change sets are applied to those copies.
 */
import type { SyncChangeSet } from '@shared/sdk/change-set';
import type { MirrorRow, SdkStorageService } from '../../../persistence/sdk-storage';

const CHANGES = 'sync:changes:';

/** The rows that a window holds: read once, then kept current by announcements alone. */
export class WindowView {
  private readonly tables = new Map<string, Map<string, MirrorRow>>();

  open(tables: readonly string[], store: SdkStorageService): void {
    for (const table of tables) this.read(table, store);
  }

  hear(event: string, payload: unknown, store: SdkStorageService): void {
    if (!event.startsWith(CHANGES)) return;
    const table = event.slice(CHANGES.length);
    const { inserts, updates, deletes } = payload as SyncChangeSet;
    // An empty change set names no rows, so the whole table is read again.
    if (inserts.length + updates.length + deletes.length === 0) this.read(table, store);
    // Fetched after the reading above, which replaces the map instead of refilling it.
    const rows = this.rows(table);
    for (const row of [...inserts, ...updates]) rows.set(String(row.id), row);
    // Deletions come last, so an id that is also among the updates ends up absent.
    for (const id of deletes) rows.delete(id);
  }

  rows(table: string): Map<string, MirrorRow> {
    const rows = this.tables.get(table) ?? new Map<string, MirrorRow>();
    this.tables.set(table, rows);
    return rows;
  }

  private read(table: string, store: SdkStorageService): void {
    this.tables.set(table, new Map(store.getRows(table).map((row) => [String(row.id), row])));
  }
}
