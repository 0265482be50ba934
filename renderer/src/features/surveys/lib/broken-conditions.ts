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

/** The pages and elements with a condition that can no longer hold as it was meant. */
export function ownersOfBrokenConditions(schema: FormSchema): (Page | Question)[] {
  const isBroken = (condition: MaybeCondition) => missingKeys(schema, condition).length > 0;
  return [
    ...schema.pages.filter(({ visibleIf }) => isBroken(visibleIf)),
    ...elementsOf(schema).filter(({ visibleIf, enableIf, readOnlyIf }) =>
      [visibleIf, enableIf, readOnlyIf].some(isBroken),
    ),
  ];
}
