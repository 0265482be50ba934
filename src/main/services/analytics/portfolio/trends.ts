import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { mean, percentOf } from '@shared/core/numbers';
import { addDays, DAY_MS, earlierDay } from '@shared/days/civil-day';
import { overlap } from '@shared/days/day-term';
import { todayLocalKey } from '@shared/text/format-date';
import type { PortfolioMember } from './portfolio-member';

const WEEKS = 12;

/**
 * The score of each client of a week, oldest week first. Who only begins later in it isn't one yet. A
 * week in which nobody has a score is there, too.
 */
function scoresByWeek(members: readonly PortfolioMember[], today: string) {
  const dates = new Set(
    members.flatMap(({ weeklyScores }) => Object.keys(weeklyScores).slice(-WEEKS)),
  );
  return [...dates].sort().map((date) => {
    const from = date.slice(0, 10);
    const week = { from, to: earlierDay(addDays(from, 6), today) };
    const clients = members.filter(({ terms }) => terms.some((term) => overlap(term, week)));
    return { date, scores: clients.map(({ weeklyScores }) => weeklyScores[date] ?? null) };
  });
}

export function computePortfolioTrends(
  members: readonly PortfolioMember[],
  now: number,
): PortfolioMetrics['trends'] {
  const today = todayLocalKey(new Date(now));
  const weeks = scoresByWeek(members, today);
  const adherence = mean(members.flatMap(({ summary }) => summary.metrics.workoutAdherence || []));
  return {
    engagementTrend: weeks.flatMap(({ date, scores }) => {
      const value = mean(scores.filter((score) => score !== null));
      return value === null ? [] : { date, value: Math.round(value) };
    }),
    // Today's value, repeated at weekly dates. It is no history, so no screen draws it as one.
    adherenceTrend:
      adherence === null
        ? []
        : Array.from({ length: WEEKS }, (_, index) => ({
            date: new Date(now - (WEEKS - 1 - index) * 7 * DAY_MS).toISOString(),
            value: Math.round(adherence),
          })),
    retentionRate: weeks.flatMap(({ date, scores }) => {
      const value = percentOf(scores.filter(Boolean).length, scores.length);
      return value === null ? [] : { date, value };
    }),
  };
}
