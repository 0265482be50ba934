/*
 * Keeps an editable draft of one stored survey and saves it in the background. Edits enter through
 * `change` and `editForm`; the autosave then calls `write`, which rereads the stored row, merges
 * the edit with it and sends an update if anything is left to write. The outcome of the last write
 * and the draft's dirty flag together give the status.
 */
import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { toast } from 'sonner';
import { useAutosavedDraft } from '@/hooks/use-autosaved-draft';
import { i18n } from '@/i18n';
import { mergeEdit } from '@/lib/merge-edit';
import type { FormEdit } from '../lib/form-edits';
import { draftColumns, isHalfWorded, type SurveyDraft, toSurveyDraft } from '../lib/survey-draft';
import { readStoredSurvey, SurveyAccessLost, useUpdateSurvey } from './use-survey-writes';
import { useSurveyDetail } from './use-surveys';

const AUTOSAVE_MS = 2000;

export type SaveStatus = 'idle' | 'saving' | 'saved' | 'unsaved' | 'untitled';

/**
 * Drafts are compared by the columns they would store, so a difference that reaches no column
 * isn't an edit.
 */
const fingerprint = (draft: SurveyDraft) => JSON.stringify(draftColumns(draft));

/** The builder's draft of one survey. Key the caller by `id`. */
export function useSurveyDraft(id: string) {
  const { unreadable, ...detail } = useSurveyDetail(id);
  // A survey whose configuration can't be read counts as a failed read, so no draft is built from
  // it.
  const read = unreadable ? { ...detail, data: undefined, error: unreadable } : detail;
  const update = useUpdateSurvey();
  const stored = useMemo(() => (read.data ? toSurveyDraft(read.data) : undefined), [read.data]);
  const [lastSave, setLastSave] = useState<'none' | 'running' | 'done' | 'failed' | 'denied'>(
    'none',
  );
  // A ref, so that `write` sees the read error of the latest render and not the one from when it
  // was created.
  const readError = useRef<Error>(null);
  useLayoutEffect(() => {
    readError.current = read.error;
  });

  const { value, isDirty, draft } = useAutosavedDraft<SurveyDraft>(
    id,
    { value: stored, readAt: read.dataUpdatedAt },
    () => {
      // Both flags last as long as this writer. A denial is final, while a successful save resets
      // the other flag, so a run of failures gives one toast.
      let isDenied = false;
      let isFailureReported = false;

      function report(error: unknown): void {
        isDenied = error instanceof SurveyAccessLost;
        setLastSave(isDenied ? 'denied' : 'failed');
        if (isDenied) return void toast.error(i18n.t('surveys.builder.noPermission'));
        console.error('[survey-builder] autosave failed', error);
        if (!isFailureReported) toast.error(i18n.t('surveys.builder.saveFailed'));
        isFailureReported = true;
      }

      async function write(edited: SurveyDraft, saved: SurveyDraft): Promise<void> {
        // An unchanged draft passes even after a denial. The refusals below come before
        // `setLastSave`, so they show no toast and leave the last outcome as it was.
        if (fingerprint(edited) === fingerprint(saved)) return;
        if (isDenied) throw new Error(i18n.t('surveys.builder.noPermission'));
        if (!edited.name.trim()) throw new Error(i18n.t('surveys.validation.nameRequired'));
        if (isHalfWorded(edited)) throw new Error(i18n.t('surveys.builder.status.untitled'));
        if (readError.current) throw readError.current;
        setLastSave('running');
        try {
          // Reread right before writing, so that the merge weighs the edit against what is stored
          // now.
          const latest = draftColumns(toSurveyDraft(await readStoredSurvey(id)));
          const edit = mergeEdit('surveys', draftColumns(edited), draftColumns(saved), latest);
          if (edit) await update(id, edit.updates, edit.lost);
        } catch (error) {
          // Reported and thrown on: a swallowed error would look like a finished write to the
          // caller.
          report(error);
          throw error;
        }
        isFailureReported = false;
        setLastSave('done');
      }

      return { delayMs: AUTOSAVE_MS, write, fingerprint };
    },
  );

  // The order decides: a denial gives 'idle' even with unsaved edits, and a running save hides a
  // dirty draft. A failed save shows as 'unsaved' while the draft is dirty.
  function status(): SaveStatus {
    if (lastSave === 'denied') return 'idle';
    if (lastSave === 'running') return 'saving';
    if (isDirty) return value && isHalfWorded(value) ? 'untitled' : 'unsaved';
    return lastSave === 'done' ? 'saved' : 'idle';
  }

  return {
    read,
    draft: value,
    status: status(),
    isDenied: lastSave === 'denied',
    change: useCallback(
      (part: Partial<SurveyDraft>) => draft.edit((now) => ({ ...now, ...part })),
      [draft],
    ),
    editForm: useCallback(
      (edit: FormEdit) => draft.edit((now) => ({ ...now, schema: edit(now.schema) })),
      [draft],
    ),
  };
}
