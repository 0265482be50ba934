/*
 * Connects the exercise schema to react-hook-form.
 */
import type { TFunction } from 'i18next';
import { type FieldErrors, type Resolver, set } from 'react-hook-form';
import { type ExerciseFormData, exerciseFormSchema, FORM_MESSAGES } from './exercise-form';

const MESSAGE_KEYS = Object.keys(FORM_MESSAGES) as (keyof typeof FORM_MESSAGES)[];

/** Validates by the schema, and translates its messages into the trainer's language. */
export const exerciseFormResolver =
  (t: TFunction): Resolver<ExerciseFormData> =>
  (values) => {
    const result = exerciseFormSchema.safeParse(values);
    // The parsed data is handed on, not the raw values, so the submit handler receives trimmed
    // texts and filled defaults.
    if (result.success) return { values: result.data, errors: {} };
    const errors: FieldErrors<ExerciseFormData> = {};
    for (const { path, code, message } of result.error.issues) {
      const key = MESSAGE_KEYS.find((each) => FORM_MESSAGES[each] === message) ?? 'invalid';
      // `set` builds the nesting from the path: `mediaRefs`, 0, `url` ends up at
      // `errors.mediaRefs[0].url`, where the field looks for it.
      set(errors, path.join('.'), { type: code, message: t(`workouts.exerciseForm.${key}`) });
    }
    return { values: {}, errors };
  };
