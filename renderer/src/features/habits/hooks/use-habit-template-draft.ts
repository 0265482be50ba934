/*
 * Keeps the form of a habit template and saves it while it is edited. `change` merges a part into
 * the draft, and `commit` saves without waiting for the idle delay. `write` refuses an invalid
 * shape or a taken name, skips a form that tidying makes equal to the saved one, and sends the
 * rest along with the saved version. Its own refusals come back as `problem`, other failures as
 * `saveError`.
 */
import { useMemo, useState } from 'react';
import { useAutosavedDraft } from '@/hooks/use-autosaved-draft';
import { usePlanEditorUsage } from '@/hooks/use-plan-editor-usage';
import { i18n } from '@/i18n';
import { WordedError } from '@/lib/friendly-error';
import { measureSave } from '@/lib/usage/plan-editor-usage';
import { type HabitProblem, tidyHabit, validateHabitShape } from '../lib/habit-form';
import {
  type HabitShape,
  type HabitTemplateFormData,
  toHabitTemplateForm,
} from '../lib/habit-records';
import { isTemplateNameTaken } from '../lib/template-names';
import { useUpdateHabitTemplate } from './use-habit-writes';
import { useHabitTemplateDetail } from './use-habits';

/** Leaving a field saves. This only catches a trainer who walks away in the middle of one. */
const IDLE_SAVE_MS = 10_000;

/**
 * Two forms count as equal if they are so after `tidyHabit`, so an edit that tidying undoes causes
 * no write.
 */
const fingerprint = (form: HabitTemplateFormData) => JSON.stringify(tidyHabit(form));

/**
 * Tells a refusal by `write` from a write that failed, so that the same trouble isn't returned
 * both as `problem` and as `saveError`.
 */
class InvalidDraft extends WordedError {}

export function useHabitTemplateDraft(id: string) {
  const read = useHabitTemplateDetail(id);
  const usage = usePlanEditorUsage('habit', 'template', id);
  const { updateTemplate } = useUpdateHabitTemplate();
  const [takenName, setTakenName] = useState<string>();
  const stored = useMemo(
    () => (read.template ? toHabitTemplateForm(read.template) : undefined),
    [read.template],
  );

  async function write(typed: HabitTemplateFormData, saved: HabitTemplateFormData) {
    // Checked as typed, before tidying, just as `problem` is below, so the refusal and the message
    // shown agree.
    const problem = validateHabitShape(typed);
    if (problem) throw new InvalidDraft(i18n.t(problem));
    if (fingerprint(typed) === fingerprint(saved)) return;
    const form = tidyHabit(typed);
    // The lookup is made only when the name has changed, and after the cheaper checks. The refused
    // name is remembered because the error itself doesn't say which one it was.
    if (form.name !== saved.name && (await isTemplateNameTaken(form.name, id))) {
      setTakenName(form.name);
      throw new InvalidDraft(i18n.t('habits.editor.nameTaken'));
    }
    await measureSave(usage, () => updateTemplate(id, form, saved));
  }

  const { value, draft, saveError } = useAutosavedDraft<HabitTemplateFormData>(
    id,
    { value: stored, readAt: read.dataUpdatedAt },
    () => ({ delayMs: IDLE_SAVE_MS, write, fingerprint }),
  );
  // Holds only as long as the refused name is still in the field: after 'Walk' was refused, typing
  // 'Walks' clears the message at once, before the next save. 'Walk ' keeps it, as the value is
  // trimmed.
  const isTaken = saveError !== null && value?.name.trim() === takenName;
  const problem: HabitProblem = isTaken
    ? 'habits.editor.nameTaken'
    : value
      ? validateHabitShape(value)
      : null;
  return {
    read,
    form: value,
    problem,
    saveError: saveError instanceof InvalidDraft ? null : saveError,
    change: (part: Partial<HabitShape>) => draft.edit((form) => ({ ...form, ...part })),
    // A failure comes back as `problem` or `saveError`.
    commit: () => void draft.flush().catch(() => {}),
  } as const;
}
