import { EMPTY_CHANGE_SET, type SyncChangeSet } from '@shared/sdk/change-set';
import { announceChanges } from '../broadcast';
import { logger } from '../logger';
import { ROWLESS_SYNC_TABLES } from '../sdk/sync-options';

export const CHANGE_BUFFER_MS = 500;

interface Gathering {
  readonly changes: {
    inserts: SyncChangeSet['inserts'][number][];
    updates: SyncChangeSet['updates'][number][];
    deletes: string[];
  };
  timer: NodeJS.Timeout;
}

/** Joins the changes of a table, so that a burst reaches the windows as one message. */
export class ChangeBuffer {
  private readonly tables = new Map<string, Gathering>();

  send(table: string, { inserts, updates, deletes }: SyncChangeSet): void {
    if (ROWLESS_SYNC_TABLES.has(table)) {
      this.notifyTableAvailable(table);
      return;
    }
    const held = this.tables.get(table);
    clearTimeout(held?.timer);
    const changes = held?.changes ?? { inserts: [], updates: [], deletes: [] };
    changes.inserts.push(...inserts);
    changes.updates.push(...updates);
    changes.deletes.push(...deletes);
    const timer = setTimeout(() => this.flush(table), CHANGE_BUFFER_MS);
    timer.unref();
    this.tables.set(table, { changes, timer });
  }

  flush(table: string): void {
    const held = this.tables.get(table);
    this.tables.delete(table);
    if (!held) return;
    clearTimeout(held.timer);
    const { inserts, updates, deletes } = held.changes;
    if (inserts.length + updates.length + deletes.length === 0) return;
    announceChanges(table, held.changes);
    logger.info(`[SdkSync] Sent batched changes for ${table}:`, {
      inserts: inserts.length,
      updates: updates.length,
      deletes: deletes.length,
    });
  }

  /** An empty set tells the windows to read the whole table again. */
  notifyTableAvailable(table: string): void {
    announceChanges(table, EMPTY_CHANGE_SET);
  }
}
