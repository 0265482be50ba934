/*
 * Turns the survey answers stored for one client into trends, completion rates and insights within
 * one company. computeSurveyMetrics reads the subject first, because its today and now fix the
 * windows of the later reads. The answers go through computeTrends, while readSurveys gathers what
 * clientSurveyRates needs. Trends, rates and the recently measured metrics then meet in
 * computeInsights.
 */
import { clientCalendar, isJudged } from '@shared/contracts/client-calendar';
import { withUnjudgedDays } from '@shared/contracts/day-overrides';
import { addDays } from '@shared/days/civil-day';
import { type ClientSurveySources, clientSurveyRates } from '@shared/surveys/client-surveys';
import type { SurveyMetricsResult } from '@shared/surveys/survey-metrics';
import type { Where } from '../../persistence/reader/query';
import type { JobReads } from '../job-reads';
import { idsOf, readContracts, readSubject, type Subject } from './consistency-rows';
import { progressEntriesOf } from './progress-entries';
import { computeInsights, computeTrends, STALE_AFTER_DAYS } from './survey-trends';
import { daysBefore, isoInstant, windowDaysOf } from './time-spans';

async function readSurveys(
  reads: JobReads,
  subject: Subject,
  companyId: string,
  since: string,
): Promise<ClientSurveySources & { readonly isCoached: boolean }> {
  const { clientId, today, timeZone: timezone } = subject;
  const own = await readContracts(reads, subject);
  const contracts = idsOf(own);
  const surveysWhere = (where: Where<'surveys'>) =>
    reads.rows('surveys', { company_id: companyId, ...where }, { withPast: true });
  // The second read takes only surveys without a contract that the client created, so it can't
  // repeat one from the first.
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
    override_date: { gte: since, lte: today },
  });
  const calendar = clientCalendar(own, subject);
  // Spans the widest window asked for, since the same overrides serve the rates of both periods.
  const overrides = withUnjudgedDays(exceptions, calendar, since, today);
  // Judged for today alone, however long the window is.
  const isCoached = isJudged(calendar, today);
  return { companyId, timezone, today, surveys, completions, overrides, isCoached };
}

/** Answers that were stored as measurements. */
export const answersSince = (since: number) => ({
  measured_at: { gte: isoInstant(since) },
  // A single value: a list would not use the index of the answers.
  source_type: 'survey',
});

/** `ratedDays` are those of the completion rates, where a page shows them for another period. */
export async function computeSurveyMetrics(
  reads: JobReads,
  clientId: string,
  companyId: string,
  rangeDays?: unknown,
  ratedDays = rangeDays,
): Promise<SurveyMetricsResult> {
  // A missing or non-numeric range becomes 90 days, and numbers are held between 1 and 365.
  // Without ratedDays both windows are the same.
  const [days, rated] = [windowDaysOf(rangeDays), windowDaysOf(ratedDays)];
  const subject = await readSubject(reads, clientId, companyId);
  // Today is one of the counted days: 1 gives today itself, 7 the day six days earlier.
  const firstOf = (count: number) => addDays(subject.today, 1 - count);
  const entries = progressEntriesOf(
    await reads.optionalRows('metric_entries', {
      user_id: clientId,
      ...answersSince(daysBefore(subject.now, days)),
    }),
  );
  const metricIds = [...new Set(entries.flatMap(({ metricId }) => metricId ?? []))];
  // computeTrends walks the metrics found here, so answers to a metric of another company end up
  // in no trend.
  const trends = computeTrends(
    entries,
    await reads.rows('progress_metrics', { id: { in: metricIds }, company_id: companyId }),
  );
  // Read once for the longer window; ratesOf then narrows it. With 30 and 90 days, the read starts
  // at the first of the 90.
  const surveys = await readSurveys(reads, subject, companyId, firstOf(Math.max(days, rated)));
  const ratesOf = (count: number) => clientSurveyRates(surveys, firstOf(count), subject.today);
  // These rates match the window of the trends and feed the insights and the last completed date.
  // The listed completion rates are worked out separately for the rated window.
  const rates = ratesOf(days);
  // Whoever stands on a scale every morning need not be asked for the weight.
  const measured = await reads.fields('metric_entries', ['metric_key'], {
    user_id: clientId,
    metric_key: { in: trends.map(({ metricKey }) => metricKey) },
    measured_at: { gte: isoInstant(daysBefore(subject.now, STALE_AFTER_DAYS)) },
  });
  const measuredLately = new Set(measured.map(({ metric_key }) => metric_key));
  const insights = computeInsights(trends, measuredLately, rates, subject);
  return {
    trends,
    completionRates: ratesOf(rated).sort((a, b) => a.surveyName.localeCompare(b.surveyName)),
    lastCompletedDate:
      rates
        .flatMap((rate) => rate.lastCompletedDate ?? [])
        .sort()
        .at(-1) ?? null,
    // Whoever has left is asked for nothing any more.
    insights: insights.filter(({ severity }) => surveys.isCoached || severity !== 'warning'),
  };
}
