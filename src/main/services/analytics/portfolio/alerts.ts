/** What a portfolio points its reader to. The windows word each by its key and parameters. */
import { ALERT_RULES, ENDING_DAYS, STALE_HOURS } from '@shared/analytics/client-alerts';
import {
  HIGH_ENGAGEMENT_SCORE,
  LOW_ENGAGEMENT_SCORE,
  type Opportunity,
  type PortfolioAlert,
} from '@shared/analytics/portfolio-metrics';
import type { PortfolioMember } from './portfolio-member';

const MANY_RECORDS = 3;

interface AlertKind extends Pick<PortfolioAlert, 'type' | 'key'> {
  /**
   * Spread into the alert's params beside the count, so that the wording can name the limit: three
   * clients with a stale sync give a count of 3 and the hours of STALE_HOURS.
   */
  readonly threshold: PortfolioAlert['params'];
  readonly severity: (count: number) => PortfolioAlert['severity'];
}

const ALERTS: readonly AlertKind[] = [
  {
    type: 'health-sync-stale',
    key: 'healthSyncStale',
    threshold: { hours: STALE_HOURS },
    severity: (count) => (count >= 3 ? 'high' : 'medium'),
  },
  {
    type: 'contract-ending',
    key: 'contractsEnding',
    threshold: { days: ENDING_DAYS },
    severity: () => 'medium',
  },
  {
    type: 'low-engagement',
    key: 'lowEngagement',
    threshold: { score: LOW_ENGAGEMENT_SCORE },
    severity: () => 'critical',
  },
];

/**
 * Gives at most one alert for each kind, in the order of ALERTS, and none for a kind without
 * clients. A client can be listed under several kinds. Two clients with a stale sync make a medium
 * alert, three a high one.
 */
export const generatePortfolioAlerts = (
  members: readonly PortfolioMember[],
  now: number,
): PortfolioAlert[] =>
  ALERTS.flatMap(({ type, key, threshold, severity }) => {
    // The type also picks the rule that tests the members, so a new kind needs an entry of the
    // same name in ALERT_RULES.
    const clients = members
      .filter((member) => ALERT_RULES[type](member, now))
      .map(({ summary }) => summary.id);
    const count = clients.length;
    if (count === 0) return [];
    const params = { count, ...threshold };
    const createdDate = new Date(now).toISOString();
    return { type, severity: severity(count), key, params, clients, count, createdDate };
  });

export function findOpportunities(members: readonly PortfolioMember[]): Opportunity[] {
  // The score's bound is inclusive, the one for records is not: a client with 3 in 30 days is left
  // out, one with 4 gets in.
  const clients = members
    .filter(
      ({ contractStatus, isNewAccount, summary }) =>
        contractStatus === 'active' &&
        !isNewAccount &&
        summary.engagementScore >= HIGH_ENGAGEMENT_SCORE &&
        summary.quickStats.prs30d > MANY_RECORDS,
    )
    .map(({ summary }) => summary.id);
  if (clients.length === 0) return [];
  const params = { count: clients.length, score: HIGH_ENGAGEMENT_SCORE, prs: MANY_RECORDS };
  return [
    { type: 'advanced-programming', key: 'advancedProgramming', params, clients, priority: 2 },
  ];
}
