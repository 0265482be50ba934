import { HOUR_MS } from '../days/civil-day';
import { instantMs } from '../days/client-day';
import type { ContractAnalytics } from './client-analytics';
import { LOW_ENGAGEMENT_SCORE, type PortfolioAlert } from './portfolio-metrics';

export const STALE_HOURS = 48;
export const ENDING_DAYS = 30;

/** What is known of a client when an alert may name them. */
export interface AlertFacts {
  readonly engagementScore: number;
  /** Without data the score is 0. */
  readonly hasScore: boolean;
  readonly isNewAccount: boolean;
  readonly contractStatus: ContractAnalytics['status'];
  readonly contractDaysRemaining?: number | undefined;
  readonly lastHealthSyncAt: string | null;
}

export const ALERT_RULES: Readonly<
  Record<PortfolioAlert['type'], (client: AlertFacts, now: number) => boolean>
> = {
  'health-sync-stale': ({ contractStatus, lastHealthSyncAt }, now) =>
    contractStatus === 'active' &&
    now - (instantMs(lastHealthSyncAt) ?? now) > STALE_HOURS * HOUR_MS,
  // Also of a contract that is over, since the client may still renew it.
  'contract-ending': ({ contractDaysRemaining }) =>
    (contractDaysRemaining ?? Infinity) < ENDING_DAYS,
  // Nobody expects anything of a client who has left, or has only just begun.
  'low-engagement': ({ contractStatus, engagementScore, hasScore, isNewAccount }) =>
    contractStatus === 'active' &&
    engagementScore < LOW_ENGAGEMENT_SCORE &&
    (hasScore || !isNewAccount),
};

/** The alerts that name the client. */
export const alertsNaming = (client: AlertFacts, now: number): string[] =>
  Object.entries(ALERT_RULES).flatMap(([type, names]) => (names(client, now) ? type : []));
