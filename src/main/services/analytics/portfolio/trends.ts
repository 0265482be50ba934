import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { mean, percentOf } from '@shared/core/numbers';
import { DAY_MS } from '@shared/days/civil-day';
import type { PortfolioMember } from './portfolio-member';

const WEEKS = 12;

/** Oldest first. A week in which nobody has a score is there, too. */
function scoresByWeek(members: readonly PortfolioMember[]) {
  const weeks = new Map<string, number[]>();
  for (const { engagement } of members) {
    for (const { week, score } of engagement.weeklyScores.slice(-WEEKS)) {
      const scores = weeks.get(week) ?? [];
      if (score !== null) scores.push(score);
      weeks.set(week, scores);
    }
  }
  return [...weeks]
    .map(([date, scores]) => ({ date, scores }))
    .sort((a, b) => a.date.localeCompare(b.date));
}

export function computePortfolioTrends(
  members: readonly PortfolioMember[],
  now: number,
): PortfolioMetrics['trends'] {
  const weeks = scoresByWeek(members);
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
