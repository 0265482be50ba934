import { textOrNull } from '@shared/core/guards';
import { parentLinksFor } from '@shared/sdk/schema/references';
import { logger } from '../../../logger';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import { isSameRevision } from './change/change-identity';
import { asEditOfTheirs, isAnybodys, isBased, rebased } from './change/document-edits';
import { afterEarlier, compensatingDeleteFor, withoutEarlier } from './change/fold-change';
import {
  isDeletedHere,
  type PendingChange,
  type Verdict,
  waitingBase,
} from './change/pending-change';
import { withoutMarks } from './change/row-marks';
import type { Parking } from './parking';
import type { PastKeeper } from './past-keeper';
import { StoredOutbox } from './queues/stored-outbox';
import { retryWindowElapsed } from './queues/unsent-ledger';
import type { Reconciler } from './reconcile';
import type { BatchVerdicts } from './server/batch-verdicts';
import {
  ASSIGNED_TWICE,
  isAssignedTwice,
  isConsentMissingError,
  isDefinite,
  isTerminalError,
  LOST_CONFLICT,
  PARENT_DROPPED,
  ROW_MISSING,
  renewedKey,
  UNCONFIRMED,
  waitsForParent,
} from './server/failures';
import type { AfterCommit, TableCore } from './table-core';
import type { Takeover } from './takeover';

/**
 * How often an earlier revision is sent again after an unclear refusal, before the newer edits
 * go on without it: it may itself be what the server stumbles over.
 */
const EARLIER_ATTEMPTS = 5;

/** One change as it was sent. */
export interface Shipment {
  readonly change: PendingChange;
  readonly mutationId: string;
  /** An earlier request may have brought this insert to the server already. */
  readonly attemptedBefore: boolean;
}

export type Outcome = 'accepted' | 'refused' | 'outdated';

/**
 * Applies the server's results to the outbox and the mirror. A result counts only for the revision
 * that was sent; whatever was edited meanwhile stays queued.
 */
export class Settlement {
  constructor(
    private readonly core: TableCore,
    private readonly reconciler: Reconciler,
    private readonly parking: Parking,
    private readonly past: PastKeeper,
    private readonly takeover: Takeover,
  ) {}

  /** One failing change must not keep the others of its batch from being settled. */
  settle(shipment: Shipment, verdicts: BatchVerdicts): Outcome {
    try {
      return this.core.attempt((after) => this.apply(shipment, verdicts, after));
    } catch (error) {
      const { id, table } = shipment.change;
      logger.error(`[SdkOfflineRepo] Could not settle ${table}/${id}, it stays queued:`, error);
      return 'outdated';
    }
  }

  private apply(shipment: Shipment, verdicts: BatchVerdicts, after: AfterCommit): Outcome {
    const { change, mutationId } = shipment;
    const live = this.core.outbox.get(change.id);
    const refusal = verdicts.refusalOf(mutationId);
    const gone = change.operation === 'delete' && refusal?.code === ROW_MISSING;
    // No stamp comes with "not found", so nothing would stop an older page from restoring the row.
    if (gone) this.reconciler.restartPulls(after);
    const isLatest = isSameRevision(live, change);
    if (!live || !(isLatest || isSameRevision(live.earlier, change))) return 'outdated';
    // The server has the new row already, and only what was done to it since is left to be sent. The
    // refusal says so or, where there is no clear answer for long, a pull that has shown the row.
    const { updated_at: known } = live.theirs ?? live.base ?? {};
    const isShown = live.retryCount >= EARLIER_ATTEMPTS && isLater(known, change.data?.updated_at);
    const isTaken = change.operation === 'insert' && (isShown || refusal?.code === LOST_CONFLICT);
    const isRepeated = !isLatest || (change.sent && change.renewsRow === undefined);
    const isThere = isTaken && (live.deleteAfterInsert || (isRepeated && !isAnybodys(change)));
    if (refusal && !gone && !isThere) {
      if (isLatest) this.refuse(live, refusal, shipment, after);
      else this.refuseEarlier(live, refusal);
      if (!this.core.outbox.get(live.id)) this.takeover.restoreSwitchedOff(live, after);
      return 'refused';
    }
    const stamp = verdicts.stampOf(change.id);
    if (isLatest) this.accept(live, verdicts, after);
    else this.acceptEarlier(live, stamp, after);
    if (!change.deleteAfterInsert) this.takeover.releaseSwitchedOff(change, stamp);
    return 'accepted';
  }

  // --- the revision that is still the latest -------------------------------------

