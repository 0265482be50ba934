import { type Release, releaseAll } from '@shared/core/release';
import { logger } from '../../../logger';
import { unerasedChange } from '../../persistence/health/queued-change';
import type { MirrorRow } from '../../persistence/sdk-storage';
import type { PendingChange } from './change/pending-change';
import { ChangeQueue } from './change-queue';
import { type Moment, momentOf } from './edits/edit-rules';
import {
  type BeforeCommit,
  type CreateOptions,
  LocalWrites,
  type UpdateOptions,
} from './local-writes';
import { Merging } from './merging';
import { Parking } from './parking';
import { PastKeeper } from './past-keeper';
import { Puller, type PullOptions, type PullResult } from './pull';
import { Pusher, type PushResult } from './push';
import type { UnsentEntry } from './queues/unsent-ledger';
import { Reconciler } from './reconcile';
import { Removals } from './removals';
import { logFailure } from './server/failures';
import { Settlement } from './settlement';
import { SideWrites } from './side-writes';
import { type RepositoryDependencies, TableCore, type TableServer } from './table-core';
import { Takeover } from './takeover';
import { UnsentActions } from './unsent-actions';

export interface SyncResult {
  readonly pushed: number;
  readonly pulled: number;
  readonly failed: number;
}

/**
 * One mirrored table, offline first: edits are committed here and shown at once, reach the server
 * when it can be reached, and are never lost on the way.
 */
export class SdkOfflineRepository {
  private readonly core: TableCore;
  private readonly queue: ChangeQueue;
  readonly writes: LocalWrites;
  readonly removals: Removals;
  readonly past: PastKeeper;
  private readonly pusher: Pusher;
  private readonly puller: Puller;
  private readonly unsent: UnsentActions;
  private readonly stopListening: Release;

  constructor(
    readonly tableName: string,
    readonly tableClient: TableServer,
    deps: RepositoryDependencies,
  ) {
    const push = () => void this.trySyncPending();
    this.core = new TableCore(tableName, tableClient, deps);
    const pull = () => this.pullFromServer();
    const reconciler = new Reconciler(this.core, pull);
    const parking = new Parking(this.core, reconciler);
    this.queue = new ChangeQueue(this.core, parking);
    this.past = new PastKeeper(this.core);
    const side = new SideWrites(this.core, this.queue, this.past);
    const takeover = new Takeover(this.core, side, this.past);
    this.writes = new LocalWrites(this.core, this.queue, side, push);
    const merging = new Merging(this.core, reconciler, parking, push);
    this.removals = new Removals(this.core, reconciler, parking);
    const settlement = new Settlement(this.core, reconciler, parking, this.past, takeover);
    this.pusher = new Pusher(this.core, settlement, merging, this.removals);
    this.puller = new Puller(this.core, reconciler, this.queue, merging, this.removals, this.past);
    this.unsent = new UnsentActions(this.core, this.queue, reconciler, side, push);
    this.stopListening = releaseAll([this.followHealthPurges(deps), this.followScopePurges(deps)]);
  }

  // --- reads ----------------------------------------------------------------------

  /** The live row, or null. */
  async getById(id: string): Promise<MirrorRow | null> {
    return this.core.store.getRowById(this.tableName, id);
  }

  async getAll(): Promise<MirrorRow[]> {
    return this.core.store.getRows(this.tableName);
  }

  /** What the table's rules may read, for one that no edit sets off. */
  moment(): Moment {
    return momentOf(this.core);
  }

  // --- local writes -----------------------------------------------------------------

  /** Returns the stored row, with everything filled in that the server expects. */
  async create(
    entity: MirrorRow,
    beforeCommit?: BeforeCommit,
    options?: CreateOptions,
  ): Promise<MirrorRow> {
    return this.writes.create(entity, beforeCommit, options);
  }

  /** Changes the given fields; null clears one. Returns null when there is no such live row. */
  async update(
    id: string,
    updates: MirrorRow,
    beforeCommit?: BeforeCommit,
    options?: UpdateOptions,
  ): Promise<MirrorRow | null> {
    return this.writes.update(id, updates, beforeCommit, options);
  }

  async delete(id: string, beforeCommit?: BeforeCommit): Promise<boolean> {
    return this.writes.delete(id, beforeCommit);
  }

  // --- synchronisation ----------------------------------------------------------------

