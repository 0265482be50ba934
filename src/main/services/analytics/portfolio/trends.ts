import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { mean, percentOf } from '@shared/core/numbers';
import { addDays, DAY_MS, earlierDay } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { overlap } from '@shared/days/day-term';
import type { PortfolioMember } from './portfolio-member';

const WEEKS = 12;

/** Tells who was a client in the week of that Monday. Who only begins later in it isn't one yet. */
function clientInWeek(from: string, today: string) {
  const week = { from, to: earlierDay(addDays(from, 6), today) };
  return ({ terms }: PortfolioMember) => terms.some((term) => overlap(term, week));
}

/** Of those who were clients then, oldest first. A week in which nobody has a score is there, too. */
function scoresByWeek(members: readonly PortfolioMember[], today: string) {
  const weeks = new Map<string, { total: number; scored: number }>();
  for (const member of members) {
    for (const [week, score] of Object.entries(member.weeklyScores).slice(-WEEKS)) {
      const tally = weeks.get(week) ?? { total: 0, scored: 0 };
      weeks.set(week, tally);
      if (score === null || !clientInWeek(week.slice(0, 10), today)(member)) continue;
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
  const today = todayInZone(null, now);
  const weeks = scoresByWeek(members, today);
  const adherence = mean(members.flatMap(({ summary }) => summary.metrics.workoutAdherence || []));
  return {
    engagementTrend: weeks
      .filter(({ scored }) => scored > 0)
      .map(({ date, total, scored }) => ({ date, value: Math.round(total / scored) })),
    // Today's value, repeated at weekly dates. It is no history, so no screen draws it as one.
    adherenceTrend:
      adherence === null
        ? []
        : Array.from({ length: WEEKS }, (_, index) => ({
            date: new Date(now - (WEEKS - 1 - index) * 7 * DAY_MS).toISOString(),
            value: Math.round(adherence),
          })),
    retentionRate: weeks.flatMap(({ date }) => {
      const clients = members.filter(clientInWeek(date.slice(0, 10), today));
      const active = clients.filter(({ weeklyScores }) => (weeklyScores[date] ?? 0) > 0);
      const value = percentOf(active.length, clients.length);
      return value === null ? [] : { date, value };
    }),
  };
}
