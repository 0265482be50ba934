import type { SyncChangeSet } from '@shared/sdk/change-set';
import { RESTORABLE_TABLES } from '@shared/sdk/recyclable';
import { feedOf, partsOf, withParts } from '@shared/sdk/schema/references';
import { computedColumnsOf } from '@shared/sdk/schema/tables';
import { logger } from '../../../logger';
import type { MirrorRow, SdkStorageService } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import type { BaseTableClient } from '../table-client';
import type { PendingChange } from './change/pending-change';
import { marked } from './change/row-marks';
import type { OfflineDependencies } from './dependencies';
import { isNamedBeyond, Outbox } from './queues/outbox';
import { UnsentLedger } from './queues/unsent-ledger';
import { rowsWithin } from './removal-basis';

/** The others stay beneath their whole, which may come back: from the recycle bin, or for the past. */
const DELETED_WITH_WHOLE: ReadonlySet<string> = new Set([
  'kb_modules',
  'kb_lessons',
  'workout_exercises',
  'supplement_plan_items',
]);

/** What a table's repository tells those of the rows that its own are parts of. */
export interface RemovalNews {
  isAnyWaiting(): boolean;
  isDeletionWaiting(id: string): boolean;
  meet(versions: readonly MirrorRow[]): void;
  note(id: string, version: MirrorRow): void;
  lookFor(id: string): void;
  endPartsOf(wholes: ReadonlyMap<string, MirrorRow>, isTold?: boolean): readonly PendingChange[];
}

/** Who is signed in, and how the server and the other tables are reached for them. */
export interface OfflineAccount {
  getUserId(): string | null;
  getEffectiveTenantId(): string | null;
  getUserRoles(): readonly string[];
  isAuthenticated(): boolean;
  withAuthRetry<T>(context: string, operation: () => Promise<T>): Promise<T>;
  getOfflineRepo(table: string): {
    readonly removals: RemovalNews;
    readonly past: { keepPast(stored: MirrorRow, next: MirrorRow): void };
    readonly writes: { delete(id: string): boolean };
    pullFromServer(): Promise<unknown>;
    pushPendingChanges(isAwaited: boolean): Promise<unknown>;
  };
}

export interface RepositoryDependencies extends OfflineDependencies {
  readonly account: OfflineAccount;
}

export type TableServer = Pick<BaseTableClient, 'sync' | 'pushBatch'>;

/** Steps that must not run before the transaction has committed. Each key runs once. */
export class AfterCommit {
  private readonly steps = new Map<string, () => void>();
  private readonly within: AfterCommit[] = [];

  constructor(private readonly restore: () => void) {}

  /** What was committed within this commit, be it of another table, stands or falls with it. */
  include(inner: AfterCommit): void {
    this.within.push(inner);
  }

  undo(): void {
    for (const inner of this.within.toReversed()) inner.undo();
    this.restore();
  }

  once(key: string, step: () => void): void {
    if (!this.steps.has(key)) this.steps.set(key, step);
  }

  run(): void {
    for (const step of this.steps.values()) {
      try {
        step();
      } catch (error) {
        logger.error('[SdkOfflineRepo] Failed to notify committed local change:', error);
      }
    }
    for (const inner of this.within) inner.run();
  }
}

/** The commit under way, which never waits for anything. */
let current: AfterCommit | null = null;

/** What the repositories of any tables commit within `work` is stored as a whole or not at all. */
export function commitTogether<T>(
  store: Pick<SdkStorageService, 'atomicWrite'>,
  work: (after: AfterCommit) => T,
  { isRepeatable = false, restore = () => {} } = {},
): T {
  const after = new AfterCommit(restore);
  const outer = current;
  current = after;
  let result: T;
  try {
    result = store.atomicWrite(() => work(after), { isRepeatable });
  } catch (error) {
    after.undo();
    throw error;
  } finally {
    current = outer;
  }
  if (outer) outer.include(after);
  else after.run();
  return result;
}

/**
 * What the parts of one table's repository share: its outbox, its end, and the one transaction
 * in which mirror, outbox and ledger change together.
 */
export class TableCore {
  readonly outbox: Outbox;
  readonly ledger: UnsentLedger;
  private disposed = false;
  private loaded = false;

  constructor(
    readonly table: string,
    readonly server: TableServer,
    readonly deps: RepositoryDependencies,
  ) {
    this.outbox = new Outbox(table, deps.store, deps.now);
    this.ledger = new UnsentLedger(deps.store);
  }

  get store() {
    return this.deps.store;
  }

  get account() {
    return this.deps.account;
  }

  nowText(): string {
    return new Date(this.deps.now()).toISOString();
  }

  /** Until when the server's rows are known here. */
  pulledUpTo(table = this.table): string | undefined {
    return this.store.getSyncCursor(feedOf(table))?.split('|')[0];
  }

  /** Up to when all that belongs to a row is known here: its parts come with pulls of their own. */
  knownUntil(now: string): string {
    return withParts(this.table)
      .flatMap((table) => this.pulledUpTo(table) ?? [])
      .reduce((a, b) => (isLater(a, b) ? b : a), now);
  }

  /** The server lets the later edit win, so all machines stamp theirs by one clock. */
  stampText(): string {
    return new Date(this.deps.serverNow()).toISOString();
  }

