import { mean } from '@shared/core/numbers';
import { dateOnly } from '@shared/days/civil-day';
import type { RowFields } from '@shared/sdk/table-row';
import { surveyOutcome } from '@shared/surveys/schedule';
import type { SurveyResponseDetail } from './survey-records';

export const wholeMinutes = (durationMs: number): string => `${Math.round(durationMs / 60_000)}m`;

/** A phone also stores what was only begun. */
export function responseFigures(responses: readonly SurveyResponseDetail[]) {
  const submitted = responses.filter(({ submittedAt }) => submittedAt !== null);
  return {
    submitted: submitted.length,
    respondents: new Set(submitted.map(({ id, userId }) => userId ?? id)).size,
    meanDurationMs: mean(submitted.flatMap(({ durationMs }) => durationMs ?? [])),
  };
}

type Answer = RowFields<
  'survey_completions',
  'survey_id' | 'user_id' | 'status' | 'scheduled_date' | 'scheduled_time'
>;

/**
 * How many scheduled check-ins were answered, each once however often it was. How many were due isn't
 * in these rows: a check-in that nobody opened may have none.
 */
export const answeredCheckIns = (completions: readonly Answer[]): number =>
  new Set(
    completions
      .filter(({ status }) => surveyOutcome(status) === 'completed')
      .map((row) =>
        [row.survey_id, row.user_id, dateOnly(row.scheduled_date), row.scheduled_time].join(),
      ),
  ).size;
