import { textOrNull } from '@shared/core/guards';
import { isCurrentFormOf } from '@shared/days/past-rows';
import { isGoalConsentLocked } from '@shared/goals/progress';
import { DAILY_MIRROR_ROW_PREFIX } from '@shared/metrics/daily-mirror';
import { type TableName, withJoinedColumns } from '@shared/sdk/generated/tables';
import { logger } from '../../../logger';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import type { MirrorRow } from '../../persistence/sdk-storage';
import type { ChangeQueue } from './change-queue';
import { assertReadable, basisOf } from './document-edits';
import { NutritionPlanEdits, type RowEdit } from './nutrition-plans';
import { keepingPast } from './past-keeping';
import { keepPast, pastOfPlan } from './past-rows';
import type { PendingChange } from './pending-change';
import { programMutationTimestamp } from './program-guards';
import { isRestorable, RESTORABLE_TABLES } from './restorable';
import { coerceEmptyDatesToNull, type RowAuthor, unknownColumns, withOwners } from './row-defaults';
import { hasMark, withoutMarks } from './row-marks';
import { stampAfter } from './stamps';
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

interface Dependents {
  readonly table: TableName;
  readonly rows: readonly { readonly id: unknown }[];
}

/** The rows that are deleted with a row: the content of a course, and the past that a habit keeps. */
const DELETED_ALONG: Readonly<
  Record<string, (id: string, row: MirrorRow, reader: MirrorReader) => Dependents>
> = {
  habits: (id, row, reader) => ({
    table: 'habits',
    rows: reader
      .columns('habits', ['id'], { where: { user_id: textOrNull(row.user_id) } })
      .filter((other) => isCurrentFormOf(id, String(other.id))),
  }),
  kb_courses: (course_id, _row, reader) => ({
    table: 'kb_modules',
    rows: reader.columns('kb_modules', ['id'], { where: { course_id } }),
  }),
  kb_modules: (module_id, _row, reader) => ({
    table: 'kb_lessons',
    rows: reader.columns('kb_lessons', ['id'], { where: { module_id } }),
  }),
};

/**
 * The user's own edits: each is in the mirror and in the outbox, or in neither, before any listener
 * is notified, and never waits for the server.
 */
export class LocalWrites {
  private readonly nutritionPlans: NutritionPlanEdits;

  constructor(
    private readonly core: TableCore,
    private readonly queue: ChangeQueue,
    private readonly push: () => void,
  ) {
    this.nutritionPlans = new NutritionPlanEdits(core, queue);
  }

