import { basisOf } from './change/document-edits';
import type { PendingChange } from './change/pending-change';
import { stampAfter } from './change/stamps';
import type { ChangeQueue } from './change-queue';
import { type EditRules, type Identified, momentOf, type RowEdit } from './edits/edit-rules';
import { editRulesOf } from './edits/rules-by-table';
import type { PastKeeper } from './past-keeper';
import type { AfterCommit, TableCore } from './table-core';

/** The rows that are stored with an edited one. */
export class SideWrites {
  private readonly rules: EditRules;

  constructor(
    private readonly core: TableCore,
    private readonly queue: ChangeQueue,
    private readonly past: PastKeeper,
  ) {
    this.rules = editRulesOf(core.table);
  }

  /**
   * The rows of the table that are stored with an edited one, and the past of them all. Call it before
   * that one is stored, and the result once it is queued: it has to be sent first.
   */
  othersOf(edit: RowEdit, change: PendingChange, after: AfterCommit): () => void {
    const { id, timestamp } = change;
    const { outbox, store, table } = this.core;
    const others = this.rules.others?.(id, edit, momentOf(this.core, timestamp)) ?? [];
    const edited = store.getRawRowById(table, id);
    if (edited) this.past.keepPast(edited, { ...edited, ...edit.change, updated_at: timestamp });
    return () => {
      for (const other of others) this.storeOther(other, timestamp, after);
      const live = outbox.get(id);
      if (!live || !this.rules.others || !edit.change.is_active) return;
      const ids = [...others, { id }].flatMap(({ id: old }) => [
        old,
        ...(outbox.get(old)?.switchedOff ?? []),
      ]);
      const switchedOff = [...new Set(ids)].filter((old) => old !== id);
      outbox.put({ ...live, switchedOff });
    };
  }

  /** Stores fields of a row that its user didn't edit, and queues them like an edit. */
  storeOther({ id, ...fields }: Identified, timestamp: string, after: AfterCommit): void {
    const { store, table } = this.core;
    // As stored: what consent withholds from the rules must not be lost with it.
    const stored = store.getRawRowById(table, id);
    const updated_at = stampAfter(timestamp, stored?.updated_at);
    const data = { ...fields, updated_at };
    if (stored) {
      this.past.keepPast(stored, { ...stored, ...data });
      store.storeRows(table, [{ ...stored, ...data }]);
    }
    const change = this.core.change(id, 'update', updated_at);
    this.queue.queueChange({ ...change, ...basisOf(stored ?? {}, fields), data }, after);
    this.core.rowChanged(after, id);
  }
}
