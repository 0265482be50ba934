import { textOrNull } from '@shared/core/guards';
import { isSameDocument } from '@shared/sdk/merge-documents';
import { computedColumnsOf } from '@shared/sdk/schema/tables';
import { logger } from '../../../logger';
import { noteParked } from '../failure-reports';
import { joinedClashes, withoutRetyped } from './change/document-edits';
import { foldUnder } from './change/fold-change';
import type { PendingChange, Verdict } from './change/pending-change';
import {
  conflictEntry,
  conflictFieldsOf,
  isConflictEntry,
  isMissingTemplateEntry,
  parkedEntry,
  type UnsentEntry,
} from './queues/unsent-ledger';
import type { Reconciler } from './reconcile';
import { LOST_CONFLICT } from './server/failures';
import type { AfterCommit, TableCore } from './table-core';

/**
 * Moves changes out of the outbox into the ledger, where the user decides about them. It belongs
 * into the transaction that removes them from the outbox: a change is in one place or the other.
 */
export class Parking {
  constructor(
    private readonly core: TableCore,
    private readonly reconciler: Reconciler,
  ) {}

  /** The local row stays on screen as the user left it. */
  parkChange(change: PendingChange, verdict: Verdict | undefined, after: AfterCommit): void {
    this.core.assertWritable();
    const parked = parkedEntry(change, verdict, this.core.nowText());
    const row =
      isMissingTemplateEntry(parked) && this.core.store.getRawRowById(parked.table, change.id);
    const entry = row ? { ...parked, row } : parked;
    this.put(entry, after);
    after.once(`parked ${change.id}`, () => {
      logger.warn(
        `[SdkOfflineRepo] Parked ${entry.table}/${entry.row_id} (${entry.operation}) as unsent after ${entry.attempts} attempts; last verdict: ${entry.reason_code}`,
      );
      noteParked({
        table: entry.table,
        operation: entry.operation,
        code: entry.reason_code,
        attempts: entry.attempts,
      });
    });
  }

  /** The server holds a newer version from another device; the mirror goes back to that one. */
  parkConflict(change: PendingChange, verdict: Verdict, after: AfterCommit): void {
    this.core.assertWritable();
    this.put(conflictEntry(change, verdict, this.core.nowText()), after);
    if (change.operation === 'delete') this.reconciler.undelete(change.id);
    this.reconciler.requestCanonicalReconcile(after);
    this.core.rowChanged(after, change.id);
    after.once(`parked ${change.id}`, () =>
      logger.warn(
        `[SdkOfflineRepo] ${change.table}/${change.id} (${change.operation}) lost last-writer-wins to a newer server version (server ${verdict.server_updated_at ?? '?'}); kept as conflict for "erneut anwenden"`,
      ),
    );
  }

  /** The part of an edit that gave way, since somebody else had changed the same item. */
  parkClash(lost: PendingChange, after: AfterCommit): void {
    const stamp = textOrNull(lost.base?.updated_at);
    const verdict = {
      code: LOST_CONFLICT,
      message: '',
      ...(stamp && { server_updated_at: stamp }),
    };
    this.put(conflictEntry(lost, verdict, this.core.nowText()), after);
  }

  /** What the user types anew is no longer offered as it was before. */
  forgetRetyped(entry: UnsentEntry, edit: PendingChange, after: AfterCommit): void {
    const change = withoutRetyped(entry.change, edit);
    if (change === entry.change) return;
    const computed = computedColumnsOf(edit.table);
    const isLeft = (name: string) =>
      !computed.includes(name) && !isSameDocument(change.data?.[name], change.base?.[name]);
    const conflict_fields = (entry.conflict_fields ?? conflictFieldsOf(change)).filter(isLeft);
    if (conflict_fields.length > 0) this.core.ledger.put({ ...entry, change, conflict_fields });
    else this.core.ledger.take(entry.table, entry.row_id);
    this.core.ledgerChanged(after);
  }

  /** Puts an entry back that was kept over a forced sign-out, beneath one that is newer. */
  putBack(entry: UnsentEntry, after: AfterCommit): void {
    const newer = this.core.ledger.get(entry.table, entry.row_id);
    this.store(newer ?? entry, newer && entry, after);
  }

  private put(entry: UnsentEntry, after: AfterCommit): void {
    this.store(entry, this.core.ledger.get(entry.table, entry.row_id), after);
  }

  private store(entry: UnsentEntry, held: UnsentEntry | null, after: AfterCommit): void {
    this.core.ledger.put(held ? joined(held, entry) : entry);
    this.core.ledgerChanged(after);
    // A conflict doesn't block pulls of its row, so the row has to follow the server now.
    if (held && isConflictEntry(held) !== isConflictEntry(entry)) {
      this.reconciler.requestCanonicalReconcile(after);
    }
  }
}

/** What an earlier entry keeps for the user must survive the next one. */
function joined(held: UnsentEntry, entry: UnsentEntry): UnsentEntry {
  const folded = foldUnder(held.change, entry.change) ?? entry.change;
  if (!isConflictEntry(held) && !isConflictEntry(entry)) {
    return { ...entry, change: folded, operation: folded.operation };
  }
  const change = { ...folded, ...joinedClashes(held.change, entry.change) };
  return {
    ...entry,
    change,
    operation: change.operation,
    kind: 'conflict',
    conflict_fields: [
      ...new Set([
        ...(held.conflict_fields ?? conflictFieldsOf(held.change)),
        ...conflictFieldsOf(entry.change),
      ]),
    ],
    server_updated_at: entry.server_updated_at ?? held.server_updated_at ?? null,
  };
}
