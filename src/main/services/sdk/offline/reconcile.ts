import { rendererSyncPayload, type ServerRow, type SyncChangeSet } from '@shared/sdk/change-set';
import { feedOf, withParts } from '@shared/sdk/schema/references';
import { computedColumnsOf } from '@shared/sdk/schema/tables';
import { logger } from '../../../logger';
import { isLater } from '../../persistence/store/instants';
import { type PendingChange, type Verdict, waitingFields } from './change/pending-change';
import { clientOf } from './change/row-defaults';
import { marked } from './change/row-marks';
import { deadLetterOf, type LostChange } from './dead-letter';
import { trailFailure } from './save-trail';
import { ROW_MISSING } from './server/failures';
import type { AfterCommit, TableCore } from './table-core';

/** Ids that help support to find the row; never its texts, which error reports must not carry. */
const REPORTED_IDS = {
  userId: 'user_id',
  clientId: 'client_id',
  clientContractId: 'client_contract_id',
} as const;

function reportedIds(data: PendingChange['data']): Record<string, string | number> {
  return Object.fromEntries(
    Object.entries(REPORTED_IDS).flatMap(([name, column]) => {
      const value = data?.[column];
      return typeof value === 'string' || typeof value === 'number' ? [[name, value]] : [];
    }),
  );
}

/** Brings the mirror back to what the server holds, after the server has refused a change. */
export class Reconciler {
  constructor(
    private readonly core: TableCore,
    private readonly pull: () => Promise<unknown>,
  ) {}

  /**
   * Reverts an abandoned change in the mirror. A delta pull could not do it: the server's row has
   * never changed.
   */
  reconcileTerminalFailure(change: PendingChange, after: AfterCommit): void {
    const { outbox, store, table } = this.core;
    // Of a row whose insert may never have arrived, only a new download can tell.
    const isUnknown =
      (change.operation === 'insert' && !change.renewsRow) ||
      change.compensatingInsertDelete === true ||
      (change.operation === 'update' && change.lastError?.code === ROW_MISSING);
    if (isUnknown) store.deleteRows(table, [change.id], false);
    else if (change.operation === 'delete') {
      this.undelete(change.id);
      // The row is back, and so are the edits that its deletion had made needless.
      const { data, earlier } = change;
      if (data) outbox.put({ ...change, operation: 'update', timestamp: String(data.updated_at) });
      else if (earlier) outbox.put({ ...earlier, sent: true });
    } else this.markUnconfirmed(change.id);
    // Others may have made the same row, which pulls have held back for this one.
    if (change.operation !== 'insert' || change.insertAttempted || change.heldBack)
      this.requestCanonicalReconcile(after);
    this.core.rowChanged(after, change.id);
  }

  /** What waits of a new row's parts goes with it. Returns it, for the notice of the whole. */
  endPartsOf({ id, table, operation, renewsRow }: PendingChange): readonly PendingChange[] {
    if (operation !== 'insert' || renewsRow) return [];
    const [, ...parts] = withParts(table);
    const whole = new Map([[id, {}]]);
    // The innermost first, while it can be seen what they are parts of.
    return parts
      .toReversed()
      .map((part) => this.core.account.getOfflineRepo(part).removals.endPartsOf(whole, false))
      .toReversed()
      .flat();
  }

  /** Reverts a change that will never be there for anybody, and hands its words back. */
  giveUp(change: PendingChange, verdict: Verdict, after: AfterCommit): void {
    // Before the row goes, which the server may not have.
    const clientId = this.clientOf(change);
    const parts = this.endPartsOf(change);
    this.reconcileTerminalFailure(change, after);
    // A row that is gone needs no place in a list, which nobody has typed.
    const computed = ['updated_at', ...computedColumnsOf(this.core.table)];
    const isTyped = Object.keys(change.data ?? {}).some((name) => !computed.includes(name));
    if (verdict.code === ROW_MISSING && change.operation === 'update' && !isTyped) return;
    after.once(`dead letter ${change.id}`, () =>
      this.logDeadLetter({ change, verdict, clientId, parts }),
    );
  }

  /**
   * A refused update keeps its row, because what the refusal brings along is only a skeleton of
   * it. The download that follows brings the server's version.
   */
  markUnconfirmed(id: string): void {
    const { store, table } = this.core;
    const row = store.getRawRowById(table, id);
    if (row) store.storeRows(table, [marked(row, 'unconfirmed')]);
  }