  /** An edit that nobody has tried to send yet. */
  change(
    id: string,
    operation: PendingChange['operation'],
    timestamp = this.stampText(),
  ): PendingChange {
    return { id, table: this.table, operation, timestamp, retryCount: 0 };
  }

  isDisposed(): boolean {
    return this.disposed;
  }

  dispose(): void {
    this.disposed = true;
    this.outbox.forget();
  }

  assertWritable(): void {
    if (this.disposed) throw new Error('Repository disposed');
  }

  /** Throws while the user's own consents don't allow them to write this row. */
  assertIntent(row: MirrorRow): void {
    const { health } = this.deps;
    const userId = this.account.getUserId();
    if (userId) health.assertIntent(userId, this.table, row, health.snapshot(userId, this.table));
  }

  /**
   * Reads the stored queue before anything is put on top of it or sent: a queue that was saved
   * without having been read would wipe all earlier unsent work of the table.
   */
  ensureLoaded(): void {
    if (this.loaded) return;
    this.assertMirrorIsOurs();
    this.reload();
  }

  reload(): void {
    this.assertWritable();
    const count = this.outbox.load();
    this.loaded = true;
    if (count > 0) {
      logger.info(`[SdkOfflineRepo] Loaded ${count} pending changes for ${this.table}`);
    }
  }

  isLoaded(): boolean {
    return this.loaded;
  }

  /**
   * While a session begins, the store may still be closed or hold another account's mirror; after
   * its end, whatever is written would be sent in the next account's name.
   */
  private assertMirrorIsOurs(): void {
    if (!this.store.connection) throw new Error('Storage not initialized');
    const userId = this.account.getUserId();
    if (!userId || this.store.getMirrorOwner() !== userId) throw new Error('Local store not ready');
  }

  /**
   * Runs changes of mirror, outbox and ledger as one transaction. When any of them fails, all are
   * rolled back, the outbox in memory too; notices go out only after the commit. `isRepeatable`:
   * nothing in it comes from the user, so it need not reach the disk at once.
   */
  commit<T>(work: (after: AfterCommit) => T, { isRepeatable = false } = {}): T {
    this.assertWritable();
    this.ensureLoaded();
    const saved = (after: AfterCommit) => {
      const value = work(after);
      this.outbox.save();
      return value;
    };
    return this.attempt(saved, isRepeatable);
  }

  /** A part of a commit that may fail by itself, with all that was committed within it. */
  attempt<T>(work: (after: AfterCommit) => T, isRepeatable = false): T {
    const before = this.outbox.snapshot();
    const restore = () => this.outbox.restore(before);
    return commitTogether(this.store, work, { isRepeatable, restore });
  }

  /** Only once the server has no such row any more: until then it may come back, with all of them. */
  deletePartsOf(whole: string, table = this.table): void {
    for (const part of partsOf(table).filter((name) => DELETED_WITH_WHOLE.has(name)))
      for (const row of rowsWithin(this.store, part, whole)) {
        const id = String(row.id);
        this.deletePartsOf(id, part);
        this.account.getOfflineRepo(part).writes.delete(id);
      }
  }

  /** Follows the deletion of a row that was never sent. */
  withdraw(insert: PendingChange): void {
    const { outbox, store, table } = this;
    this.deletePartsOf(insert.id);
    if (isNamedBeyond(store, table, insert.id)) {
      // What names it can't be stored without it. Stored as deleted, it is seen by nobody.
      outbox.put({ ...insert, deleteAfterInsert: true, insertAttempted: false, sent: false });
    } else {
      outbox.remove(insert.id);
      this.markNeverSent(insert.id);
    }
  }

  /** A row that was deleted before the server had it: only the recycle bin still knows it. */
  markNeverSent(id: string): void {
    const row = RESTORABLE_TABLES.has(this.table) ? this.store.getRawRowById(this.table, id) : null;
    if (row) this.store.storeRows(this.table, [marked(row, 'neverSent')]);
  }

  // --- announcements ------------------------------------------------------------

  announce(changes: SyncChangeSet): void {
    this.deps.broadcast('onSyncChanges', this.table, changes);
  }

  /** Shows the windows one row as it is now: the live row, or that it is gone. */
  notifyRendererReconcile(id: string): void {
    const row = this.store.getRowById(this.table, id);
    this.announce(
      row
        ? { inserts: [row], updates: [], deletes: [], news: [] }
        : { inserts: [], updates: [], deletes: [id] },
    );
  }

  rowChanged(after: AfterCommit, id: string): void {
    after.once(`row ${id}`, () => this.notifyRendererReconcile(id));
  }

  /** The totals that follow from these fields were each taken from one version of them. */
  figuresJoined(after: AfterCommit, id: string, fields: MirrorRow): void {
    if (computedColumnsOf(this.table).some((name) => Object.hasOwn(fields, name)))
      this.figuresMoved(after, id);
  }

  /** For a whole row that came or went, whether or not it holds figures of its own. */
  figuresMoved(after: AfterCommit, id: string): void {
    if (computedColumnsOf(this.table).length === 0) return;
    after.once(`recompute ${id}`, () => this.deps.hooks.recompute?.(this.table, id));
  }

  ledgerChanged(after: AfterCommit): void {
    after.once('ledger', () => this.deps.broadcast('onSyncUnsentChanged'));
  }
}
