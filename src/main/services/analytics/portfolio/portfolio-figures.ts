import { engagementScoreBands, type PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { RIVEREZU_GRACE_DAYS } from '@shared/analytics/riverezu';
import { mean, percentOf, roundTo, sum } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { findOpportunities, generatePortfolioAlerts } from './alerts';
import { type PortfolioMember, scoredMembers } from './portfolio-member';
import { computePortfolioTrends } from './trends';
import { hadBegun, turnover } from './turnover';

const COMPARED_WEEKS_AGO = 4;

function segments(members: readonly PortfolioMember[]): PortfolioMetrics['clientSegments'] {
  const ranked = members
    .map(({ summary }) => summary)
    .sort((a, b) => b.engagementScore - a.engagementScore);
  const bands = engagementScoreBands().map((band) => {
    const clients = ranked.filter(
      (c) => c.engagementScore >= band.from && c.engagementScore < band.to + 1,
    );
    return { band, count: clients.length, clients };
  });
  return { bands };
}

const meanScore = (members: readonly PortfolioMember[]): number | null =>
  mean(members.map(({ summary }) => summary.engagementScore));

/** How the score of a week compares with today's, over those who have both and weren't new then. */
function shareOfToday(members: readonly PortfolioMember[], week: string | undefined) {
  if (!week) return null;
  const known = addDays(week.slice(0, 10), -RIVEREZU_GRACE_DAYS);
  const both = members.filter(
    ({ terms, weeklyScores }) => hadBegun(terms, known) && typeof weeklyScores[week] === 'number',
  );
  const then = mean(both.flatMap(({ weeklyScores }) => weeklyScores[week] ?? []));
  const now = meanScore(both);
  return then !== null && now ? then / now : null;
}

/**
 * A mean leaves out the clients who give it no basis; only active ones can be overlooked. With
 * thousands of members each step takes a while, so `rest` is awaited between them.
 */
export async function portfolioFigures(
  members: readonly PortfolioMember[],
  now: number,
  rest: () => Promise<unknown> = async () => {},
): Promise<PortfolioMetrics> {
  const today = todayLocalKey(new Date(now));
  // Whoever is only being prepared is no client yet, and can't have a score.
  const begun = members.filter(({ hasBegun }) => hasBegun);
  const total = (of: (member: PortfolioMember) => number) => sum(begun.map(of));
  const active = members.filter(({ contractStatus }) => contractStatus === 'active');
  const scored = scoredMembers(members);
  const avgEngagementScore = roundTo(meanScore(scored) ?? 0);
  const notContactedFor = (days: number) => {
    const since = addDays(today, -days);
    return active.filter(
      ({ daysSinceContact, terms }) =>
        (daysSinceContact ?? Infinity) >= days && hadBegun(terms, since),
    ).length;
  };
  const trends = computePortfolioTrends(begun, now);
  await rest();
  const clientSegments = segments(begun);
  await rest();
  const comingAndGoing = turnover(
    members.map(({ terms }) => terms),
    today,
  );
  await rest();
  const alerts = generatePortfolioAlerts(members, now);
  await rest();
  const before = shareOfToday(scored, trends.engagementTrend.at(-1 - COMPARED_WEEKS_AGO)?.date);
  // Of everybody, like the server's rollup beside them: a goal may be set before the contract begins.
  const totalGoals = sum(members.map(({ goals }) => goals.total));
  return {
    lastUpdated: new Date(now).toISOString(),
    overview: {
      totalClients: begun.length,
      activeClients: active.length,
      ...comingAndGoing,
      scoredClients: scored.length,
      avgEngagementScore,
      ...(before !== null && { prevAvgEngagementScore: avgEngagementScore * before }),
    },
    trends,
    clientSegments,
    performance: {
      workouts: {
        totalSessions: total(({ totalSessions }) => totalSessions),
        totalSessions30d: total(({ summary }) => summary.quickStats.workouts30d),
        // Whoever has broken off every session counts, too.
        avgAdherenceRate:
          mean(begun.flatMap(({ summary }) => summary.metrics.workoutAdherence ?? [])) ?? undefined,
        totalPRsLast30d: total(({ summary }) => summary.quickStats.prs30d),
      },
    },
    communication: {
      avgResponseTime: mean(begun.flatMap(({ responseTime }) => responseTime || [])) ?? 0,
      totalNotesLast30d: total(({ notes30d }) => notes30d),
      clientsNotContacted7d: notContactedFor(7),
      clientsNotContacted14d: notContactedFor(14),
    },
    goals: {
      totalGoals,
      completionRate: percentOf(sum(members.map(({ goals }) => goals.completed)), totalGoals) ?? 0,
      goalsAtRisk: sum(active.map(({ goals }) => goals.atRisk)),
      clientsWithoutGoals: active.filter(({ goals }) => goals.total === 0).length,
    },
    alerts,
    opportunities: findOpportunities(members),
  };
}
