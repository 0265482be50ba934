import {
  elementsOf,
  type FormSchema,
  type Page,
  type Question,
  questionsOf,
} from '@shared/surveys/form-schema';
import { keysInCondition } from '@shared/surveys/survey-expression';

/** Other writers store null for none. */
type MaybeCondition = string | null | undefined;

/** What the condition refers to although no question has that key, such as one that was removed. */
export function missingKeys(schema: FormSchema, condition: MaybeCondition): string[] {
  const known = new Set(questionsOf(schema).map(({ name }) => name));
  return [...new Set(keysInCondition(condition ?? ''))].filter((key) => !known.has(key));
}

const ownersWhere = (schema: FormSchema, holds: (condition: MaybeCondition) => boolean) =>
  [...schema.pages, ...elementsOf(schema)].filter((owner: Page | Question) =>
    ('elements' in owner
      ? [owner.visibleIf]
      : [owner.visibleIf, owner.enableIf, owner.readOnlyIf]
    ).some(holds),
  );

/** The pages and elements with a condition that can no longer hold as it was meant. */
export const ownersOfBrokenConditions = (schema: FormSchema) =>
  ownersWhere(schema, (condition) => missingKeys(schema, condition).length > 0);

/** Whether a condition asks for the answer. */
export const isInCondition = (schema: FormSchema, answer: string): boolean =>
  ownersWhere(schema, (condition) => condition?.includes(answer) ?? false).length > 0;
