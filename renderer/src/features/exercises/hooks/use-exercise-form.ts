/*
 * Binds the exercise form's empty values, validation and schema to the shared draft form, and adds
 * error lookup for nested fields.
 */
import { useTranslation } from 'react-i18next';
import { useDraftForm } from '@/hooks/use-draft-form';
import {
  EMPTY_EXERCISE_FORM,
  type ExerciseFormData,
  exerciseFormSchema,
} from '../lib/exercise-form';
import { problemsOf } from '../lib/form-problems';

interface ExerciseFormOptions {
  initialData: Partial<ExerciseFormData> | undefined;
  /** Shows its own failure, and then rejects. */
  save: (data: ExerciseFormData) => Promise<unknown>;
  onCancel: () => void;
  savesOnClose: boolean;
}

export type ExerciseForm = ReturnType<typeof useExerciseForm>;

export function useExerciseForm({
  initialData,
  save,
  onCancel,
  savesOnClose,
}: ExerciseFormOptions) {
  const { t } = useTranslation();
  const form = useDraftForm<ExerciseFormData>({
    initial: { ...EMPTY_EXERCISE_FORM, ...initialData },
    validate: (values) => problemsOf(values, t),
    // Parsing hands the caller the schema's output rather than the raw field values, and throws
    // before saving if they don't fit.
    save: (values) => save(exerciseFormSchema.parse(values)),
    discard: onCancel,
    savesOnClose,
  });
  // Keyed by dotted path: errorAt('mediaRefs', 2) looks up 'mediaRefs.2', but only once errorOf
  // reports an error for mediaRefs itself.
  const problems = problemsOf(form.values, t);
  return {
    ...form,
    /** The message at a field within a list or group. */
    errorAt: (name: keyof ExerciseFormData, ...path: (string | number)[]) =>
      form.errorOf(name) && problems[[name, ...path].join('.')],
  };
}
