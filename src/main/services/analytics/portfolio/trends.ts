import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { groupBy } from '@shared/core/group-by';
import { mean, percentOf } from '@shared/core/numbers';
import { DAY_MS } from '@shared/days/civil-day';
import type { PortfolioMember } from './portfolio-member';

const WEEKS = 12;

export function computePortfolioTrends(
  members: readonly PortfolioMember[],
  now: number,
): PortfolioMetrics['trends'] {
  const entries = members.flatMap(({ engagement }) => engagement.weeklyScores.slice(-WEEKS));
  const weeks = [...groupBy(entries, ({ week }) => week)]
    .map(([date, ofWeek]) => ({ date, scores: ofWeek.flatMap(({ score }) => score ?? []) }))
    .sort((a, b) => a.date.localeCompare(b.date));
  const adherence = mean(
    members.map(({ summary }) => summary.metrics.workoutAdherence).filter((rate) => rate > 0),
  );
  return {
    engagementTrend: weeks.flatMap(({ date, scores }) => {
      const value = mean(scores);
      return value === null ? [] : { date, value: Math.round(value) };
    }),
    // Adherence has no history: today's value is repeated at weekly dates.
    adherenceTrend:
      adherence === null
        ? []
        : Array.from({ length: WEEKS }, (_, index) => ({
            date: new Date(now - (WEEKS - 1 - index) * 7 * DAY_MS).toISOString(),
            value: Math.round(adherence),
          })),
    retentionRate: weeks.map(({ date, scores }) => ({
      date,
      value: percentOf(scores.filter((score) => score > 0).length, members.length) ?? 0,
    })),
  };
}
