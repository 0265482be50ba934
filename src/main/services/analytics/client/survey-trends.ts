/** What the answers to questionnaires show over time, and what stands out in that. */

import { groupBy } from '@shared/core/group-by';
import { mean } from '@shared/core/numbers';
import { daysBetween } from '@shared/days/civil-day';
import type { ClientDay } from '@shared/days/client-day';
import type { TableRow } from '@shared/sdk/table-row';
import type { ClientSurveyRate } from '@shared/surveys/client-surveys';
import type { SurveyInsight, SurveyMetricTrend } from '@shared/surveys/survey-metrics';
import type { ProgressEntry } from './progress-entries';
import { calendarDaysSince, daysBefore, isoInstant } from './time-spans';
import { directionOf } from './trend-direction';

/**
 * With fewer values courseOf reports insufficient data instead of a direction.
 */
const TREND_FROM_POINTS = 3;
/**
 * Shared with computeSurveyMetrics, which looks for recent measurements over the same span. If the
 * two differed, a metric could be called stale despite a value inside the limit.
 */
export const STALE_AFTER_DAYS = 14;
/** Nobody has to be warned of a check-in that was forgotten yesterday. */
const MISSED_AFTER_DAYS = 7;

/** Sets the newer half of the values against the older one. */
function courseOf(values: readonly number[]) {
  // With an odd count the middle value joins the newer half: of 5 values, 2 are older and 3 newer.
  const half = Math.floor(values.length / 2);
  const [older, newer, currentValue] = [
    mean(values.slice(0, half)),
    mean(values.slice(half)),
    values.at(-1) ?? 0,
  ];
  if (values.length < TREND_FROM_POINTS || older === null || newer === null) {
    return { trend: 'insufficient-data', currentValue } as const;
  }
  // The change runs from the older mean to the last value, while the trend compares the two means,
  // so they can disagree. For 4, 6, 8, 5 the means are 5 and 6.5, which is improving, yet the
  // change is 5 - 5 = 0.
  const change = currentValue - older;
  // Dividing by the absolute value keeps the sign of the change: from -4 to -2 is +50 percent. An
  // older mean of 0 has no percentage, so the field is left out.
  return {
    trend: directionOf(newer, older),
    currentValue,
    previousValue: older,
    change,
    ...(older !== 0 && { changePercent: (change / Math.abs(older)) * 100 }),
  };
}

/** `entries` are oldest first. */
export function computeTrends(
  entries: readonly ProgressEntry[],
  metrics: readonly TableRow<'progress_metrics'>[],
): SurveyMetricTrend[] {
  const byMetric = groupBy(entries, ({ metricId }) => metricId);
  return metrics
    .flatMap((metric) => {
      // Answers without a value are dropped, and the rest stay oldest first, which courseOf needs
      // to split them into halves and to find the current one.
      const dataPoints = (byMetric.get(metric.id) ?? []).flatMap(({ at, value }) =>
        value === null ? [] : [{ date: isoInstant(at), value }],
      );
      // Metrics without values give no trend, so each trend has a last data point for the
      // staleness check to read.
      if (!dataPoints.length) return [];
      return {
        metricKey: metric.metric_key ?? metric.id,
        metricName: metric.name ?? '',
        category: metric.category ?? 'other',
        ...(metric.unit && { unit: metric.unit }),
        dataPoints,
        ...courseOf(dataPoints.map(({ value }) => value)),
      };
    })
    .sort(
      (a, b) => a.category.localeCompare(b.category) || a.metricName.localeCompare(b.metricName),
    );
}

const aboutMetric = ({ metricKey, metricName }: SurveyMetricTrend) => ({
  metricKey,
  metricRefs: { metric: { key: metricKey, fallback: metricName } },
});

/** The last answer may lie against the trend, and would then contradict the sentence about it. */
function withChange({
  trend,
  changePercent = 0,
}: SurveyMetricTrend): Pick<SurveyInsight, 'variant' | 'params'> {
  // Only improving and declining trends get here, so the second branch means declining. A missing
  // percentage counts as 0, confirms neither direction and leads to the plain sentence, as does
  // the 0 of 4, 6, 8, 5.
  const confirms = trend === 'improving' ? changePercent > 0 : changePercent < 0;
  return confirms
    ? { variant: 'withChange', params: { change: changePercent.toFixed(1) } }
    : { variant: 'plain', params: {} };
}

/** Warnings first. `measuredLately` holds the metrics of which there are new values from any source. */
export function computeInsights(
  trends: readonly SurveyMetricTrend[],
  measuredLately: ReadonlySet<unknown>,
  rates: readonly ClientSurveyRate[],
  client: ClientDay & { readonly now: number },
): SurveyInsight[] {
  /** Whether a rise is good depends on the question, so neither direction is a warning. */
  const moving = (direction: 'declining' | 'improving') =>
    trends
      .filter(({ trend }) => trend === direction)
      .map(
        (trend): SurveyInsight => ({
          type: `${direction}-trend`,
          severity: 'info',
          key: `${direction}Trend`,
          ...withChange(trend),
          ...aboutMetric(trend),
        }),
      );
  // The order of these parts is the order of the result: stale metrics, missed check-ins, then
  // falls and rises. Staleness is tested in elapsed time, 14 spans of 24 hours, but the count
  // shown is in the client's calendar days.
  return [
    ...trends
      .filter(({ metricKey }) => !measuredLately.has(metricKey))
      .map((trend) => ({ trend, at: Date.parse(trend.dataPoints.at(-1)?.date ?? '') }))
      .filter(({ at }) => at < daysBefore(client.now, STALE_AFTER_DAYS))
      .map(
        ({ trend, at }): SurveyInsight => ({
          type: 'stale-metric',
          severity: 'warning',
          key: 'staleMetric',
          variant: 'plain',
          params: { count: calendarDaysSince(at, client) },
          ...aboutMetric(trend),
        }),
      ),
    ...rates.flatMap(
      ({ surveyId, surveyName: survey, isActive, silentSince }): SurveyInsight | [] => {
        // Without a silentSince the count is 0, which never passes the limit below.
        const count = silentSince ? daysBetween(silentSince, client.today) : 0;
        // Exactly 7 silent days are still tolerated; the warning starts at 8.
        if (!isActive || count <= MISSED_AFTER_DAYS) return [];
        return {
          type: 'missed-checkin',
          severity: 'warning',
          key: 'missedCheckin',
          variant: 'plain',
          params: { survey, count },
          surveyId,
        };
      },
    ),
    ...moving('declining'),
    ...moving('improving'),
  ];
}
