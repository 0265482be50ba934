/*
 * Holds the edited form of a client's habit as a draft, and saves or deletes the habit. A save
 * validates the form, turns it and its starting point into columns, and has `writeEdit` settle
 * both against the stored row; the callbacks follow only once that is through. Deletion is an
 * action of its own with the same ending. Failed writes are logged and shown by `report`, whereas
 * an invalid form only gets a toast.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { useAction } from '@/hooks/use-action';
import { useDraftForm } from '@/hooks/use-draft-form';
import { dlog } from '@/lib/data-logger';
import { showErrorToast, showSuccessToast } from '@/lib/feedback';
import { writeEdit } from '@/lib/query/latest-row';
import {
  buildHabitInstanceUpdates,
  habitEditability,
  toHabitInstanceForm,
  validateHabitInstanceForm,
} from '../lib/habit-form';
import { habitDisplayName } from '../lib/habit-labels';
import { type HabitCardVM, type HabitRow, toHabitCardVM } from '../lib/habit-records';
import { useDeleteHabit, useUpdateHabit } from './use-habit-writes';

export interface HabitInstanceEnds {
  onClose: () => void;
  onSaved?: (() => void) | undefined;
  onDeleted?: (() => void) | undefined;
}

/** The edited form of a client's habit, and the habit's deletion. */
export function useHabitInstanceDraft(
  habit: HabitCardVM,
  { onClose, onSaved, onDeleted }: HabitInstanceEnds,
) {
  const { t } = useTranslation();
  const editability = habitEditability(habit);
  // Kept from the first render, so a `habit` that is replaced while the form is open doesn't shift
  // what the weekdays are compared with.
  const [{ weekdays }] = useState(habit);
  const { updateHabit } = useUpdateHabit();
  const { deleteHabit } = useDeleteHabit();

  function report(action: 'save' | 'delete', error: unknown): void {
    dlog.error(`[HabitInstanceEditor] ${action} failed`, {
      habitId: habit.id,
      userId: habit.userId,
      error: String(error),
    });
    showErrorToast(error);
  }

  const draft = useDraftForm({
    initial: toHabitInstanceForm(habit),
    // Finds nothing wrong, which leaves the check to `save`.
    validate: () => ({}),
    async save(form, initial) {
      const problem = validateHabitInstanceForm(form);
      if (problem) {
        toast.error(t(problem));
        // Thrown so that the draft doesn't pass for saved. It happens outside the `try` below, so
        // `report` adds no second toast.
        throw new Error(t(problem));
      }
      const columns = (edited: typeof form) => buildHabitInstanceUpdates(edited, editability);
      // The form proposes weekdays where none are stored: saved as shown, they are a change.
      const versions = [columns(form), columns({ ...initial, weekdays })] as const;
      // Brings the stored row into the same shape as the two versions, so that like is compared
      // with like. The weekdays are again the row's own, or a mere proposal would pass for a
      // stored value.
      const columnsOf = (row: HabitRow) => {
        const stored = toHabitCardVM(row, null);
        return columns({ ...toHabitInstanceForm(stored), weekdays: stored.weekdays });
      };
      try {
        const isWhole = await writeEdit('habits', habit.id, versions, columnsOf, updateHabit);
        const name = habitDisplayName(t, { ...habit, ...form });
        // The toast depends on the result, but `onSaved` and `onClose` follow either way.
        if (isWhole) showSuccessToast(t('clients.habits.savedToast', { name }));
      } catch (error) {
        report('save', error);
        // Passed on after the report, so that the callbacks are skipped and the editor stays open
        // with its edits.
        throw error;
      }
      onSaved?.();
      onClose();
    },
    discard: onClose,
  });

  const deletion = useAction((error) => report('delete', error));
  async function remove(): Promise<void> {
    await deleteHabit(habit.id);
    showSuccessToast(t('clients.habits.deletedToast', { name: habitDisplayName(t, habit) }));
    onDeleted?.();
    onClose();
  }

  return {
    editability,
    draft,
    deletion: { isBusy: deletion.isBusy, run: () => deletion.run(remove) },
  };
}
