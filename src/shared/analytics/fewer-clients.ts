import type { ClientSummary, PortfolioMetrics } from './portfolio-metrics';

/** How many clients a ranking shows. */
export const LEADERS = 8;

/** How many clients an alert names before somebody wants to see all of them. */
export const NAMED_IN_ALERT = 5;

export type ShownClients = 'none' | 'leaders';

type Contracted = Pick<ClientSummary, 'contractDaysRemaining'>;

export const hasContractEnded = ({ contractDaysRemaining: days }: Contracted): boolean =>
  days !== undefined && days < 0;

/** A company keeps its former clients, who would push the current ones out of a short list. */
export const currentClientsFirst = <Client extends Contracted>(
  clients: readonly Client[],
): Client[] =>
  clients.toSorted((a, b) => Number(hasContractEnded(a)) - Number(hasContractEnded(b)));

function leadersOf(clients: readonly ClientSummary[]): ReadonlySet<ClientSummary> {
  const byRecords = clients.toSorted((a, b) => b.quickStats.prs30d - a.quickStats.prs30d);
  const first = currentClientsFirst(clients);
  return new Set([...first.slice(0, LEADERS), ...byRecords.slice(0, LEADERS)]);
}

/**
 * The portfolio for a page that shows no single clients, or only those with the highest scores and
 * the most records. Thousands of them take most of the time that a reply needs. The bands and alerts
 * keep their counts.
 */
export function withFewerClients(
  portfolio: PortfolioMetrics,
  shown: ShownClients | undefined,
): PortfolioMetrics {
  if (!shown) return portfolio;
  const { bands } = portfolio.clientSegments;
  const kept = shown === 'none' ? new Set() : leadersOf(bands.flatMap(({ clients }) => clients));
  return {
    ...portfolio,
    alerts: portfolio.alerts.map((alert) => ({
      ...alert,
      clients: alert.clients.slice(0, NAMED_IN_ALERT),
    })),
    clientSegments: {
      bands: bands.map((band) => ({
        ...band,
        clients: band.clients.filter((client) => kept.has(client)),
      })),
    },
  };
}
