import { groupBy } from '@shared/core/group-by';
import { percentOf, sum } from '@shared/core/numbers';
import type { SurveyCompletionRate } from '@shared/surveys/schedule';
import type { SurveyMetricsResult } from '@shared/surveys/survey-metrics';
import type {
  SurveyPortfolioClient,
  SurveyPortfolioResult,
  SurveyTally,
} from '@shared/surveys/survey-portfolio';
import { computeSurveyMetrics } from '../client/survey-metrics';
import { windowDaysOf } from '../client/time-spans';
import type { JobReads } from '../job-reads';

function tally(rates: readonly SurveyCompletionRate[]): SurveyTally {
  const expected = sum(rates.map((rate) => rate.expected));
  const actual = sum(rates.map((rate) => rate.actual));
  const skipped = sum(rates.map((rate) => rate.skipped));
  return { expected, actual, skipped, rate: percentOf(actual, expected) };
}

const hasWarning = ({ insights }: SurveyPortfolioClient) =>
  insights.some(({ severity }) => severity === 'warning');

export interface ClientSurveys extends Pick<SurveyMetricsResult, 'completionRates' | 'insights'> {
  readonly clientId: string;
}

export async function readClientSurveys(
  reads: JobReads,
  clientId: string,
  companyId: string,
  rangeDays: number,
): Promise<ClientSurveys> {
  const { completionRates, insights } = await computeSurveyMetrics(
    reads,
    clientId,
    companyId,
    rangeDays,
  );
  return { clientId, completionRates, insights };
}

export function surveyPortfolio(
  all: readonly ClientSurveys[],
  rangeDays: number,
): SurveyPortfolioResult {
  const clients: SurveyPortfolioClient[] = [];
  const rates: (SurveyCompletionRate & { readonly clientId: string })[] = [];
  for (const { clientId, completionRates, insights } of all) {
    if (completionRates.length + insights.length === 0) continue;
    const answered = completionRates.flatMap((rate) => rate.lastCompletedDate ?? []).sort();
    clients.push({
      clientId,
      ...tally(completionRates),
      lastCompletedDate: answered.at(-1) ?? null,
      insights,
    });
    rates.push(...completionRates.map((rate) => ({ ...rate, clientId })));
  }
  return {
    rangeDays: windowDaysOf(rangeDays),
    summary: {
      ...tally(rates),
      totalClients: all.length,
      clientsWithWarnings: clients.filter(hasWarning).length,
    },
    surveys: [...groupBy(rates, ({ surveyName }) => surveyName)]
      .map(([surveyName, copies]) => ({
        surveyName,
        clientCount: new Set(copies.map(({ clientId }) => clientId)).size,
        ...tally(copies),
      }))
      .sort((a, b) => a.surveyName.localeCompare(b.surveyName)),
    clients: clients.sort((a, b) => (a.rate ?? 101) - (b.rate ?? 101)),
  };
}
