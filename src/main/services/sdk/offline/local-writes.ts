import { textOrNull } from '@shared/core/guards';
import { isGoalConsentLocked } from '@shared/goals/progress';
import { mayRestore, RESTORABLE_TABLES } from '@shared/sdk/recyclable';
import { withJoinedColumns } from '@shared/sdk/schema/tables';
import { logger } from '../../../logger';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { assertReadable, basisOf } from './change/document-edits';
import type { PendingChange } from './change/pending-change';
import {
  coerceEmptyDatesToNull,
  type RowAuthor,
  unknownColumns,
  withOwners,
} from './change/row-defaults';
import { hasMark, withoutMarks } from './change/row-marks';
import { stampAfter } from './change/stamps';
import type { ChangeQueue } from './change-queue';
import { type EditRules, momentOf, type RowEdit } from './edits/edit-rules';
import { editRulesOf } from './edits/rules-by-table';
import { programMutationTimestamp } from './program-guards';
import type { SideWrites } from './side-writes';
import type { TableCore } from './table-core';

/** A caller's last check, inside the transaction; if it throws, nothing is stored. */
export type BeforeCommit = () => void;

export interface CreateOptions {
  /** Leaves a workout plan without `published_at` unpublished, so the client never sees it. */
  readonly keepDraft?: boolean;
}

export interface UpdateOptions {
  /** The documents as the user wanted them, where an edit of somebody else stands instead. */
  readonly lost?: MirrorRow | undefined;
}

/**
 * The user's own edits: each is in the mirror and in the outbox, or in neither, before any listener
 * is notified, and never waits for the server.
 */
export class LocalWrites {
  private readonly rules: EditRules;

  constructor(
    private readonly core: TableCore,
    private readonly queue: ChangeQueue,
    private readonly side: SideWrites,
    private readonly push: () => void,
  ) {
    this.rules = editRulesOf(core.table);
  }

  create(
    entity: MirrorRow,
    beforeCommit?: BeforeCommit,
    { keepDraft = false }: CreateOptions = {},
  ): MirrorRow {
    const { deps, outbox, store, table } = this.core;
    this.rules.check?.(entity);
    this.core.assertWritable();
    this.checkColumns(entity);
    const fields = { ...entity };
    coerceEmptyDatesToNull(table, fields);
    const change = withOwners(table, fields, this.author(), (parent, key) =>
      store.getRowById(parent, key),
    );
    const previous = this.rules.renewed?.(change, momentOf(this.core)) ?? null;
    const id = String(previous?.id ?? textOrNull(entity.id) ?? deps.newId());
    const stored = previous ?? store.getRawRowById(table, id);
    const now = this.stamp(id, { ...entity, updated_at: stored?.updated_at });
    const row: MirrorRow = {
      ...this.completed({ before: null, change, isDraft: keepDraft }, now),
      id,
      created_at: previous?.created_at ?? now,
      updated_at: now,
      deleted_at: null,
    };
    this.core.assertIntent(row);
    this.commitLocalChange(
      () => store.storeRows(table, [row]),
      {
        ...this.core.change(id, 'insert', now),
        data: row,
        // A row that came from the server is there already, and a later delete must reach it.
        ...(stored && !outbox.get(id) && { insertAttempted: true, renewsRow: !stored.deleted_at }),
      },
      { before: null, change: row },
      beforeCommit,
    );
    return row;
  }

