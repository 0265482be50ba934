import { type FormEvent, useRef, useState } from 'react';
import { useForm } from 'react-hook-form';
import { useTranslation } from 'react-i18next';
import { refuseToClose } from '@/hooks/use-unsent-guard';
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
  /** Closing asks instead of saving. */
  asksOnClose: boolean;
}

/** The fields of an exercise. Unless it `asksOnClose`, closing its tab or window saves them. */
export function useExerciseForm({
  initialData,
  beforeSubmit,
  onSubmit,
  onCancel,
  asksOnClose,
}: ExerciseFormOptions) {
  const { t } = useTranslation();
  const form = useForm<ExerciseFormData>({
    defaultValues: { ...EMPTY_EXERCISE_FORM, ...initialData },
    resolver: exerciseFormResolver(t),
  });
  const { isDirty } = form.formState;
  const [isSaving, setSaving] = useState(false);
  const saving = useRef<Promise<void>>(null);

  async function submitFields(): Promise<void> {
    let isValid = false;
    await form.handleSubmit(async (data) => {
      isValid = true;
      setSaving(true);
      try {
        await beforeSubmit();
        await onSubmit(data);
      } finally {
        setSaving(false);
      }
    })();
    if (!isValid) throw new Error(t('workouts.exerciseForm.checkFields'));
  }
  /** A save that runs already is only waited for. */
  function save(): Promise<void> {
    saving.current ??= submitFields().finally(() => {
      saving.current = null;
    });
    return saving.current;
  }
  const close = () => (asksOnClose && !saving.current ? refuseToClose() : save());
  useWindowCloseSave(() => isDirty, close, {
    getDraft: () => JSON.stringify(form.getValues(), null, 2),
    discard() {
      onCancel();
      return true;
    },
  });
  return {
    form,
    isSaving,
    submit(event: FormEvent): void {
      event.preventDefault();
      // What went wrong is on screen by then.
      save().catch(() => {});
    },
  };
}
