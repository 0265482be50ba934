/*
 * Holds one editor for two kinds of document, a client's plan or a template. The stored row is
 * parsed into a draft, edits change that draft in memory, and the autosave calls the write, which
 * merges them into the latest row. Reading, merging and saving all switch on the same mode, so the
 * id must belong to that mode's entity.
 */
import { tableOfEntity } from '@shared/sdk/entity-channels';
import { useCallback, useMemo } from 'react';
import { useAutosavedDraft } from '@/hooks/use-autosaved-draft';
import type { PlanEditorMode } from '@/hooks/use-editor-tab-title';
import { usePlanEditorUsage } from '@/hooks/use-plan-editor-usage';
import { i18n } from '@/i18n';
import { unreadableDocument } from '@/lib/editors/unreadable-document';
import { WordedError } from '@/lib/friendly-error';
import { IpcError } from '@/lib/ipc/ipc-error';
import { mergeEdit } from '@/lib/merge-edit';
import { readLatestRow } from '@/lib/query/latest-row';
import { measureSave } from '@/lib/usage/plan-editor-usage';
import {
  draftColumns,
  draftFingerprint,
  type NutritionDraft,
  readDraft,
} from '../lib/editor-draft';
import { useNutritionPlanDetail, useUpdateNutritionPlan } from './use-nutrition-plans';
import { useNutritionTemplateDetail, useUpdateNutritionTemplate } from './use-nutrition-templates';

const AUTOSAVE_MS = 1500;

/**
 * A class of its own, so that the returned error can be told apart from a failed save.
 */
class NameMissing extends WordedError {}

/** Edits a template or a plan in memory and saves it after a pause. Key the caller by both arguments. */
export function useNutritionDraft(mode: PlanEditorMode, id: string) {
  const isPlan = mode === 'plan';
  const usage = usePlanEditorUsage('nutrition', isPlan ? 'client_plan' : 'template', id);
  // Both hooks run on each render, as hooks must, but only the one for the mode gets an id.
  const { plan, ...planRead } = useNutritionPlanDetail(isPlan ? id : null);
  const { template, ...templateRead } = useNutritionTemplateDetail(isPlan ? null : id);
  const { updatePlan } = useUpdateNutritionPlan();
  const { updateTemplate } = useUpdateNutritionTemplate();
  const source = plan ?? template;
  const unreadable = unreadableDocument(source?.data);
  const row = isPlan ? planRead : templateRead;
  // A row that loads but can't be parsed surfaces as an error like a failed read, and gives the
  // draft no value.
  const read = { ...row, error: row.error ?? unreadable };
  // Parsed out here: the query cache's structural sharing would drop the remembered stored objects.
  const stored = useMemo(
    () => (source && !unreadable ? readDraft(mode, source) : undefined),
    [mode, source, unreadable],
  );

  async function write(value: NutritionDraft, saved: NutritionDraft): Promise<void> {
    // Thrown before anything is read or written, so a nameless draft is kept in memory and not
    // saved.
    if (!value.name.trim()) throw new NameMissing(i18n.t('common.nameRequired'));
    const entity = isPlan ? 'nutritionPlans' : 'nutritionTemplates';
    // Somebody else may have saved since this draft was opened, so the merge needs the row as it
    // is now.
    const row = await readLatestRow(entity, id);
    if (!row) throw new IpcError(i18n.t('nutrition.templateEditor.missing'), { status: 404 });
    // All three versions pass through the same conversion, so a difference between them is an edit
    // and not a matter of format.
    const latest = draftColumns(readDraft(mode, row));
    const [own, before] = [draftColumns(value), draftColumns(saved)];
    const edit = mergeEdit(tableOfEntity(entity), own, before, latest);
    // Without an edit to store, no request is made.
    if (edit) await (isPlan ? updatePlan : updateTemplate)(id, edit.updates, edit.lost);
  }

  const { draft, value, saveError, discard } = useAutosavedDraft(
    id,
    { value: stored, readAt: read.readAt },
    () => ({
      delayMs: AUTOSAVE_MS,
      fingerprint: draftFingerprint,
      write: (edited, saved) => measureSave(usage, () => write(edited, saved)),
      refresh: async () => read.refetch(),
    }),
  );

  const edit = useCallback(
    (change: (value: NutritionDraft) => NutritionDraft) => {
      // Read from the store and not from the render, so two edits in a row build on each other.
      // Before the draft has loaded, an edit is dropped; one that returns the same object changes
      // nothing, so changes must return a new object.
      const before = draft.getState().value;
      const after = before && change(before);
      if (after && after !== before) draft.edit(() => after);
    },
    [draft],
  );

  return {
    ...read,
    value,
    plan,
    savedName: source?.name,
    parentMissing: !read.isLoading && !read.error && !source,
    // The name field says this itself, and stops as soon as there is a name.
    saveError: saveError instanceof NameMissing ? null : saveError,
    edit,
    discard,
    flush: draft.flush,
  };
}

export type NutritionDraftEditor = ReturnType<typeof useNutritionDraft>;
