import { createHash } from 'node:crypto';
import { type FormSchema, questionsOf } from '@shared/surveys/form-schema';

/** What the clients' app stores with a response about the version of the form that was answered. */
export function snapshotOf(form: FormSchema | null) {
  const questions = Object.fromEntries(
    questionsOf(form).map(({ name, title, type }) => [name, { label: title ?? name, type }]),
  );
  return { hash: createHash('sha256').update(JSON.stringify(questions)).digest('hex'), questions };
}
