/** Each write resolves once the lists show it. A failure rejects and is the caller's to show. */

import { pauseColumns } from '@shared/habits/habit-pause';
import { useEntityWrites } from '@/hooks/use-entity';
import { fileNewTemplate } from '@/lib/library/file-new-template';
import { writeEdit } from '@/lib/query/latest-row';
import { refuseEnded } from '@/lib/rrule/ended-rule';
import { useAuthStore } from '@/stores/auth-store';
import {
  buildHabitPayload,
  clientToday,
  type Recipient,
  templateColumns,
  withoutEmpty,
} from '../lib/habit-payloads';
import {
  type HabitTemplateFormData,
  type HabitTemplateRow,
  toHabitTemplateForm,
} from '../lib/habit-records';

/**
 * Reads the store at the time of the call, not of the render. Without a company it throws before
 * anything is created; both callers are async functions, so theirs is a rejected promise.
 */
function currentCompany(): string {
  const { companyId } = useAuthStore.getState();
  if (!companyId) throw new Error('No company in session');
  return companyId;
}

export const useUpdateHabit = () => ({ updateHabit: useEntityWrites('habits').update });

export function usePauseHabit() {
  const { updateHabit } = useUpdateHabit();
  return {
    // The 7 days apply only if `untilDays` is left out: an explicit null is passed on to
    // `pauseColumns` as it is. The pause counts from today in the given timezone, which may differ
    // from the day on this device.
    pauseHabit: (id: string, untilDays: number | null = 7, timezone: string | null = null) =>
      updateHabit(id, pauseColumns(clientToday(timezone), untilDays)),
  };
}

export function useResumeHabit() {
  const { updateHabit } = useUpdateHabit();
  return {
    // Clears both ends in one update, so that no half of a pause remains.
    resumeHabit: (id: string) => updateHabit(id, { paused_from: null, paused_until: null }),
  };
}

export function useArchiveHabit() {
  const { updateHabit } = useUpdateHabit();
  return {
    // The date and the active flag change in one update, so that no archived habit is left active
    // between two writes.
    archiveHabit: (id: string) =>
      updateHabit(id, { archived_at: new Date().toISOString(), is_active: false }),
  };
}

export function useUnarchiveHabit() {
  const { updateHabit } = useUpdateHabit();
  return {
    // Makes the habit active whatever it was before, as archiving has overwritten the flag.
    unarchiveHabit: (id: string) => updateHabit(id, { archived_at: null, is_active: true }),
  };
}

export const useDeleteHabit = () => ({
  deleteHabit: useEntityWrites('habits').remove,
});

export function usePrescribeHabitFromScratch() {
  const { create } = useEntityWrites('habits');
  return {
    // `recipient` is a tuple that is handed on whole, so both ways of prescribing take the same
    // arguments and end in this one `create`.
    prescribeFromScratch: async (form: HabitTemplateFormData, ...recipient: Recipient) =>
      create(buildHabitPayload(form, currentCompany(), ...recipient)),
  };
}

export function usePrescribeHabitFromTemplate() {
  const { prescribeFromScratch } = usePrescribeHabitFromScratch();
  return {
    async prescribeFromTemplate(template: HabitTemplateRow, ...recipient: Recipient) {
      const form = toHabitTemplateForm(template);
      const { name, scheduleKind, rruleString: rule } = form;
      // Comes before the create, so that a refused rule leaves no habit behind. The third part of
      // the recipient is the timezone that decides which day is today for the client. Other kinds
      // of schedule have no rule to check.
      if (scheduleKind === 'rrule') refuseEnded({ name, rule }, clientToday(recipient[2]));
      return prescribeFromScratch(form, ...recipient);
    },
  };
}

export function useCreateHabitTemplate() {
  // Runs with the created row and needs its id, so the template can be filed only after the
  // create.
  const { create } = useEntityWrites('companyHabitTemplates', ({ id }) =>
    fileNewTemplate('habit', id),
  );
  return {
    // The company is added after `withoutEmpty` and last in the object, so it is neither dropped
    // nor overwritten by a column of the form.
    createTemplate: async (form: HabitTemplateFormData) =>
      create({ ...withoutEmpty(templateColumns(form)), company_id: currentCompany() }),
  };
}

export function useUpdateHabitTemplate() {
  const { update } = useEntityWrites('companyHabitTemplates');
  return {
    // `saved` is the version that the edit started from. It, the new form and the stored row all
    // pass through `templateColumns`, so that `writeEdit` compares the same set of columns in all
    // three. Passing the new form twice would make every edit look like none.
    updateTemplate: (id: string, form: HabitTemplateFormData, saved: HabitTemplateFormData) =>
      writeEdit(
        'companyHabitTemplates',
        id,
        [templateColumns(form), templateColumns(saved)],
        (row) => templateColumns(toHabitTemplateForm(row)),
        update,
      ),
  };
}

export const useDeleteHabitTemplate = () => ({
  deleteTemplate: useEntityWrites('companyHabitTemplates').remove,
});
