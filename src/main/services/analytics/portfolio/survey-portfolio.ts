/*
 * Finds the clients who have anything to do with surveys, computes the survey figures of one
 * client, and folds such figures into one result for the portfolio. Narrowing the clients comes
 * first, because the computation for each of them reads much more than the check does. The last
 * step reads nothing: it works only on the figures it is given.
 */
import { CLIENT_ANALYTICS_DAYS } from '@shared/analytics/client-analytics';
import { groupBy } from '@shared/core/group-by';
import { percentOf, sum } from '@shared/core/numbers';
import type { ClientSurveyRate } from '@shared/surveys/client-surveys';
import type { SurveyMetricsResult } from '@shared/surveys/survey-metrics';
import type {
  SurveyPortfolioClient,
  SurveyPortfolioResult,
  SurveyTally,
} from '@shared/surveys/survey-portfolio';
import { z } from 'zod';
import { answersSince, computeSurveyMetrics } from '../client/survey-metrics';
import { daysBefore, windowDaysOf } from '../client/time-spans';
import type { JobReads } from '../job-reads';
import { contractsWhere } from './portfolio-clients';

/**
 * The rate comes from the summed counts, so a survey weighs as much as the answers it expects. One
 * of 1 and one of 9 make 2 of 10, which is 20 percent and not the mean of 100 and 11.
 */
function tally(rates: readonly ClientSurveyRate[]): SurveyTally {
  const expected = sum(rates.map((rate) => rate.expected));
  const actual = sum(rates.map((rate) => rate.actual));
  const skipped = sum(rates.map((rate) => rate.skipped));
  return { expected, actual, skipped, rate: percentOf(actual, expected) };
}

const hasWarning = ({ insights }: SurveyPortfolioClient) =>
  insights.some(({ severity }) => severity === 'warning');

export interface ClientSurveys extends Omit<SurveyMetricsResult, 'trends'> {
  readonly clientId: string;
}

const answering = z.object({ user_id: z.string() });

/** Those who have a questionnaire or answered one: of the others there is nothing to compute. */
export async function clientsWithSurveys(
  reads: JobReads,
  clientIds: readonly string[],
  companyId: string,
): Promise<string[]> {
  // The same period as readClientSurveys passes on for the insights, and not the range chosen for
  // the rates.
  const since = daysBefore(reads.now(), CLIENT_ANALYTICS_DAYS);
  const answers = await reads.sliced.over(clientIds, (user_id, reader) =>
    reader.aggregate({
      from: { metric_entries: { user_id, ...answersSince(since) } },
      sql: 'SELECT DISTINCT user_id FROM metric_entries',
      row: answering,
    }),
  );
  const owners = await reads.run((reader) => {
    const surveys = reader.fields('surveys', ['client_contract_id', 'created_by'], {
      where: { company_id: companyId },
    });
    // A survey without a contract adds no id here and can only concern its creator.
    const id = { in: surveys.flatMap(({ client_contract_id }) => client_contract_id ?? []) };
    return [
      ...contractsWhere(reader, { id }).map(({ client_id }) => client_id),
      ...surveys.map(({ created_by }) => created_by),
    ];
  });
  // The surveys are those of the whole company, so the owners may include people outside the given
  // clients. Filtering the given list drops them and keeps the caller's order.
  const concerned = new Set([...answers.map(({ user_id }) => user_id), ...owners]);
  return clientIds.filter((clientId) => concerned.has(clientId));
}

/** What stands out is the same as on the client's own page, whatever period the rates are of. */
export async function readClientSurveys(
  reads: JobReads,
  clientId: string,
  companyId: string,
  rangeDays: number,
): Promise<ClientSurveys> {
  const { trends: _, ...surveys } = await computeSurveyMetrics(
    reads,
    clientId,
    companyId,
    CLIENT_ANALYTICS_DAYS,
    rangeDays,
  );
  return { clientId, ...surveys };
}

/** `all` are those of `totalClients` who have anything to do with questionnaires. */
export function surveyPortfolio(
  all: readonly ClientSurveys[],
  totalClients: number,
  rangeDays: number,
): SurveyPortfolioResult {
  const clients: SurveyPortfolioClient[] = [];
  const rates: (ClientSurveyRate & { readonly clientId: string })[] = [];
  for (const { clientId, completionRates, lastCompletedDate, insights } of all) {
    // A client left out here still counts in totalClients. One with insights but no rates stays,
    // with counts of zero.
    if (completionRates.length + insights.length === 0) continue;
    clients.push({ clientId, ...tally(completionRates), lastCompletedDate, insights });
    // The client's id goes along with each rate, so that copies of a survey can later be counted
    // by client.
    rates.push(...completionRates.map((rate) => ({ ...rate, clientId })));
  }
  // Surveys are merged by name across clients: if one client has two copies of the same name, both
  // enter the sums, but clientCount rises by one. Clients with the lowest rate come first, and a
  // null rate sorts as 101, behind a full 100.
  return {
    rangeDays: windowDaysOf(rangeDays),
    summary: {
      ...tally(rates),
      totalClients,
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
