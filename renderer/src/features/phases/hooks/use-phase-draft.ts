import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { refuseToClose } from '@/hooks/use-unsent-guard';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { hasUnreadableEntry } from '@/lib/editors/unreadable-entry';
import { finishPhaseDraft, type PhaseDraft, phaseProblem } from '../lib/phase-draft';
import type { PhaseFormData } from '../lib/phase-records';

export interface PhaseDraftOptions {
  /** Followed until the first edit. */
  initial: PhaseFormData;
  submitDisabled?: boolean;
  /**
   * Gets the form as it is now and as it was before the first edit. Rejects when the write failed,
   * after showing why; the form then keeps its input.
   */
  onSubmit: (data: PhaseFormData, before: PhaseFormData) => Promise<unknown>;
  onCancel: () => void;
  /** Before its tab or window closes, an edit is saved; `ask` leaves that to the user. */
  guardUnsavedChanges?: boolean | 'ask';
}

export function usePhaseDraft({
  initial,
  submitDisabled,
  onSubmit,
  onCancel,
  guardUnsavedChanges = false,
}: PhaseDraftOptions) {
  const { t } = useTranslation();
  const formRef = useRef<HTMLFormElement>(null);
  const [edit, setEdit] = useState<{ before: PhaseFormData; draft: PhaseDraft }>();
  const [wasSubmitted, setSubmitted] = useState(false);
  const saving = useRef<Promise<unknown>>(null);
  const { before, draft: form } = edit ?? { before: initial, draft: initial };
  const problem = phaseProblem(form);

  async function submit(): Promise<void> {
    if (hasUnreadableEntry(formRef.current)) return refuseToClose();
    setSubmitted(true);
    if (submitDisabled) throw new Error(t('common.saveFailed'));
    if (problem) throw new Error(t(`phases.form.${problem}`));
    const saved = finishPhaseDraft(form);
    saving.current ??= onSubmit(saved, before)
      // What was typed during the save is still unsaved.
      .then(() =>
        setEdit((latest) => (latest === edit ? undefined : latest && { ...latest, before: saved })),
      )
      .finally(() => {
        saving.current = null;
      });
    await saving.current;
  }
  function cancel(): boolean {
    setEdit(undefined);
    setSubmitted(false);
    onCancel();
    return true;
  }
  // What was submitted already is only waited for.
  const close = () =>
    guardUnsavedChanges === 'ask' && !saving.current ? refuseToClose() : submit();
  useWindowCloseSave(() => guardUnsavedChanges !== false && edit !== undefined, close, {
    getDraft: () => JSON.stringify(form, null, 2),
    discard: cancel,
  });
  return {
    form,
    formRef,
    submit,
    cancel,
    change: (part: Partial<PhaseDraft>) => setEdit({ before, draft: { ...form, ...part } }),
    errorOf: (...problems: (typeof problem)[]) =>
      wasSubmitted && problem && problems.includes(problem)
        ? t(`phases.form.${problem}`)
        : undefined,
  };
}