  private accept(live: PendingChange, verdicts: BatchVerdicts, after: AfterCommit): void {
    const { deps, outbox, store, table } = this.core;
    const stamp = verdicts.stampOf(live.id);
    if (live.deleteAfterInsert && !verdicts.isDeletedThere(live.id)) {
      outbox.put(compensatingDeleteFor(live, deps.serverNow()));
      this.adoptStamp(live, stamp);
      return;
    }
    outbox.remove(live.id);
    if (isDeletedHere(live)) this.core.deletePartsOf(live.id);
    if (live.operation === 'insert' && !live.deleteAfterInsert)
      this.takeover.deleteReplaced(live.data ?? {});
    if (isBased(live) && live.theirs && !isLater(stamp, live.theirs.updated_at)) {
      this.showVersion(live.id, live.theirs, after);
      return;
    }
    const overtaken = live.heldBack && !isLater(stamp, live.heldBack);
    // A response to a repeated request can be stale: the server has moved on, and pulls are past
    // it.
    if (overtaken) this.reconciler.requestCanonicalReconcile(after);
    // While the mirror fills again, a page on its way may bring the row as it was before.
    if (!store.getRawRowById(table, live.id)) this.reconciler.restartPulls(after);
    this.adoptStamp(live, stamp);
    const row = store.getRawRowById(table, live.id);
    // Until now the client's phone has asked for what it was before.
    if (row && live.base)
      this.past.keepPast({ ...row, deleted_at: null, ...waitingBase(live) }, row);
  }

  /** Somebody has stored it since; the pull that brought it knew that an answer was still due. */
  private showVersion(id: string, version: MirrorRow, after: AfterCommit): void {
    const { store, table } = this.core;
    const row = store.getRawRowById(table, id);
    if (row) store.storeRows(table, [{ ...withoutMarks(row), ...version }]);
    this.core.rowChanged(after, id);
  }

  /**
   * The server has given the row a stamp of its own. The next edit has to exceed it, and no page
   * that was on its way before may put the older version back.
   */
  private adoptStamp(change: PendingChange, stamp: string | undefined): void {
    const { store, table } = this.core;
    const { id, data } = change;
    const row = stamp ? store.getRawRowById(table, id) : null;
    // A pull may have brought another state of the row; its stamp is right as it is.
    const isOurs = row && Boolean(row.deleted_at) === isDeletedHere(change);
    const isNewer =
      !row?.deleted_at && row?.updated_at !== data?.updated_at && isLater(row?.updated_at, stamp);
    if (!isOurs || isNewer) return;
    store.storeRows(table, [
      { ...withoutMarks(row), updated_at: stamp, ...(row.deleted_at ? { deleted_at: stamp } : {}) },
    ]);
    store.confirmWorkoutRows(table, [id]);
  }

  private refuse(
    sent: PendingChange,
    verdict: Verdict,
    { attemptedBefore }: Shipment,
    after: AfterCommit,
  ): void {
    const { outbox, table } = this.core;
    const live = { ...sent, lastError: verdict, sent: !isDefinite(verdict) };
    const edit = verdict.code === LOST_CONFLICT ? (asEditOfTheirs(live) ?? live) : live;
    if (isBased(edit) && isOutdated(verdict)) {
      this.waitForVersion(edit, verdict, after);
      return;
    }
    if (!isTerminalError(table, verdict) && !this.parentNeverComes(live, verdict)) {
      this.tryLater(live, verdict, after);
      return;
    }
    if (live.deleteAfterInsert) {
      this.undoInsert(live, attemptedBefore, after);
      return;
    }
    outbox.remove(live.id);
    if (verdict.code === LOST_CONFLICT) {
      this.parking.parkConflict(live, verdict, after);
    } else if (mustBeKept(live, verdict)) {
      this.parking.parkChange(live, verdict, after);
    } else {
      const isTwin = isAssignedTwice(verdict);
      const reason = isTwin ? { ...verdict, code: ASSIGNED_TWICE } : verdict;
      const insertAttempted = attemptedBefore || isTwin;
      this.reconciler.giveUp({ ...live, insertAttempted }, reason, after);
    }
  }

  /** The edit is merged with the version that it doesn't know yet, and then sent again. */
  private waitForVersion(live: PendingChange, verdict: Verdict, after: AfterCommit): void {
    const known = { ...live, sent: false };
    const stamp = verdict.server_updated_at;
    // It may have been refused before days without a connection, which are no days of failing.
    if (rebased(known) || isLater(stamp, this.core.pulledUpTo()))
      this.core.outbox.put(renewedKey(known));
    else this.tryLater(live, verdict, after);
    if (!rebased(known)) this.reconciler.fetchVersion(stamp, after);
  }

