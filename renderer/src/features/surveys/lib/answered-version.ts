/*
 * Finds the version of a survey that a response was given to. Past versions are ordered by when
 * they ended, and the one in force at submission is tried first, then older ones, until one offers
 * what was picked.
 */
import { compareText } from '@shared/core/compare-text';
import { isOneOf } from '@shared/core/guards';
import { instantMs } from '@shared/days/client-day';
import {
  answerList,
  answerText,
  answerTo,
  CHOICE_TYPES,
  type FormSchema,
  questionsOf,
} from '@shared/surveys/form-schema';
import type { DiffableResponse } from '@shared/surveys/survey-diff';
import { scaleOf } from './question-values';
import type { SurveyDetail } from './survey-records';

/** Whether a version has all that was picked. */
const offers = (schema: FormSchema | null, { answers }: DiffableResponse): boolean =>
  questionsOf(schema).every((question) => {
    const picked = answerList(answerTo(answers, question.name));
    const scale = scaleOf(question);
    // On a scale, points above the maximum show that the version is too short for the answer.
    if (scale) return picked.every((points) => Number(points) <= scale.max);
    const values = question.choices?.map(({ value }) => String(value));
    return (
      !isOneOf(CHOICE_TYPES, question.type) ||
      picked.every((value) => values?.includes(answerText(value)))
    );
  });

/** The form as the client met it. */
export function versionAnsweredBy(
  response: DiffableResponse | null | undefined,
  survey: SurveyDetail | null | undefined,
  pasts: readonly SurveyDetail[] = [],
): FormSchema | null {
  if (!response) return null;
  // Without a readable time, each past version counts as ended before the answer, which leaves the
  // current survey in force.
  const answeredAt = instantMs(response.submittedAt) ?? Number.POSITIVE_INFINITY;
  const byEnd = [...pasts].sort((a, b) => compareText(a.deletedAt, b.deletedAt));
  const before = byEnd.filter(({ deletedAt }) => (instantMs(deletedAt) ?? 0) <= answeredAt);
  // With versions that ended on days 3 and 7 and an answer on day 5, before holds one, so index 1
  // is the version that ended on day 7.
  const inForce = byEnd[before.length] ?? survey;
  // The client's phone may not have heard of the last edits yet.
  const versions = [...before, ...(inForce ? [inForce] : [])];
  const met = versions.findLast((each) => offers(each.configuration, response)) ?? inForce;
  return met?.configuration ?? null;
}