  /** Pushes, then pulls; does nothing while the table is backing off. */
  async sync(): Promise<SyncResult> {
    const { backoff } = this.core.deps;
    const wait = backoff.retryInMs(this.tableName);
    if (wait > 0) {
      logger.info(
        `[SdkOfflineRepo] Skipping ${this.tableName} sync — rate-limit backoff, ${Math.ceil(wait / 1000)}s remaining`,
      );
      return { pushed: 0, pulled: 0, failed: 0 };
    }
    logger.info(`[SdkOfflineRepo] Starting delta sync for ${this.tableName}`);
    try {
      const push = this.pushPendingChanges();
      await push.catch((error) => {
        if (backoff.retryInMs(this.tableName) > 0) throw error;
      });
      // Also when the push failed: a change that can't be sent must not keep out everybody else's.
      const { newCount, updatedCount } = await this.pullFromServer();
      const { pushed, failed } = await push;
      const pulled = newCount + updatedCount;
      logger.info(
        `[SdkOfflineRepo] Sync complete for ${this.tableName}: pushed ${pushed}, pulled ${pulled}, failed ${failed}`,
      );
      return { pushed, pulled, failed };
    } catch (error) {
      if (!this.isDisposed()) {
        backoff.noteFailureOnce(this.tableName, error);
        logFailure(`[SdkOfflineRepo] Sync failed for ${this.tableName}:`, error);
      }
      throw error;
    }
  }

  /** `isAwaited`: somebody waits until all of it has got through. */
  pushPendingChanges(isAwaited = false): Promise<PushResult> {
    return this.pusher.push(isAwaited);
  }

  /** Pushes in the background and never fails. */
  trySyncPending(): Promise<void> {
    return this.pusher.tryInBackground();
  }

  /**
   * Completes once everything queued at the call has been attempted. `getPendingCount` shows
   * whether it got through, both when offline and when rejected.
   */
  async flushPendingChanges(): Promise<void> {
    await this.pusher.push(true).catch((error) => {
      logFailure(`[SdkOfflineRepo] Flush of ${this.tableName} failed:`, error);
    });
  }

  pullFromServer(options?: PullOptions): Promise<PullResult> {
    return this.puller.pull(options);
  }

  getPendingCount(): number {
    if (this.core.isDisposed()) return 0;
    this.core.ensureLoaded();
    return this.core.outbox.size;
  }

  /** Restores what a forced sign-out had kept; stored when this returns. */
  adoptKeptChanges(changes: readonly unknown[]): number {
    if (this.core.isDisposed() || changes.length === 0) return 0;
    return this.queue.adoptKeptChanges(changes);
  }

  /** Restores a parked change that a forced sign-out had kept. */
  adoptKeptEntry(entry: UnsentEntry): void {
    this.queue.adoptKeptEntry(entry);
  }

  /** Reads the stored queue again, after somebody else has changed it. */
  loadPendingChanges(): void {
    this.core.reload();
  }

  // --- what the user decides about parked changes ----------------------------------------

  async resendUnsent(rowId: string): Promise<boolean> {
    return this.unsent.resendUnsent(rowId);
  }

  async saveMissingTemplateAsCopy(rowId: string): Promise<string | null> {
    return this.unsent.saveMissingTemplateAsCopy(rowId);
  }

  async discardUnsent(rowId: string): Promise<boolean> {
    return this.unsent.discardUnsent(rowId);
  }

  // --- end ----------------------------------------------------------------------------------

  isDisposed(): boolean {
    return this.core.isDisposed();
  }

  /** Stops for good. What happens to the stored queue is the sign-out's decision. */
  dispose(): void {
    if (this.core.isDisposed()) return;
    this.core.dispose();
    this.pusher.dispose();
    this.stopListening();
  }

  // --- purges -------------------------------------------------------------------------------

  private followHealthPurges(deps: RepositoryDependencies): Release {
    return deps.onHealthPurge((actor, scope, cutoff, epoch) =>
      this.revisePurged((change) =>
        unerasedChange({ actor, scope, cutoff, epoch }, change, (table, id) =>
          this.core.store.getRawRowById(table, id),
        ),
      ),
    );
  }

  private followScopePurges(deps: RepositoryDependencies): Release {
    return deps.onScopePurge((table, matches) => {
      if (table !== this.tableName) return;
      this.revisePurged((change) => (matches(change.id, change.data) ? null : change));
    });
  }

  /** A purge reaches the stored queues by itself; only a copy in memory has to follow. */
  private revisePurged(revised: (change: PendingChange) => PendingChange | null): void {
    if (!this.core.isDisposed() && this.core.isLoaded()) this.queue.revise(revised);
  }
}
