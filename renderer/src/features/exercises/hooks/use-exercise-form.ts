import type { FormEvent } from 'react';
import { useForm } from 'react-hook-form';
import { useTranslation } from 'react-i18next';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { EMPTY_EXERCISE_FORM, type ExerciseFormData } from '../lib/exercise-form';
import { exerciseFormResolver } from '../lib/form-resolver';

interface ExerciseFormOptions {
  initialData: Partial<ExerciseFormData> | undefined;
  /** Runs once the fields are valid. */
  beforeSubmit: () => Promise<unknown> | undefined;
  /** Shows its own failure, and then rejects. */
  onSubmit: (data: ExerciseFormData) => Promise<unknown>;
  onCancel: () => void;
}

/** The fields of an exercise, which are also saved when their tab or window closes. */
export function useExerciseForm({
  initialData,
  beforeSubmit,
  onSubmit,
  onCancel,
}: ExerciseFormOptions) {
  const { t } = useTranslation();
  const form = useForm<ExerciseFormData>({
    defaultValues: { ...EMPTY_EXERCISE_FORM, ...initialData },
    resolver: exerciseFormResolver(t),
  });
  const { isDirty } = form.formState;

  async function save(): Promise<void> {
    let isValid = false;
    await form.handleSubmit(async (data) => {
      isValid = true;
      await beforeSubmit();
      await onSubmit(data);
    })();
    if (!isValid) throw new Error(t('workouts.exerciseForm.checkFields'));
  }
  useWindowCloseSave(() => isDirty, save, {
    getDraft: () => JSON.stringify(form.getValues(), null, 2),
    discard() {
      onCancel();
      return true;
    },
  });
  return {
    form,
    submit(event: FormEvent): void {
      event.preventDefault();
      // What went wrong is on screen by then.
      save().catch(() => {});
    },
  };
}
