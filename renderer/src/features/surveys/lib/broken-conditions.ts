import { isOneOf } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import {
  CHOICE_TYPES,
  elementsOf,
  type FormSchema,
  isAnswerable,
  type Page,
  type Question,
} from '@shared/surveys/form-schema';
import { comparisonsIn, keysInCondition, parseCondition } from '@shared/surveys/survey-expression';
import { scaleOf } from './question-values';

/** Other writers store null for none. */
type MaybeCondition = string | null | undefined;

/** The answers that decide whether any can meet the comparison; undefined if all texts are allowed. */
function decisiveAnswers(question: Question, comparison: string): unknown[] | undefined {
  const scale = scaleOf(question);
  if (scale) {
    const number = Number(/-?[\d.]+(?=['"]?$)/.exec(comparison)?.[0] ?? scale.min);
    return [scale.min, clamp(number, scale.min, scale.max), scale.max];
  }
  if (!isOneOf(CHOICE_TYPES, question.type)) return undefined;
  return question.choices?.map(({ value }) => (question.type === 'checkbox' ? [value] : value));
}

/** What may decide whether the page or the question is shown. */
export function questionsBefore(schema: FormSchema, owner: Page | Question): Question[] {
  const all = elementsOf(schema);
  const earlier =
    'elements' in owner
      ? elementsOf({ ...schema, pages: schema.pages.slice(0, schema.pages.indexOf(owner)) })
      : all.slice(0, all.indexOf(owner));
  return earlier.filter(({ type }) => isAnswerable(type));
}

/** What the owner's condition expects although nobody can have answered so before. */
export function missingAnswers(
  schema: FormSchema,
  owner: Page | Question,
  condition: MaybeCondition,
): string[] {
  return comparisonsIn(condition ?? '').filter((comparison) => {
    const [name = ''] = keysInCondition(comparison);
    const question = questionsBefore(schema, owner).findLast((each) => each.name === name);
    const holds = parseCondition(comparison);
    if (!question || !holds) return !question;
    return decisiveAnswers(question, comparison)?.every((answer) => !holds({ [name]: answer }));
  });
}

const ownersWhere = (
  schema: FormSchema,
  holds: (condition: MaybeCondition, owner: Page | Question) => boolean,
) =>
  [...schema.pages, ...elementsOf(schema)].filter((owner: Page | Question) =>
    ('elements' in owner
      ? [owner.visibleIf]
      : [owner.visibleIf, owner.enableIf, owner.readOnlyIf]
    ).some((condition) => holds(condition, owner)),
  );

/** The pages and elements with a condition that can no longer hold as it was meant. */
export const ownersOfBrokenConditions = (schema: FormSchema) =>
  ownersWhere(schema, (condition, owner) => missingAnswers(schema, owner, condition).length > 0);

export const isInCondition = (schema: FormSchema, answer: string): boolean =>
  ownersWhere(schema, (condition) => condition?.includes(answer) ?? false).length > 0;
