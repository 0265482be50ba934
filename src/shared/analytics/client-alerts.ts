import { HOUR_MS } from '../days/civil-day';
import { instantMs } from '../days/client-day';
import type { ClientAnalytics, ContractAnalytics } from './client-analytics';
import { LOW_ENGAGEMENT_SCORE, type PortfolioAlert } from './portfolio-metrics';

export const STALE_HOURS = 48;
export const ENDING_DAYS = 30;

/** What must be known of a client to tell which alerts name them. */
export interface AlertFacts {
  readonly engagementScore: number;
  /** Whether a low score can be held against the client, of whom nobody expects much at first. */
  readonly isGraded: boolean;
  readonly contractStatus: ContractAnalytics['status'];
  readonly hasOpenContract: boolean;
  readonly contractDaysRemaining?: number | undefined;
  readonly lastHealthSyncAt: string | null;
}

export const alertFacts = (
  client: Pick<ClientAnalytics, 'engagement' | 'contract' | 'lastHealthSyncAt'>,
): AlertFacts => ({
  engagementScore: client.engagement.score,
  isGraded: !client.engagement.isNewAccount && !client.engagement.isExcused,
  contractStatus: client.contract.status,
  hasOpenContract: client.contract.isOpen,
  contractDaysRemaining: client.contract.daysRemaining,
  lastHealthSyncAt: client.lastHealthSyncAt,
});

export const ALERT_RULES: Readonly<
  Record<PortfolioAlert['type'], (client: AlertFacts, now: number) => boolean>
> = {
  'health-sync-stale': ({ contractStatus, lastHealthSyncAt }, now) =>
    contractStatus === 'active' &&
    now - (instantMs(lastHealthSyncAt) ?? now) > STALE_HOURS * HOUR_MS,
  // Also once it has run out, until somebody renews or ends it.
  'contract-ending': ({ hasOpenContract, contractStatus, contractDaysRemaining }) =>
    hasOpenContract &&
    contractStatus !== 'pending' &&
    (contractDaysRemaining ?? Infinity) < ENDING_DAYS,
  'low-engagement': ({ contractStatus, engagementScore, isGraded }) =>
    contractStatus === 'active' && isGraded && engagementScore < LOW_ENGAGEMENT_SCORE,
};

/** The alerts with which the dashboards name a client. */
export function alertsNaming(client: ClientAnalytics): string[] {
  const [facts, now] = [alertFacts(client), Date.parse(client.lastUpdated)];
  return Object.entries(ALERT_RULES).flatMap(([type, names]) => (names(facts, now) ? type : []));
}
