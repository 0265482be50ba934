import { mean } from '@shared/core/numbers';
import { surveyOutcome } from '@shared/surveys/schedule';
import type { SurveyResponseDetail } from './survey-records';

export const wholeMinutes = (durationMs: number): string => `${Math.round(durationMs / 60_000)}m`;

export const responseFigures = (responses: readonly SurveyResponseDetail[]) => ({
  respondents: new Set(responses.map(({ id, userId }) => userId ?? id)).size,
  meanDurationMs: mean(responses.flatMap(({ durationMs }) => durationMs ?? [])),
});

export const countCompleted = (
  completions: readonly { readonly status?: string | null }[],
): number => completions.filter(({ status }) => surveyOutcome(status) === 'completed').length;
