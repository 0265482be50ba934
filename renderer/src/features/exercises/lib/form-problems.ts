import type { TFunction } from 'i18next';
import { type ExerciseFormData, exerciseFormSchema, FORM_MESSAGES } from './exercise-form';

const MESSAGE_KEYS = Object.keys(FORM_MESSAGES) as (keyof typeof FORM_MESSAGES)[];

/** By the path of each refused field, such as `mediaRefs.0.url`, and by those of what it lies in. */
export function problemsOf(
  values: ExerciseFormData,
  t: TFunction,
): Readonly<Record<string, string>> {
  const { error } = exerciseFormSchema.safeParse(values);
  return Object.fromEntries(
    (error?.issues ?? []).flatMap(({ path, message }) => {
      const key = MESSAGE_KEYS.find((each) => FORM_MESSAGES[each] === message) ?? 'invalid';
      const problem = t(`workouts.exerciseForm.${key}`);
      return path.map((_, depth) => [path.slice(0, depth + 1).join('.'), problem]);
    }),
  );
}
