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
import { ratingMax } from './question-values';
import { choiceLabelsFor } from './response-diff';
import type { SurveyDetail, SurveyResponseDetail } from './survey-records';

/** Whether a choice that both versions have is called something else in one of them. */
function hasOtherLabels(now: FormSchema | null, before: FormSchema | null): boolean {
  const labels = choiceLabelsFor(now);
  return [...choiceLabelsFor(before)].some(([name, choices]) =>
    [...choices].some(([value, text]) => (labels.get(name)?.get(value) ?? text) !== text),
  );
}

/** Whether a version has all that was picked. */
const offers = (schema: FormSchema | null, { answers }: SurveyResponseDetail): boolean =>
  questionsOf(schema).every((question) => {
    const picked = answerList(answerTo(answers, question.name));
    if (question.type === 'rating')
      return picked.every((points) => Number(points) <= ratingMax(question));
    const values = question.choices?.map(({ value }) => String(value));
    return (
      !isOneOf(CHOICE_TYPES, question.type) ||
      picked.every((value) => values?.includes(answerText(value)))
    );
  });

/** The form as the client met it, and since when its choices have had their labels. */
export function versionAnsweredBy(
  response: SurveyResponseDetail,
  survey: SurveyDetail | null | undefined,
  pasts: readonly SurveyDetail[] = [],
) {
  const { submittedAt, createdAt } = response;
  const answeredAt = instantMs(submittedAt ?? createdAt) ?? Number.POSITIVE_INFINITY;
  // What keeps a past is stamped by the edit that ended it.
  const byEnd = [...pasts].sort((a, b) => compareText(a.updatedAt, b.updatedAt));
  const before = byEnd.filter(({ updatedAt }) => (instantMs(updatedAt) ?? 0) <= answeredAt);
  const inForce = byEnd[before.length] ?? survey;
  // The client's phone may not have heard of the last edits yet.
  const versions = [...before, ...(inForce ? [inForce] : [])];
  const met = versions.findLast((each) => offers(each.configuration, response)) ?? inForce;
  const schema = met?.configuration ?? null;
  const relabelled = versions
    .slice(0, met ? versions.indexOf(met) : 0)
    .findLast((past) => hasOtherLabels(schema, past.configuration));
  return { schema, surveyUpdatedAt: relabelled?.updatedAt ?? null };
}
