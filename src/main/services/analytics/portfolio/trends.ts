import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { mean, percentOf } from '@shared/core/numbers';
import { DAY_MS } from '@shared/days/civil-day';
import type { PortfolioMember } from './portfolio-member';

const WEEKS = 12;

/** Oldest first. A week in which nobody has a score is there, too. */
function scoresByWeek(members: readonly PortfolioMember[]) {
  const weeks = new Map<string, { total: number; scored: number; positive: number }>();
  for (const { weeklyScores } of members) {
    for (const [week, score] of Object.entries(weeklyScores).slice(-WEEKS)) {
      const tally = weeks.get(week) ?? { total: 0, scored: 0, positive: 0 };
      weeks.set(week, tally);
      if (score === null) continue;
      tally.total += score;
      tally.scored += 1;
      if (score > 0) tally.positive += 1;
    }
  }
  return [...weeks]
    .map(([date, tally]) => ({ date, ...tally }))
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
    engagementTrend: weeks
      .filter(({ scored }) => scored > 0)
      .map(({ date, total, scored }) => ({ date, value: Math.round(total / scored) })),
    // Adherence has no history: today's value is repeated at weekly dates.
    adherenceTrend:
      adherence === null
        ? []
        : Array.from({ length: WEEKS }, (_, index) => ({
            date: new Date(now - (WEEKS - 1 - index) * 7 * DAY_MS).toISOString(),
            value: Math.round(adherence),
          })),
    retentionRate: weeks.map(({ date, positive }) => ({
      date,
      value: percentOf(positive, members.length) ?? 0,
    })),
  };
}
