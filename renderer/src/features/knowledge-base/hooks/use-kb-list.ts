/*
 * Holds the state of one sibling list: the open form, the row waiting for its deletion to be
 * confirmed, and the running moves and deletions. Opening a form or asking for a deletion first
 * goes through the draft navigation, so unsaved input can stop it. Saving checks the parent, then
 * creates a row or merges an edit with the latest stored one. The writes themselves come from the
 * caller, so the hook serves all levels alike.
 */
import { asRecord } from '@shared/core/guards';
import { useContext, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAction } from '@/hooks/use-action';
import { showSuccessToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { writeEdit } from '@/lib/query/latest-row';
import { draftScope, KBDraftNavigationContext, requestKBContext } from '../lib/kb-draft-navigation';
import { showKBFailure } from '../lib/kb-failure-toast';
import { nextSortOrder, persistKBReorder } from '../lib/kb-order';
import type { KBLevel, KBRow } from '../lib/kb-rows';
import { kbActorKey, useKBCompletionFence } from './use-kb-completion-fence';

/**
 * `NoInfer` leaves `create` as the place from which `Fields` is inferred, so a partial update
 * can't narrow the type.
 */
export interface KBListWrites<Fields> {
  create(row: Fields & { sort_order: number }): Promise<unknown>;
  /**
   * Serves edits and moves alike; a move sends only `sort_order`. `lost` carries the typed fields
   * that gave way to a colleague's change.
   */
  update(
    id: string,
    updates: Partial<NoInfer<Fields>> | { sort_order: number },
    lost?: Partial<NoInfer<Fields>>,
  ): Promise<unknown>;
  remove(id: string): Promise<unknown>;
}

/**
 * Stems of the toast keys: `categories` and a new row give `kb.toast.categoryCreated`, an edited
 * one `kb.toast.categoryUpdated`.
 */
const TOASTS = {
  categories: 'category',
  courses: 'course',
  modules: 'module',
  lessons: 'lesson',
} as const;

const ENTITIES = {
  categories: 'kbCategories',
  courses: 'kbCourses',
  modules: 'kbModules',
  lessons: 'kbLessons',
} as const;

/**
 * The entity one level up. Categories have no entry, so `assertParent` has to turn them away
 * before it looks here.
 */
const PARENTS = { courses: 'kbCategories', modules: 'kbCourses', lessons: 'kbModules' } as const;

/** A colleague may have deleted it while the form was open; what is saved would then never show. */
async function assertParent(level: KBLevel, parentId: string | undefined): Promise<void> {
  if (level === 'categories' || !parentId) return;
  if (!unwrap(await ipc.entity(PARENTS[level]).get(parentId))) throw new Error('Parent not found');
}

/** What the user does to the siblings of one level. One form is open at a time. */
export function useKBList<Row extends KBRow, Fields extends object>(
  level: KBLevel,
  parentId: string | undefined,
  rows: readonly Row[],
  writes: KBListWrites<Fields>,
  scopesIn: (row: Row) => readonly string[],
) {
  const { t } = useTranslation();
  const navigation = useContext(KBDraftNavigationContext);
  const scope = draftScope(level, parentId);
  // Tells after a wait whether this list is still the one to report to.
  const isCurrent = useKBCompletionFence(scope);
  /** The open form; without a row it makes a new one. */
  const [form, setForm] = useState<{ readonly row: Row | undefined }>();
  // The row whose deletion awaits an answer; nothing is deleted while it is merely set.
  const [doomed, setDoomed] = useState<Row>();
  // Moves and deletions are tracked apart, so `isDeleting` doesn't turn true because of a move.
  const moving = useAction(showKBFailure);
  const deleting = useAction(showKBFailure);

  async function save(fields: Fields): Promise<void> {
    const row = form?.row;
    // Taken before the parent is read, because the account can change during that wait. If it did,
    // the save ends quietly before anything is written.
    const actor = kbActorKey();
    await assertParent(level, parentId);
    if (kbActorKey() !== actor) return;
    // What was typed, then the row as it was when the form opened. The edit needs both to tell the
    // user's changes from fields merely carried along.
    const versions = [fields, asRecord(row)] as const;
    let isWhole = true;
    if (row) isWhole = await writeEdit(ENTITIES[level], row.id, versions, asRecord, writes.update);
    else await writes.create({ ...fields, sort_order: nextSortOrder(rows) });
    // The write has been made by now; only the toast and the closing of the form are skipped.
    if (!isCurrent()) return;
    // An edit that lost a field to a colleague is not announced as a success, but the form closes
    // all the same.
    if (isWhole) showSuccessToast(t(`kb.toast.${TOASTS[level]}${row ? 'Updated' : 'Created'}`));
    setForm(undefined);
  }

  // The confirmation goes away whether the deletion works or fails. A failure passes through
  // `finally` and skips the toast.
  async function remove({ id }: Row): Promise<void> {
    await writes.remove(id).finally(() => setDoomed(undefined));
    showSuccessToast(t('kb.toast.deleted'));
  }

  return {
    form,
    // Only drafts of this list are in the way here; forms on other levels stay open.
    openForm: (row?: Row) => requestKBContext(navigation, [scope], () => setForm({ row })),
    closeForm: () => setForm(undefined),
    save,
    // Sends the new numbers through the same `update` as an edit, without a `lost` argument.
    move: (from: number, to: number) =>
      moving.run(() => persistKBReorder(rows, from, to, writes.update)),
    doomed,
    // The caller names the scopes beneath the row, since their forms would disappear along with
    // it.
    askDelete: (row: Row) => requestKBContext(navigation, scopesIn(row), () => setDoomed(row)),
    keep: () => setDoomed(undefined),
    isDeleting: deleting.isBusy,
    confirmDelete: () => doomed && deleting.run(() => remove(doomed)),
  };
}