  /** The user has deleted the row, so there is nothing to decide: only what arrived must go. */
  private undoInsert(live: PendingChange, mayHaveArrived: boolean, after: AfterCommit): void {
    const { deps, outbox } = this.core;
    if (mayHaveArrived) {
      outbox.put(compensatingDeleteFor(live, deps.serverNow()));
      // Until the server has really deleted something.
      this.core.markNeverSent(live.id);
    } else {
      outbox.remove(live.id);
      this.core.deletePartsOf(live.id);
      this.reconciler.reconcileTerminalFailure({ ...live, insertAttempted: false }, after);
    }
  }

  private tryLater(live: PendingChange, verdict: Verdict, after: AfterCommit): void {
    const { deps, outbox } = this.core;
    const waiting = waitsForParent(verdict);
    const failed: PendingChange = {
      ...live,
      firstFailedAt: live.firstFailedAt ?? this.core.stampText(),
      retryCount: live.retryCount + (waiting ? 0 : 1),
      fkWaitCount: (live.fkWaitCount ?? 0) + (waiting ? 1 : 0),
    };
    const dropped = waiting ? deps.droppedRows.findParentOf(live.table, this.linkOf(live)) : null;
    const mayWait =
      !retryWindowElapsed(failed, deps.serverNow()) || (waiting && this.isParentWaiting(live));
    if (mayWait && !dropped) {
      outbox.put(isDefinite(verdict) ? renewedKey(failed) : failed);
    } else if (live.deleteAfterInsert) {
      this.undoInsert(live, true, after);
    } else {
      outbox.remove(live.id);
      if (dropped) {
        const reason = { code: PARENT_DROPPED, message: dropped.message };
        this.reconciler.giveUp(live, reason, after);
      } else this.parking.parkChange(failed, verdict, after);
    }
  }

  /** What is decided about a new row is decided about all that hangs on it. */
  private isParentWaiting(change: PendingChange): boolean {
    const { ledger, store } = this.core;
    const linkOf = this.linkOf(change);
    const outbox = new StoredOutbox(store);
    return parentLinksFor(change.table).some(({ column, table }) => {
      const id = textOrNull(linkOf(column));
      return (
        id !== null &&
        (ledger.get(table, id)?.operation === 'insert' || outbox.isPending(table, id))
      );
    });
  }

  private linkOf(change: PendingChange): (column: string) => unknown {
    const { store, table } = this.core;
    return (column) => change.data?.[column] ?? store.getRawRowById(table, change.id)?.[column];
  }

  /** A workout of a template that was written into the table of plans' workouts. */
  private parentNeverComes(change: PendingChange, verdict: Verdict): boolean {
    if (change.table !== 'workouts' || change.operation !== 'insert') return false;
    const { store } = this.core;
    const planId = this.linkOf(change)('workout_plan_id');
    return (
      waitsForParent(verdict) &&
      typeof planId === 'string' &&
      !store.getRawRowById('workout_plans', planId) &&
      store.getRawRowById('workout_templates', planId) !== null
    );
  }

  // --- a revision with newer edits on top ----------------------------------------

  private acceptEarlier(live: PendingChange, stamp: string | undefined, after: AfterCommit): void {
    const { outbox, store, table } = this.core;
    const newer = afterEarlier(live, stamp);
    outbox.put(newer);
    const row = store.getRawRowById(table, live.id);
    if (!row) return;
    // A pull may have shown the earlier revision meanwhile; the newer edits belong on top.
    const edited = isDeletedHere(newer) ? {} : newer.data;
    store.storeRows(table, [{ ...row, ...edited, updated_at: newer.timestamp }]);
    this.core.rowChanged(after, live.id);
  }

  private refuseEarlier(live: PendingChange, verdict: Verdict): void {
    const { earlier, firstFailedAt = this.core.stampText(), retryCount } = live;
    const isTried = !isDefinite(verdict) && retryCount < EARLIER_ATTEMPTS;
    // What is newer there may be this very change. Without `switchedOff` it is repeated as it was: the
    // server recognises it, and answers without storing it again.
    const isOwn = earlier?.switchedOff && verdict.code === LOST_CONFLICT;
    const again = { ...live, ...(isOwn && { earlier: { ...earlier, switchedOff: undefined } }) };
    const rest = isOwn || isTried ? { ...again, retryCount: retryCount + 1 } : withoutEarlier(live);
    if (rest) this.core.outbox.put({ ...rest, firstFailedAt });
    else this.core.outbox.remove(live.id);
  }
}

/** Some servers pass over an edit of an older version without a word. */
const isOutdated = ({ code }: Verdict): boolean => code === LOST_CONFLICT || code === UNCONFIRMED;

/** Refusals that the user can do something about. */
const mustBeKept = (change: PendingChange, verdict: Verdict): boolean =>
  (change.table === 'workout_templates' && verdict.code === ROW_MISSING) ||
  isConsentMissingError(verdict) ||
  change.keepOnTerminalReject === true;
