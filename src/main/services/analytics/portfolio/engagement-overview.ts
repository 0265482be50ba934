/*
 * Builds the portfolio's engagement report from members who are already loaded, and reads further
 * counts only for the lowest scores under the threshold. Those low scorers sit in a map by id: its
 * keys tell engagementCounts whom to read, and its values supply the workouts, score and plan flag
 * for each row that comes back.
 */
import type { EngagementOverview } from '@shared/analytics/engagement-overview';
import { LOW_ENGAGEMENT_SCORE } from '@shared/analytics/portfolio-metrics';
import { daysBefore, isoInstant } from '../client/time-spans';
import type { JobReads } from '../job-reads';
import { engagementCounts } from '../rollups/engagement-counts';
import { type PortfolioMember, scoredMembers } from './portfolio-member';

const DAYS = 30;
const MOST_LISTED = 10;

export async function engagementOverview(
  members: readonly PortfolioMember[],
  reads: JobReads,
): Promise<EngagementOverview> {
  const scored = scoredMembers(members).map(({ summary }) => summary);
  // The filter hands sort a fresh array, so the scores returned below keep the order of the
  // members.
  const lowest = new Map(
    scored
      .filter(({ engagementScore }) => engagementScore < LOW_ENGAGEMENT_SCORE)
      .sort((a, b) => a.engagementScore - b.engagementScore)
      .slice(0, MOST_LISTED)
      .map((summary) => [summary.id, summary]),
  );
  const { clients } = await engagementCounts({
    since: isoInstant(daysBefore(reads.now(), DAYS)),
    clientIds: [...lowest.keys()],
    // The portfolio has counted the sessions, and only the completed ones.
    clientOfContract: new Map(),
    read: reads.sliced,
  });
  return {
    totalClients: members.filter(({ contractStatus }) => contractStatus === 'active').length,
    scores: scored.map(({ engagementScore }) => engagementScore),
    lowest: clients.map((counts) => {
      // Matched by id, so the result doesn't depend on the order in which engagementCounts returns
      // its rows.
      const client = lowest.get(counts.clientId);
      return {
        ...counts,
        workouts: client?.quickStats.workouts30d ?? 0,
        score: client?.engagementScore ?? 0,
        hasWorkoutPlan: client?.activePlans.workout === true,
      };
    }),
  };
}
