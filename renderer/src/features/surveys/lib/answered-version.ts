import { compareText } from '@shared/core/compare-text';
import { instantMs } from '@shared/days/client-day';
import type { FormSchema } from '@shared/surveys/form-schema';
import { choiceLabelsFor } from './response-diff';
import type { SurveyDetail, SurveyResponseDetail } from './survey-records';

/** Whether a choice that both versions have is called something else in one of them. */
function hasOtherLabels(now: FormSchema | null, before: FormSchema | null): boolean {
  const labels = choiceLabelsFor(now);
  return [...choiceLabelsFor(before)].some(([name, choices]) =>
    [...choices].some(([value, text]) => (labels.get(name)?.get(value) ?? text) !== text),
  );
}

/** The form as the client met it, and since when its choices have had their labels. */
export function versionAnsweredBy(
  { submittedAt, createdAt }: Pick<SurveyResponseDetail, 'submittedAt' | 'createdAt'>,
  survey: SurveyDetail | null | undefined,
  pasts: readonly SurveyDetail[] = [],
) {
  const answeredAt = instantMs(submittedAt ?? createdAt) ?? Number.POSITIVE_INFINITY;
  // What keeps a past is stamped by the edit that ended it.
  const byEnd = [...pasts].sort((a, b) => compareText(a.updatedAt, b.updatedAt));
  const before = byEnd.filter(({ updatedAt }) => (instantMs(updatedAt) ?? 0) <= answeredAt);
  const schema = (byEnd[before.length] ?? survey)?.configuration ?? null;
  const relabelled = before.findLast((past) => hasOtherLabels(schema, past.configuration));
  return { schema, surveyUpdatedAt: relabelled?.updatedAt ?? null };
}
