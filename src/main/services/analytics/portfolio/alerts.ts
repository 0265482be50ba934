/** What a portfolio points its reader to. The windows word each by its key and parameters. */
import {
  HIGH_ENGAGEMENT_SCORE,
  LOW_ENGAGEMENT_SCORE,
  type Opportunity,
  type PortfolioAlert,
} from '@shared/analytics/portfolio-metrics';
import { HOUR_MS } from '@shared/days/civil-day';
import { instantMs } from '@shared/days/client-day';
import type { PortfolioMember } from './portfolio-member';

const STALE_HOURS = 48;
const ENDING_DAYS = 30;
const MANY_RECORDS = 3;

interface AlertRule extends Pick<PortfolioAlert, 'type' | 'key'> {
  readonly threshold: PortfolioAlert['params'];
  readonly applies: (member: PortfolioMember, now: number) => boolean;
  readonly severity: (count: number) => PortfolioAlert['severity'];
}

const ALERT_RULES: readonly AlertRule[] = [
  {
    type: 'health-sync-stale',
    key: 'healthSyncStale',
    threshold: { hours: STALE_HOURS },
    applies: ({ lastHealthSyncAt }, now) =>
      now - (instantMs(lastHealthSyncAt) ?? now) > STALE_HOURS * HOUR_MS,
    severity: (count) => (count >= 3 ? 'high' : 'medium'),
  },
  {
    type: 'contract-ending',
    key: 'contractsEnding',
    threshold: { days: ENDING_DAYS },
    applies: ({ summary }) => (summary.contractDaysRemaining ?? Infinity) < ENDING_DAYS,
    severity: () => 'medium',
  },
  {
    type: 'low-engagement',
    key: 'lowEngagement',
    threshold: { score: LOW_ENGAGEMENT_SCORE },
    applies: ({ summary }) => summary.engagementScore < LOW_ENGAGEMENT_SCORE,
    severity: () => 'critical',
  },
];

export const generatePortfolioAlerts = (
  members: readonly PortfolioMember[],
  now: number,
): PortfolioAlert[] =>
  ALERT_RULES.flatMap(({ type, key, threshold, applies, severity }) => {
    const clients = members.filter((member) => applies(member, now)).map((m) => m.summary.id);
    const count = clients.length;
    if (count === 0) return [];
    const params = { count, ...threshold };
    const createdDate = new Date(now).toISOString();
    return { type, severity: severity(count), key, params, clients, count, createdDate };
  });

export function findOpportunities(members: readonly PortfolioMember[]): Opportunity[] {
  const clients = members
    .map(({ summary }) => summary)
    .filter((c) => c.engagementScore >= HIGH_ENGAGEMENT_SCORE && c.quickStats.prs30d > MANY_RECORDS)
    .map(({ id }) => id);
  if (clients.length === 0) return [];
  const params = { count: clients.length, score: HIGH_ENGAGEMENT_SCORE, prs: MANY_RECORDS };
  return [
    { type: 'advanced-programming', key: 'advancedProgramming', params, clients, priority: 2 },
  ];
}
