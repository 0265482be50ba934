/*
 * Picks, ranks and words what the dashboards show of a computed portfolio. Clients are gathered
 * from the bands of the segments and ranked so that those needing help come first. Alerts and
 * opportunities pass through one translation step, unless they already bring their texts, and come
 * out in the same shape.
 */
import { currentClientsFirst, hasContractEnded } from '@shared/analytics/fewer-clients';
import type {
  ClientSummary,
  Opportunity,
  PortfolioAlert,
  PortfolioMetrics,
} from '@shared/analytics/portfolio-metrics';
import type { TFunction } from 'i18next';
import { rankBy, shareOf, shortDays } from '@/lib/figures';
import { formatPercent } from '@/lib/format/numbers';

export const ANALYTICS_ERROR_TITLE_KEY = 'analytics.ownerDashboard.unableToLoadData';

/**
 * The position is the rank, so the order matters. bySeverity puts 'critical' (3) first and a
 * severity that isn't listed (-1) last.
 */
const SEVERITIES: readonly string[] = ['low', 'medium', 'high', 'critical'];

export const clientsOf = ({ clientSegments }: PortfolioMetrics): ClientSummary[] =>
  clientSegments.bands.flatMap(({ clients }) => clients);

/** Who has no score hasn't the lowest one, and who has left keeps theirs for good. */
export const lowestScoreFirst = <
  Client extends Pick<ClientSummary, 'hasScore' | 'engagementScore' | 'contractDaysRemaining'>,
>(
  clients: readonly Client[],
): Client[] =>
  currentClientsFirst(
    rankBy(clients, ({ hasScore, engagementScore }) =>
      hasScore ? -engagementScore : Number.MIN_SAFE_INTEGER,
    ),
  );

/** Those whom the alert names. */
export function needingAttention(portfolio: PortfolioMetrics): ClientSummary[] {
  // Without such an alert the set of ids is empty, and so is the result.
  const alert = portfolio.alerts.find(({ type }) => type === 'low-engagement');
  const ids = new Set(alert?.clients);
  return lowestScoreFirst(clientsOf(portfolio).filter(({ id }) => ids.has(id)));
}

/**
 * Null keeps a client without a score from being shown with the number that the field holds
 * anyway.
 */
export const scoreText = ({ hasScore, engagementScore }: ClientSummary): string =>
  formatPercent(hasScore ? engagementScore : null);

/**
 * A name of nothing but spaces counts as missing, and the email address takes its place.
 */
export const clientLabel = ({ name, email }: ClientSummary): string => name.trim() || email.trim();

export const clientNamesOf = (clients: readonly ClientSummary[]): ReadonlyMap<string, string> =>
  new Map(clients.map((client) => [client.id, clientLabel(client)]));

export const bySeverity = (alerts: readonly PortfolioAlert[]): PortfolioAlert[] =>
  rankBy(alerts, ({ severity }) => SEVERITIES.indexOf(severity));

/**
 * A severity without a translation is shown as it came.
 */
export const severityLabel = (severity: string, t: TFunction): string =>
  t(`analytics.trainerDashboard.severity.${severity}`, { defaultValue: severity });

export const contractText = (client: ClientSummary, t: TFunction): string =>
  hasContractEnded(client)
    ? t('analytics.portfolio.contractEnded')
    : shortDays(client.contractDaysRemaining);

type Wording<Finding extends PortfolioAlert | Opportunity> = Pick<Finding, 'key' | 'params'>;

/** Also the older form of an alert, which brings its texts in place of a key. */
type FindingTexts = Readonly<Record<'title' | 'description' | 'action', string>>;

type WordedOpportunity = Readonly<Record<'title' | 'description' | 'suggestedAction', string>>;

function findingTexts(
  { key, params }: Wording<PortfolioAlert | Opportunity>,
  t: TFunction,
): FindingTexts {
  // `count` is passed on its own as well, since i18next picks the plural form by it. A finding
  // without one is worded for 0.
  const values = { replace: params, count: params.count ?? 0 };
  return {
    title: t(`analytics.portfolio.findings.${key}.title`, values),
    description: t(`analytics.portfolio.findings.${key}.description`, values),
    action: t(`analytics.portfolio.findings.${key}.action`, values),
  };
}

/**
 * The presence of `key` tells the two forms apart, so the older one must not have it.
 */
export const formatPortfolioAlert = (
  alert: Wording<PortfolioAlert> | FindingTexts,
  t: TFunction,
): FindingTexts => ('key' in alert ? findingTexts(alert, t) : alert);

export function formatOpportunity(
  opportunity: Wording<Opportunity> | WordedOpportunity,
  t: TFunction,
): FindingTexts {
  if ('key' in opportunity) return findingTexts(opportunity, t);
  // Renames the one field that differs, so that callers handle both kinds of finding alike.
  const { title, description, suggestedAction: action } = opportunity;
  return { title, description, action };
}

/** The height of each bar in percent of the strip. A bar never vanishes. */
export function sparkHeights(values: readonly number[]): number[] {
  // Zero stays the base line unless a value is negative: for -10 and 30 the floor is -10 and the
  // span 40, which gives heights of 5 and 100.
  const floor = Math.min(0, ...values);
  // At least 1, so a strip of zeros doesn't divide by zero. A strip of values below 1 therefore
  // doesn't reach the top: 0.5 alone gives 50.
  const span = Math.max(1, ...values) - floor;
  return values.map((value) => Math.max(5, shareOf(value - floor, span)));
}
