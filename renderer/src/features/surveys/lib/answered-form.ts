import { isOneOf } from '@shared/core/guards';
import {
  answerTo,
  type ElementNode,
  type FormSchema,
  isAnswerable,
  isUnanswered,
  NUMERIC_TYPES,
  QUESTION_TYPES,
  type Question,
  questionsOf,
} from '@shared/surveys/form-schema';
import {
  type AnsweredQuestion,
  answeredQuestions,
  type DiffableResponse,
} from '@shared/surveys/survey-diff';
import { keysInCondition } from '@shared/surveys/survey-expression';

/** What is left of a question whose scale or choices are gone. */
function bareQuestion({ name, label, type }: AnsweredQuestion): Question {
  const known = isOneOf(QUESTION_TYPES, type) ? type : 'text';
  return { name, title: label, type: isOneOf(NUMERIC_TYPES, type) ? 'number' : known };
}

/**
 * Today's form as this submission met it: in the words of then, without the questions that came
 * later, and with those that were removed since on a page of their own.
 */
export function answeredForm(
  schema: FormSchema,
  response: DiffableResponse,
  removedTitle: string,
): FormSchema {
  const { answers } = response;
  const asked = answeredQuestions(response);
  const isAnswered = (name: string) => !isUnanswered(answerTo(answers, name));

  /** A question that came later can't have kept this one from being asked. */
  function withConditionOfThen<Owner extends { readonly visibleIf?: string }>(owner: Owner): Owner {
    const cameLater = (key: string) => asked?.every(({ name }) => name !== key);
    return keysInCondition(owner.visibleIf ?? '').some(cameLater)
      ? { ...owner, visibleIf: '' }
      : owner;
  }

  function askedAmong(elements: readonly ElementNode[]): ElementNode[] {
    return elements.flatMap((each): ElementNode | [] => {
      if (each.type === 'panel') return { ...each, elements: askedAmong(each.elements) };
      if (!asked || !isAnswerable(each.type)) return each;
      const then = asked.find(({ name }) => name === each.name);
      if (!then) return isAnswered(each.name) ? each : [];
      return then.type === each.type
        ? { ...withConditionOfThen(each), title: then.label }
        : bareQuestion(then);
    });
  }

  const live = new Set(questionsOf(schema).map(({ name }) => name));
  const unlabelled = Object.keys(answers ?? {}).map((name) => ({
    name,
    label: name,
    type: 'text',
  }));
  const removed = (asked ?? unlabelled).filter(({ name }) => !live.has(name) && isAnswered(name));
  return {
    ...schema,
    pages: [
      ...schema.pages.map((page) => ({
        ...withConditionOfThen(page),
        elements: askedAmong(page.elements),
      })),
      ...(removed.length ? [{ title: removedTitle, elements: removed.map(bareQuestion) }] : []),
    ],
  };
}
