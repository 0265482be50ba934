import { EMPTY_CHANGE_SET, ROWLESS_SYNC_TABLES, type SyncChangeSet } from '@shared/sdk/change-set';
import { logger } from '../../logger';
import { announceChanges } from '../broadcast';
import { type CapturedIdentity, captureIdentity } from '../sdk/identity-guard';

const CHANGE_BUFFER_MS = 500;
/** More rows than this cost the windows more than refetching what they show. */
const MAX_ANNOUNCED_ROWS = 2_000;

interface Gathering {
  /** Null once there are too many for the windows. */
  readonly changes: SyncChangeSet | null;
  /** Whose rows these are: nobody else's windows may get them. */
  readonly identity: CapturedIdentity;
  readonly timer: NodeJS.Timeout;
}

const sizeOf = ({ inserts, updates, deletes }: SyncChangeSet) =>
  inserts.length + updates.length + deletes.length;

function join(held: SyncChangeSet | null, next: SyncChangeSet): SyncChangeSet | null {
  if (!held || sizeOf(held) + sizeOf(next) > MAX_ANNOUNCED_ROWS) return null;
  return {
    inserts: [...held.inserts, ...next.inserts],
    updates: [...held.updates, ...next.updates],
    deletes: [...held.deletes, ...next.deletes],
    news: [...(held.news ?? []), ...(next.news ?? [])],
  };
}

/** Batches the changes of a table, so that a burst reaches the windows as one message. */
export class ChangeBuffer {
  private readonly tables = new Map<string, Gathering>();

  send(table: string, next: SyncChangeSet): void {
    if (ROWLESS_SYNC_TABLES.has(table)) {
      this.notifyTableAvailable(table);
      return;
    }
    const held = this.tables.get(table);
    clearTimeout(held?.timer);
    const isOurs = held?.identity.isSame() === true;
    this.tables.set(table, {
      changes: join(isOurs ? held.changes : EMPTY_CHANGE_SET, next),
      identity: isOurs ? held.identity : captureIdentity(),
      timer: setTimeout(() => this.flush(table), CHANGE_BUFFER_MS).unref(),
    });
  }

  private flush(table: string): void {
    const held = this.tables.get(table);
    this.tables.delete(table);
    if (!held?.identity.isSame()) return;
    const { changes } = held;
    if (changes && sizeOf(changes) === 0) return;
    announceChanges(table, changes ?? EMPTY_CHANGE_SET);
    logger.info(`[SdkSync] Sent batched changes for ${table}:`, {
      inserts: changes?.inserts.length ?? 'all',
      updates: changes?.updates.length ?? 'all',
      deletes: changes?.deletes.length ?? 'all',
    });
  }

  /** An empty set tells the windows to refetch the whole table. */
  notifyTableAvailable(table: string): void {
    announceChanges(table, EMPTY_CHANGE_SET);
  }
}
