import { textOrNull } from '@shared/core/guards';
import { tableColumnAllowSets } from '@shared/sdk/generated/tables';
import { PermissionChecker } from '@shared/sdk/permission-checker';
import { isSessionCompleted } from '@shared/training/session-status';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { instantOf, isLater } from '../../persistence/store/instants';
import { rowKeyFor } from '../../persistence/store/rows';
import { statusOf } from './failures';
import type { Parking } from './parking';
import { type PendingChange, waitingBase } from './pending-change';
import type { Reconciler } from './reconcile';
import { RESTORABLE_TABLES } from './restorable';
import type { AfterCommit, TableCore } from './table-core';

/** Until then a deletion concerns what its user has just seen, and goes without another look. */
const SENT_AT_ONCE_MS = 5000;

/**
 * Whether clients tick the table's rows off, such as the sets and meals that staff plan for them, and
 * no recycle bin would keep what they did.
 */
const isDoneByClients = (table: string): boolean =>
  !RESTORABLE_TABLES.has(table) &&
  tableColumnAllowSets.get(table)?.has('completed_at') === true &&
  PermissionChecker.hasPermission(table, 'client', 'edit');

const isDone = ({ is_completed, status, completed_at }: MirrorRow): boolean =>
  is_completed === true ||
  isSessionCompleted({ status: textOrNull(status), completed_at: textOrNull(completed_at) });

const isDeletion = ({ table, operation, compensatingInsertDelete }: PendingChange): boolean =>
  operation === 'delete' && !compensatingInsertDelete && isDoneByClients(table);

/**
 * The change with a note of the server's newest version if that was done since the user deleted the
 * row. `deleted` is the row as the user saw it, or null where the mirror has been emptied since.
 */
export function besideVersion(
  change: PendingChange,
  version: MirrorRow,
  deleted: MirrorRow | null,
): PendingChange {
  if (!isDeletion(change)) return change;
  const { theirs, ...deletion } = change;
  const wasOpen = !deleted || !isDone(deleted);
  // The user may have logged it by mistake and reopened it to remove it: that is no news.
  const { updated_at: known } = waitingBase(change);
  const isNews = known ? isLater(version.updated_at, known) : deleted !== null;
  const isDoneSince =
    !version.deleted_at && isDone(version) && (theirs !== undefined || (wasOpen && isNews));
  return isDoneSince ? { ...deletion, theirs: { updated_at: version.updated_at } } : deletion;
}

/**
 * On the server a deletion wins over whatever it meets. One that had to wait may meet what a client
 * has done meanwhile, such as a set that was still open: that row stays, and the user decides.
 */
export class LateDeletions {
  constructor(
    private readonly core: TableCore,
    private readonly reconciler: Reconciler,
    private readonly parking: Parking,
    private readonly pull: () => Promise<unknown>,
  ) {}

  /** Whether the server's newest version has to be known before the change is sent. */
  readonly includes = (change: PendingChange): boolean => {
    if (!isDeletion(change)) return false;
    if (change.theirs) return true;
    const { deps, store, table } = this.core;
    if (deps.serverNow() - instantOf(change.timestamp) < SENT_AT_ONCE_MS) return false;
    const row = store.getRawRowById(table, change.id);
    return !row || !isDone(row);
  };

  /** Notes what pulled versions tell of rows whose deletion waits. */
  meet(versions: readonly MirrorRow[]): void {
    const { outbox, store, table } = this.core;
    if (outbox.size === 0) return;
    for (const version of versions) {
      const live = outbox.get(rowKeyFor(table, version) ?? '');
      if (!live || !isDeletion(live)) continue;
      const row = store.getRawRowById(table, live.id);
      const noted = besideVersion(live, version, row);
      outbox.put(noted);
      // It stays hidden until it is certain that the deletion hasn't reached the server.
      const deleted_at = row?.deleted_at ?? live.timestamp;
      if (noted.theirs) store.storeRows(table, [{ ...version, deleted_at }]);
    }
  }

  /** Takes back those that would destroy a client's work. True when the others may be sent. */
  async settle(): Promise<boolean> {
    const { deps, outbox, table } = this.core;
    if (!outbox.all().some(this.includes)) return false;
    const generation = deps.pullGenerations.of(table);
    await this.pull().catch((error) => {
      // Who may not see the rows would wait for ever. Whether they may delete them, the server decides.
      if (statusOf(error) !== 403) throw error;
    });
    const isCalledOff = deps.pullGenerations.of(table) !== generation;
    if (this.core.isDisposed() || isCalledOff) return false;
    const overtaken = outbox.all().filter((change) => isDeletion(change) && change.theirs);
    if (overtaken.length > 0) {
      this.core.commit((after) => {
        for (const change of overtaken) this.takeBack(change, after);
      });
    }
    return true;
  }

  private takeBack(change: PendingChange, after: AfterCommit): void {
    const { outbox } = this.core;
    // Edits that were made before the deletion are of the row as it was then.
    const { data: _, earlier: __, theirs = {}, ...deletion } = change;
    outbox.remove(change.id);
    this.reconciler.undelete(change.id);
    this.parking.parkClash({ ...deletion, base: theirs }, after);
    this.core.figuresMoved(after, change.id);
    this.core.rowChanged(after, change.id);
  }
}
