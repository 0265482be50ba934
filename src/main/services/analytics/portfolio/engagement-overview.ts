import type { EngagementOverview } from '@shared/analytics/engagement-overview';
import { LOW_ENGAGEMENT_SCORE } from '@shared/analytics/portfolio-metrics';
import { daysBefore, isoInstant } from '../client/time-spans';
import type { JobReads } from '../job-reads';
import { engagementCounts } from '../rollups/engagement-counts';
import type { Contract } from './portfolio-clients';
import { type PortfolioMember, scoredMembers } from './portfolio-member';

const DAYS = 30;
const MOST_LISTED = 10;

export async function engagementOverview(
  members: readonly PortfolioMember[],
  contracts: readonly Contract[],
  reads: JobReads,
): Promise<EngagementOverview> {
  const scored = scoredMembers(members).map(({ summary }) => summary);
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
    clientOfContract: new Map(
      contracts.flatMap(({ id, client_id }) =>
        client_id && lowest.has(client_id) ? [[id, client_id]] : [],
      ),
    ),
    read: reads.sliced,
  });
  return {
    totalClients: members.filter(({ contractStatus }) => contractStatus === 'active').length,
    scores: scored.map(({ engagementScore }) => engagementScore),
    lowest: clients.map((counts) => {
      const client = lowest.get(counts.clientId);
      // The completed ones, as in the portfolio: the counts hold every session that was started.
      const workouts = client?.quickStats.workouts30d ?? 0;
      return { ...counts, workouts, score: client?.engagementScore ?? 0 };
    }),
  };
}
