import { textOrNull } from '@shared/core/guards';
import { addDays } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { pastRowId } from '@shared/days/past-rows';
import { isGoalConsentLocked } from '@shared/goals/progress';
import { withJoinedColumns } from '@shared/sdk/generated/tables';
import { asksOtherwise, pastCopyOf } from '@shared/sdk/past-copies';
import { logger } from '../../../logger';
import type { MirrorRow } from '../../persistence/sdk-storage';
import type { ChangeQueue } from './change-queue';
import { assertReadable, basisOf, hasSharedColumns, versionOf } from './document-edits';
import {
  type EditRules,
  type Moment,
  momentOf,
  type RowEdit,
  type RowsOf,
} from './edits/edit-rules';
import { editRulesOf } from './edits/rules-by-table';
import type { PendingChange } from './pending-change';
import { programMutationTimestamp } from './program-guards';
import { isRestorable, RESTORABLE_TABLES } from './restorable';
import {
  coerceEmptyDatesToNull,
  parentOf,
  type RowAuthor,
  unknownColumns,
  withOwners,
} from './row-defaults';
import { hasMark, withoutMarks } from './row-marks';
import { stampAfter } from './stamps';
import type { AfterCommit, TableCore } from './table-core';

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
    private readonly push: () => void,
  ) {
    this.rules = editRulesOf(core.table);
  }

  async create(
    entity: MirrorRow,
    beforeCommit?: BeforeCommit,
    { keepDraft = false }: CreateOptions = {},
  ): Promise<MirrorRow> {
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
        ...this.change(id, 'insert', now),
        data: row,
        // A row that came from the server is there already, and a later delete must reach it.
        ...(stored && !outbox.get(id) && { insertAttempted: true, renewsRow: !stored.deleted_at }),
      },
      { before: null, change: row },
      beforeCommit,
    );
    this.push();
    return row;
  }

  async update(
    id: string,
    updates: MirrorRow,
    beforeCommit?: BeforeCommit,
    { lost }: UpdateOptions = {},
  ): Promise<MirrorRow | null> {
    const { store, table } = this.core;
    this.core.assertWritable();
    this.rules.check?.({ id });
    this.checkColumns(updates);
    const existing = store.getRowById(table, id) ?? this.restorable(id, updates);
    if (!existing) return null;

    // A row keeps its id: under another one it would take that row's place.
    const { id: _id, ...edited } = updates;
    // The zeros of a locked goal are a rule of the server, and would replace its figures there.
    const isLocked = isGoalConsentLocked({ consent_state: textOrNull(existing.consent_state) });
    const given = isLocked ? edited : withJoinedColumns(table, existing, edited);
    assertReadable(table, existing, given);
    coerceEmptyDatesToNull(table, given);
    const now = this.stamp(id, existing);
    const fields = this.completed({ before: existing, change: given }, now);
    const row = withoutMarks({ ...existing, ...fields, updated_at: now });
    traceWrite(table, 'update.local', id, fields);
    this.core.assertIntent(row);
    this.commitLocalChange(
      () => store.storeRows(table, [row]),
      hasMark(existing, 'neverSent')
        ? { ...this.change(id, 'insert', now), data: row }
        : {
            ...this.change(id, 'update', now),
            // With its marks, which no reader gets to see.
            ...basisOf(table, store.getRawRowById(table, id) ?? existing, fields),
            data: { ...fields, updated_at: now },
          },
      { before: existing, change: fields },
      beforeCommit,
      lost && { ...this.change(id, 'update', now), ...basisOf(table, row, lost), data: lost },
    );
    this.push();
    return row;
  }

  async delete(id: string, beforeCommit?: BeforeCommit): Promise<boolean> {
    const { store, table } = this.core;
    this.core.assertWritable();
    this.rules.check?.({ id });
    const existing = store.getRowById(table, id);
    if (!existing) return this.deleteForGood(id);
    await this.deletePartsOf(existing);
    // The session may have ended while the dependent rows were deleted.
    this.core.assertWritable();
    const deleted_at = this.stamp(id, existing);
    // With its marks, which no reader gets to see.
    const stored = store.getRawRowById(table, id) ?? existing;
    const isShown = hasSharedColumns(table) || !this.core.outbox.get(id);
    this.commitLocalChange(
      () => store.deleteRows(table, [id], true),
      {
        ...this.change(id, 'delete', deleted_at),
        // A restore that comes before the deletion has left is still based on this version.
        ...(isShown && { base: { updated_at: versionOf(stored) } }),
      },
      { before: existing, change: { deleted_at } },
      beforeCommit,
    );
    this.push();
    return true;
  }

  /** Takes a deleted row out of the recycle bin for ever. */
  private deleteForGood(id: string): boolean {
    const { store, table } = this.core;
    const row = RESTORABLE_TABLES.has(table) ? store.getRawRowById(table, id) : null;
    if (!isRestorable(table, row, this.author())) return false;
    this.commitLocalChange(
      () => store.deleteRows(table, [id], false),
      this.change(id, 'delete', this.stamp(id, row)),
    );
    this.push();
    return true;
  }

  deletePartsOf(row: MirrorRow): Promise<void> {
    return this.deleteOthers(this.rules.deleted?.(row, momentOf(this.core)));
  }

  /** Deletes what the server's consent to an edit has ended. */
  async endOthers(id: string): Promise<void> {
    const row = this.rules.ended && this.core.store.getRawRowById(this.core.table, id);
    if (row) await this.deleteOthers(this.rules.ended?.(row, momentOf(this.core)));
  }

  private async deleteOthers(others: RowsOf | undefined): Promise<void> {
    if (!others?.rows.length) return;
    const repo = this.core.account.getOfflineRepo(others.table);
    for (const { id } of others.rows) await repo.delete(id);
  }

  private completed(edit: RowEdit, now: string): MirrorRow {
    return this.rules.completed?.(edit, momentOf(this.core, now)) ?? edit.change;
  }

  /** The one transaction of a local write. */
  commitLocalChange(
    write: () => void,
    change: PendingChange,
    edit: RowEdit | null = null,
    beforeCommit?: BeforeCommit,
    lost?: PendingChange,
  ): void {
    this.core.commit((after) => {
      beforeCommit?.();
      if (edit) this.storeOthers(edit, change, after);
      write();
      this.queue.queueChange(change, after);
      if (lost) this.queue.parkClash(lost, after);
      this.core.rowChanged(after, change.id);
    });
  }

  /** What a refused new row has changed in others is undone, as if its author had deleted it. */
  takeBack(insert: PendingChange, after: AfterCommit): void {
    const { id, data, timestamp: deleted_at } = insert;
    if (!data || !this.rules.others) return;
    this.storeOthers({ before: { ...data, id }, change: { deleted_at } }, insert, after);
    after.once('push', this.push);
  }

  /** The rows of the table that are stored with an edited one. */
  private storeOthers(edit: RowEdit, { id, timestamp }: PendingChange, after: AfterCommit): void {
    const moment = momentOf(this.core, timestamp);
    const others = this.rules.others?.(id, edit, moment) ?? [];
    const pasts = [{ ...edit.change, id }, ...others].flatMap((each) =>
      this.pastOf(this.core.store.getRawRowById(this.core.table, each.id), each, moment),
    );
    this.storeBeside([...pasts, ...others], timestamp, after);
  }

  /** For a row that somebody has changed elsewhere. */
  keepPast(before: MirrorRow, row: MirrorRow, after: AfterCommit): void {
    const timestamp = String(row.updated_at);
    const past = this.pastOf(before, row, momentOf(this.core, timestamp));
    this.storeBeside(past, timestamp, after);
    if (past.length > 0) after.once('push', this.push);
  }

  private storeBeside(
    rows: readonly { readonly id: string }[],
    timestamp: string,
    after: AfterCommit,
  ): void {
    const { store, table } = this.core;
    for (const given of rows) {
      const { id, ...fields } = given;
      // As stored: what consent withholds from the rules must not be lost with it.
      const stored = store.getRawRowById(table, id);
      const updated_at = stampAfter(timestamp, stored?.updated_at);
      const row = { ...stored, ...given, updated_at };
      store.storeRows(table, [row]);
      this.queue.queueChange(
        stored
          ? {
              ...this.change(id, 'update', updated_at),
              ...basisOf(table, stored, fields),
              data: { ...fields, updated_at },
            }
          : {
              ...this.change(id, 'insert', updated_at),
              data: row,
              ...('deleted_at' in given && { deleteAfterInsert: true }),
            },
        after,
      );
      this.core.rowChanged(after, id);
    }
  }

  /** What the row has asked its client for until now, where the edit changes that. */
  private pastOf(
    stored: MirrorRow | null,
    change: object,
    moment: Moment,
  ): readonly { readonly id: string }[] {
    const { store, table } = this.core;
    if (!stored || !asksOtherwise(table, stored, { ...stored, ...change })) return [];
    const id = String(stored.id);
    const row = withoutMarks(stored);
    if (parentOf(table, row, (parent, key) => store.getRowById(parent, key))?.is_template)
      return [];
    const { today, zone } = moment.calendarOf(row);
    const edited = { ...row, ...change };
    const isDone = this.rules.isDoneToday?.(row, moment, edited);
    const lastDay = isDone ? today : addDays(today, -1);
    // What was made today has no past, unless others are to find out whether it was on.
    const begun = dayKeyInZone(textOrNull(row.created_at), zone);
    if (!this.rules.others && begun && begun > lastDay) return [];
    const [kept, next] = [row, edited].map((each) => this.rules.kept?.(each) ?? each);
    const past = pastCopyOf(table, { ...kept, id }, { ...next }, { lastDay, now: moment.now });
    // What was in force today is kept already if it has changed today, after the client had done it.
    const isKept = [lastDay, today].some((day) => store.getRawRowById(table, pastRowId(id, day)));
    return past && !isKept ? [past] : [];
  }

  private restorable(id: string, updates: MirrorRow): MirrorRow | null {
    const restores = Object.hasOwn(updates, 'deleted_at') && updates.deleted_at === null;
    const row = restores ? this.core.store.getRawRowById(this.core.table, id) : null;
    return isRestorable(this.core.table, row, this.author()) ? row : null;
  }

  private stamp(id: string, row: MirrorRow, now = this.core.deps.serverNow()): string {
    const { store, table } = this.core;
    return stampAfter(programMutationTimestamp(store, table, id, row, now), row.updated_at);
  }

  private change(
    id: string,
    operation: PendingChange['operation'],
    timestamp: string,
  ): PendingChange {
    return { id, table: this.core.table, operation, timestamp, retryCount: 0 };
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
