import type { EngagementOverview } from '@shared/analytics/engagement-overview';
import { LOW_ENGAGEMENT_SCORE } from '@shared/analytics/portfolio-metrics';
import { daysBefore, isoInstant } from '../client/time-spans';
import type { JobReads } from '../job-reads';
import { engagementCounts } from '../rollups/engagement-counts';
import type { Contract } from './portfolio-clients';
import type { PortfolioMember } from './portfolio-member';

const DAYS = 30;
const MOST_LISTED = 10;

export async function engagementOverview(
  members: readonly PortfolioMember[],
  contracts: readonly Contract[],
  reads: JobReads,
): Promise<EngagementOverview> {
  const scored = members
    .filter(({ engagement }) => engagement.hasData)
    .map(({ summary: { id }, engagement: { score } }) => ({ id, score }));
  const lowest = scored
    .filter(({ score }) => score < LOW_ENGAGEMENT_SCORE)
    .sort((a, b) => a.score - b.score)
    .slice(0, MOST_LISTED);
  const scoreOf = new Map(lowest.map(({ id, score }) => [id, score]));
  const { clients } = await engagementCounts({
    since: isoInstant(daysBefore(Date.now(), DAYS)),
    clientIds: [...scoreOf.keys()],
    clientOfContract: new Map(
      contracts.flatMap(({ id, client_id }) =>
        client_id && scoreOf.has(client_id) ? [[id, client_id]] : [],
      ),
    ),
    read: reads.sliced,
  });
  return {
    totalClients: members.length,
    scores: scored.map(({ score }) => score),
    lowest: clients.map((counts) => ({ ...counts, score: scoreOf.get(counts.clientId) ?? 0 })),
  };
}