  undelete(id: string): void {
    const { store, table } = this.core;
    const row = store.getRawRowById(table, id);
    if (row?.deleted_at) store.storeRows(table, [{ ...row, deleted_at: null }]);
  }

  /** Makes the next pull a full one and starts it after the commit, once for many refusals. */
  requestCanonicalReconcile(after: AfterCommit): void {
    const { deps, store, table } = this.core;
    if (this.core.isDisposed()) return;
    const feed = feedOf(table);
    deps.pullGenerations.invalidate(feed);
    if (!store.clearSyncCursor(feed)) throw new Error(`Cannot rewind ${feed}`);
    after.once('download again', () => this.startPull(feed));
  }

  /** Discards the pages that are on their way, and continues from the stored cursor. */
  restartPulls(after: AfterCommit): void {
    const feed = feedOf(this.core.table);
    this.core.deps.pullGenerations.invalidate(feed);
    after.once('pull again', () => this.startPull(feed));
  }

  /** Fetches a version that the server has and this computer doesn't, if need be once more. */
  fetchVersion(stamp: string | undefined, after: AfterCommit): void {
    const feed = feedOf(this.core.table);
    if (stamp && !isLater(stamp, this.core.pulledUpTo())) this.requestCanonicalReconcile(after);
    else after.once('pull again', () => this.startPull(feed));
  }

  private startPull(feed: string): void {
    const { hooks } = this.core.deps;
    if (hooks.reconcileTable) hooks.reconcileTable(feed);
    else this.pullInBackground();
  }

  private pullInBackground(): void {
    const { account, table } = this.core;
    const userId = account.getUserId();
    const companyId = account.getEffectiveTenantId();
    queueMicrotask(() => {
      const same = account.getUserId() === userId && account.getEffectiveTenantId() === companyId;
      if (this.core.isDisposed() || !same) return;
      this.pull().catch((error) =>
        logger.warn(`[SdkOfflineRepo] Canonical reconciliation failed for ${table}:`, error),
      );
    });
  }

  /** Whatever is still added to these new rows, as in an open editor, will have no place either. */
  noteDropped(changes: readonly PendingChange[], code: string, message = ''): void {
    const { droppedRows, now } = this.core.deps;
    for (const { id, operation, table } of changes)
      if (operation === 'insert') droppedRows.note({ table, id, code, message, at: now() });
  }

  /** Records a write that was dropped without reaching the server, and notifies the windows. */
  logDeadLetter(lost: LostChange): void {
    const { deps, store } = this.core;
    const { change, verdict, parts = [] } = lost;
    const code = verdict?.code || 'unknown';
    this.noteDropped([change, ...parts], code, verdict?.message);
    const event = deadLetterOf(store, lost);
    const { id: mutationId, text: _, about: __, ...letter } = event;
    logger.error('[SdkOfflineRepo] Sync mutation dead-lettered (dropped, not delivered):', {
      ...letter,
      mutationId,
      retryCount: change.retryCount,
      ...reportedIds(change.data),
    });
    trailFailure(this.core, change, 'rejected', { code });
    deps.broadcast('onSyncDeadLetter', event);
  }

  private clientOf(change: PendingChange): string | null {
    const { store, table } = this.core;
    const row = { ...store.getRawRowById(table, change.id), ...waitingFields(change) };
    return clientOf(table, row, (parent, id) => store.getRawRowById(parent, id));
  }

  /** What the windows may see of pulled rows: one that consent withholds counts as deleted. */
  pulledChanges(rows: readonly ServerRow[], news: readonly string[]): SyncChangeSet {
    const { store, table } = this.core;
    const inserts = store.admitRows(
      table,
      rows.filter((row) => !row.deleted_at),
    );
    const shown = new Set(inserts.map(({ id }) => id));
    const deletes = rows.flatMap(({ id }) =>
      typeof id === 'string' && !shown.has(id) ? [id] : [],
    );
    return { inserts, updates: [], deletes, news };
  }

  /** Notifies the windows of rows that a pull has brought. */
  emitRendererChanges(rows: readonly ServerRow[], news: readonly string[]): void {
    const changes = this.pulledChanges(rows, news);
    if (changes.inserts.length + changes.deletes.length === 0) return;
    this.core.announce(rendererSyncPayload(this.core.table, changes));
  }
}
