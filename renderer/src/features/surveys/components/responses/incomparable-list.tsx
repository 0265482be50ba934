/*
 * Lists the questions left out of a comparison, each with the reason, and shows the current answer
 * where there is one. An answer is drawn only if the question wasn't removed, was asked and
 * answered, and has a known type.
 */
import { isOneOf } from '@shared/core/guards';
import {
  type Answers,
  answerTo,
  type FormSchema,
  isUnanswered,
  QUESTION_TYPES,
  questionsOf,
} from '@shared/surveys/form-schema';
import type { SurveyResponseDiff } from '@shared/surveys/survey-diff';
import { useTranslation } from 'react-i18next';
import { useSurveyEvaluation } from '../../hooks/use-survey-evaluation';
import { AnswerValue } from '../answers/answer-value';

/**
 * The diff's reasons and the translation keys are spelled differently: 'type_changed' is looked up
 * as 'typeChanged'.
 */
const REASON_KEYS = { added: 'added', removed: 'removed', type_changed: 'typeChanged' } as const;

interface IncomparableListProps {
  questions: SurveyResponseDiff['incomparable'];
  schema: FormSchema | null;
  answers: Answers | null;
}

/** Questions that a change of the form keeps out of the comparison. Only here are their answers shown. */
export function IncomparableList({ questions, schema, answers }: IncomparableListProps) {
  const { t } = useTranslation();
  const live = questionsOf(schema);
  const evaluation = useSurveyEvaluation(schema, answers);
  // An empty answer isn't enough to go by: a question that the evaluation says was never asked
  // counts as unanswered even if a value is stored.
  const isAnswered = (name: string) =>
    !evaluation.wasNotAsked(name) && !isUnanswered(answerTo(answers, name));
  // The full question is taken from the form only if name and type both match. Otherwise a bare
  // name and type are enough to draw the value.
  return (
    <ul className="wrap-anywhere flex flex-col gap-3 empty:hidden">
      {questions.map(({ name, label, type, reason }) => (
        <li key={name} className="flex flex-col gap-1">
          <p className="text-foreground-muted">
            <span className="font-medium">{label}</span> ·{' '}
            {t(`surveys.diff.incomparable.${REASON_KEYS[reason]}`)}
          </p>
          {reason !== 'removed' && isAnswered(name) && isOneOf(QUESTION_TYPES, type) && (
            <AnswerValue
              question={
                live.find((each) => each.name === name && each.type === type) ?? { name, type }
              }
              value={answerTo(answers, name)}
            />
          )}
        </li>
      ))}
    </ul>
  );
}
