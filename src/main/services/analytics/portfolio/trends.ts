import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { mean, percentOf } from '@shared/core/numbers';
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { overlap } from '@shared/days/day-term';
import type { PortfolioMember } from './portfolio-member';

const WEEKS = 12;

/** Tells who was a client in the seven days from that one on. A company's past has fewer of them. */
function clientInWeek(from: string) {
  const week = { from, to: addDays(from, 6) };
  return ({ terms }: PortfolioMember) => terms.some((term) => overlap(term, week));
}

/** Oldest first. A week in which nobody has a score is there, too. */
function scoresByWeek(members: readonly PortfolioMember[]) {
  const weeks = new Map<string, { total: number; scored: number }>();
  for (const { weeklyScores } of members) {
    for (const [week, score] of Object.entries(weeklyScores).slice(-WEEKS)) {
      const tally = weeks.get(week) ?? { total: 0, scored: 0 };
      weeks.set(week, tally);
      if (score === null) continue;
      tally.total += score;
      tally.scored += 1;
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
  const adherence = mean(members.flatMap(({ summary }) => summary.metrics.workoutAdherence || []));
  return {
    engagementTrend: weeks
      .filter(({ scored }) => scored > 0)
      .map(({ date, total, scored }) => ({ date, value: Math.round(total / scored) })),
    // Adherence has no history: today's value is repeated at weekly dates, as far as there were clients.
    adherenceTrend:
      adherence === null
        ? []
        : Array.from({ length: WEEKS }, (_, index) =>
            new Date(now - (WEEKS - 1 - index) * 7 * DAY_MS).toISOString(),
          )
            .filter((date) => members.some(clientInWeek(addDays(date.slice(0, 10), -6))))
            .map((date) => ({ date, value: Math.round(adherence) })),
    retentionRate: weeks.flatMap(({ date }) => {
      const clients = members.filter(clientInWeek(date.slice(0, 10)));
      const active = clients.filter(({ weeklyScores }) => (weeklyScores[date] ?? 0) > 0);
      const value = percentOf(active.length, clients.length);
      return value === null ? [] : { date, value };
    }),
  };
}