  async create(
    entity: MirrorRow,
    beforeCommit?: BeforeCommit,
    { keepDraft = false }: CreateOptions = {},
  ): Promise<MirrorRow> {
    const { deps, outbox, store, table } = this.core;
    this.refuseDailyValue(entity.id, entity.__dailyMirror);
    this.core.assertWritable();
    this.checkColumns(entity);
    const previous = this.existingKBAssignment(entity);
    const id = String(previous?.id ?? textOrNull(entity.id) ?? deps.newId());
    const stored = previous ?? store.getRawRowById(table, id);
    const now = this.stamp(id, { ...entity, updated_at: stored?.updated_at });

    const fields = { ...entity };
    coerceEmptyDatesToNull(table, fields);
    if (table === 'workout_plans' && !keepDraft) fields.published_at ??= now;
    const owned = withOwners(table, fields, this.author(), (parent, key) =>
      store.getRowById(parent, key),
    );
    const row: MirrorRow = {
      ...this.nutritionPlans.complete({ before: null, change: owned }),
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
    const { deps, store, table } = this.core;
    this.core.assertWritable();
    this.refuseDailyValue(id);
    this.checkColumns(updates);
    const past = pastOfPlan(this.core, id, updates);
    for (const row of past) await this.core.account.getOfflineRepo('workouts').create({ ...row });
    if (past.length > 0) this.core.assertWritable();
    const existing = store.getRowById(table, id) ?? this.restorable(id, updates);
    if (!existing) return null;

    // A row keeps its id: under another one it would take that row's place.
    const { id: _id, ...edited } = updates;
    // The zeros of a locked goal are a rule of the server, and would replace its figures there.
    const isLocked = isGoalConsentLocked({ consent_state: textOrNull(existing.consent_state) });
    const given = isLocked ? edited : withJoinedColumns(table, existing, edited);
    assertReadable(table, existing, given);
    coerceEmptyDatesToNull(table, given);
    const edit = { before: existing, change: given };
    const fields = keepingPast(
      table,
      existing,
      this.nutritionPlans.complete(edit),
      deps.serverNow(),
      new MirrorReader(store),
      (parent, key) => store.getRowById(parent, key),
    );
    const now = this.stamp(id, existing);
    const row = withoutMarks({ ...existing, ...fields, updated_at: now });
    traceWrite(table, 'update.local', id, fields);
    this.core.assertIntent(row);
    this.commitLocalChange(
      () => store.storeRows(table, [row]),
      hasMark(existing, 'neverSent')
        ? { ...this.change(id, 'insert', now), data: row }
        : {
            ...this.change(id, 'update', now),
            ...basisOf(table, existing, fields),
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
    this.refuseDailyValue(id);
    const existing = store.getRowById(table, id);
    if (!existing) return this.deleteForGood(id);
    await this.deleteDependents(id, existing);
    // The session may have ended while the dependent rows were deleted.
    this.core.assertWritable();
    const deleted_at = this.stamp(id, existing);
    this.commitLocalChange(
      () => store.deleteRows(table, [id], true),
      // A restore that comes before the deletion has left is still based on this version.
      { ...this.change(id, 'delete', deleted_at), ...basisOf(table, existing, {}) },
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

  private async deleteDependents(id: string, row: MirrorRow): Promise<void> {
    const { account, store, table } = this.core;
    const dependents = DELETED_ALONG[table]?.(id, row, new MirrorReader(store));
    if (!dependents?.rows.length) return;
    const repo = account.getOfflineRepo(dependents.table);
    for (const dependent of dependents.rows) await repo.delete(String(dependent.id));
  }

  /** A course that is assigned again to the same person keeps its assignment's identity. */
  existingKBAssignment(entity: MirrorRow): MirrorRow | null {
    const { account, store, table } = this.core;
    const course = textOrNull(entity.course_id);
    const person = textOrNull(entity.assigned_to);
    const companyId = account.getEffectiveTenantId();
    if (table !== 'kb_assignments' || !store.hasTable(table) || !companyId) return null;
    if (!course || !person) return null;
    const [first, second] = store.rawSelect(
      `SELECT id FROM kb_assignments
        WHERE json_extract(data, '$.course_id') = ? AND json_extract(data, '$.assigned_to') = ?
          AND json_extract(data, '$.company_id') = ? LIMIT 2`,
      [course, person, companyId],
    );
    if (second) {
      throw new Error(
        'Conflicting course assignments. Synchronize before assigning this course again.',
      );
    }
    return first ? store.getRawRowById(table, String(first[0])) : null;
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
      if (edit) this.nutritionPlans.replaceOthers(edit, change, after);
      keepPast(this.core, this.queue, change, after);
      write();
      this.queue.queueChange(change, after);
      if (lost) this.queue.parkClash(lost, after);
      this.core.rowChanged(after, change.id);
    });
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

  private refuseDailyValue(id: unknown, marker: unknown = false): void {
    if (this.core.table !== 'metric_entries') return;
    const projected = typeof id === 'string' && id.startsWith(DAILY_MIRROR_ROW_PREFIX);
    if (projected || marker === true) throw new Error('Server daily values are read-only');
  }
}

/** Which fields an edit touched, for the log; never their values. */
function traceWrite(table: string, label: string, id: string, fields: MirrorRow): void {
  logger.debug(`[SdkOfflineRepo] ${label} ${table}/${id}: ${Object.keys(fields).join(', ')}`);
}