  update(
    id: string,
    updates: MirrorRow,
    beforeCommit?: BeforeCommit,
    { lost }: UpdateOptions = {},
  ): MirrorRow | null {
    const { store, table } = this.core;
    this.core.assertWritable();
    this.rules.check?.({ id });
    this.checkColumns(updates);
    const isRestored = updates.deleted_at === null;
    const existing = store.getRowById(table, id) ?? (isRestored ? this.recyclable(id) : null);
    if (!existing) return null;

    // A row keeps its id: under another one it would take that row's place.
    const { id: _id, ...edited } = updates;
    // The zeros of a locked goal are a rule of the server, and would replace its figures there.
    const isLocked = isGoalConsentLocked({ consent_state: textOrNull(existing.consent_state) });
    const given = isLocked ? edited : withJoinedColumns(table, existing, edited);
    coerceEmptyDatesToNull(table, given);
    const now = this.stamp(id, existing);
    const fields = this.completed({ before: existing, change: given }, now);
    assertReadable(table, existing, fields);
    const row = withoutMarks({ ...existing, ...fields, updated_at: now });
    traceWrite(table, 'update.local', id, fields);
    this.core.assertIntent(row);
    this.commitLocalChange(
      () => store.storeRows(table, [row]),
      hasMark(existing, 'neverSent')
        ? { ...this.core.change(id, 'insert', now), data: row }
        : {
            ...this.core.change(id, 'update', now),
            // With its marks, which no reader gets to see.
            ...basisOf(store.getRawRowById(table, id) ?? existing, fields),
            data: { ...fields, updated_at: now },
          },
      { before: existing, change: fields },
      beforeCommit,
      lost && { ...this.core.change(id, 'update', now), ...basisOf(row, lost), data: lost },
    );
    return row;
  }

  delete(id: string, beforeCommit?: BeforeCommit): boolean {
    const { store, table } = this.core;
    this.core.assertWritable();
    this.rules.check?.({ id });
    const existing = store.getRowById(table, id);
    // A caller that checks something before the commit means a row that is still there.
    if (!existing) return !beforeCommit && this.deleteForGood(id);
    const deleted_at = this.stamp(id, existing);
    this.commitLocalChange(
      () => store.deleteRows(table, [id], true),
      {
        ...this.core.change(id, 'delete', deleted_at),
        ...basisOf(store.getRawRowById(table, id) ?? existing),
      },
      { before: existing, change: { deleted_at } },
      beforeCommit,
    );
    return true;
  }

  /** Takes a deleted row out of the recycle bin for ever. */
  private deleteForGood(id: string): boolean {
    const { store, table } = this.core;
    const row = this.recyclable(id);
    if (!row) return false;
    this.commitLocalChange(
      () => store.deleteRows(table, [id], false),
      this.core.change(id, 'delete', this.stamp(id, row)),
    );
    return true;
  }

  private completed(edit: RowEdit, now: string): MirrorRow {
    return this.rules.completed?.(edit, momentOf(this.core, now)) ?? edit.change;
  }

  /** The one transaction of a local write. */
  private commitLocalChange(
    write: () => void,
    change: PendingChange,
    edit: RowEdit | null = null,
    beforeCommit?: BeforeCommit,
    lost?: PendingChange,
  ): void {
    this.core.commit((after) => {
      beforeCommit?.();
      const storeOthers = edit && this.side.othersOf(edit, change, after);
      write();
      this.queue.queueChange(change, after);
      storeOthers?.();
      if (lost) this.queue.parkClash(lost, after);
      this.core.rowChanged(after, change.id);
      after.once('push', this.push);
    });
  }

  /** A deleted row that this person may bring back, or remove for good. */
  private recyclable(id: string): MirrorRow | null {
    const { store, table } = this.core;
    const row = RESTORABLE_TABLES.has(table) ? store.getRawRowById(table, id) : null;
    return row?.deleted_at && mayRestore(row, this.author()) ? row : null;
  }

  private stamp(id: string, row: MirrorRow): string {
    const { deps, store, table } = this.core;
    const made = programMutationTimestamp(store, table, id, row, deps.serverNow());
    return stampAfter(made, row.updated_at);
  }

  private author(): RowAuthor {
    const { account } = this.core;
    return { userId: account.getUserId(), companyId: account.getEffectiveTenantId() };
  }

  /** A developer must notice at once; a user must not lose the rest of the edit over it. */
  private checkColumns(fields: MirrorRow): void {
    const { deps, table } = this.core;
    const unknown = unknownColumns(table, fields);
    if (unknown.length === 0) return;
    const message = `The catalogue has no column ${unknown.join(', ')} in ${table}`;
    if (!deps.isPackaged()) throw new Error(message);
    logger.error(`[SdkOfflineRepo] ${message}`);
  }
}

/** Which fields an edit touched, for the log; never their values. */
function traceWrite(table: string, label: string, id: string, fields: MirrorRow): void {
  logger.debug(`[SdkOfflineRepo] ${label} ${table}/${id}: ${Object.keys(fields).join(', ')}`);
}
