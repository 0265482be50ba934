import { clientCalendar } from '@shared/contracts/client-calendar';
import { addDays } from '@shared/days/civil-day';
import { type ClientSurveyRate, clientSurveyRates } from '@shared/surveys/client-surveys';
import type { SurveyMetricsResult } from '@shared/surveys/survey-metrics';
import { withUnjudgedDays } from '@shared/training/day-overrides';
import type { Where } from '../../persistence/reader/query';
import type { JobReads } from '../job-reads';
import { idsOf, readContracts, readSubject, type Subject } from './consistency-rows';
import { progressEntriesOf } from './progress-entries';
import { computeInsights, computeTrends, STALE_AFTER_DAYS } from './survey-trends';
import { daysBefore, isoInstant, windowDaysOf } from './time-spans';

/** Of the client's questionnaires that expected an answer in the last days, today included. */
async function completionRates(
  reads: JobReads,
  subject: Subject,
  companyId: string,
  days: number,
): Promise<ClientSurveyRate[]> {
  const { clientId, today, timeZone: timezone } = subject;
  const window = { gte: addDays(today, 1 - days), lte: today };
  const own = await readContracts(reads, subject);
  const contracts = idsOf(own);
  const surveysWhere = (where: Where<'surveys'>) =>
    reads.rows('surveys', { company_id: companyId, ...where }, { withPast: true });
  const surveys = [
    ...(await surveysWhere({ client_contract_id: contracts })),
    ...(await surveysWhere({ client_contract_id: null, created_by: clientId })),
  ];
  const completions = await reads.rows('survey_completions', {
    user_id: clientId,
    anyOf: [{ company_id: companyId }, { company_id: null }],
  });
  const exceptions = await reads.rows('day_overrides', {
    user_id: clientId,
    override_date: window,
  });
  const calendar = clientCalendar(own, subject);
  const overrides = withUnjudgedDays(exceptions, calendar, window.gte, today);
  const sources = { companyId, timezone, surveys, completions, overrides };
  return clientSurveyRates(sources, window.gte, today).sort((a, b) =>
    a.surveyName.localeCompare(b.surveyName),
  );
}

/** Answers that were stored as measurements. */
export const answersSince = (since: number) => ({
  measured_at: { gte: isoInstant(since) },
  // A single value: a list would not use the index of the answers.
  source_type: 'survey',
});

export async function computeSurveyMetrics(
  reads: JobReads,
  clientId: string,
  companyId: string,
  rangeDays?: unknown,
): Promise<SurveyMetricsResult> {
  const days = windowDaysOf(rangeDays);
  const subject = await readSubject(reads, clientId, companyId);
  const entries = progressEntriesOf(
    await reads.optionalRows('metric_entries', {
      user_id: clientId,
      ...answersSince(daysBefore(subject.now, days)),
    }),
  );
  const metricIds = [...new Set(entries.flatMap(({ metricId }) => metricId ?? []))];
  const trends = computeTrends(
    entries,
    await reads.rows('progress_metrics', { id: { in: metricIds }, company_id: companyId }),
  );
  const rates = await completionRates(reads, subject, companyId, days);
  // Whoever stands on a scale every morning need not be asked for the weight.
  const measured = await reads.fields('metric_entries', ['metric_key'], {
    user_id: clientId,
    metric_key: { in: trends.map(({ metricKey }) => metricKey) },
    measured_at: { gte: isoInstant(daysBefore(subject.now, STALE_AFTER_DAYS)) },
  });
  const measuredLately = new Set(measured.map(({ metric_key }) => metric_key));
  const insights = computeInsights(trends, measuredLately, rates, subject.now, subject);
  return { trends, completionRates: rates, insights };
}
