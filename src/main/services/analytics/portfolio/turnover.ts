import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { roundTo } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { coversDay, type DayTerm, hasEnded } from '@shared/days/day-term';

/** Whether a client's first contract had begun by that day. */
export const hadBegun = (terms: readonly DayTerm[], day: string): boolean =>
  terms.some(({ from }) => (from ?? day) <= day);

/** Who came and who left in the last 30 days, by the terms of their contracts. A client who renews does neither. */
export function turnover(
  clients: readonly (readonly DayTerm[])[],
  today: string,
): Pick<
  PortfolioMetrics['overview'],
  'newClients30d' | 'clients30dAgo' | 'churnRate' | 'retentionRate'
> {
  const then = addDays(today, -30);
  const earlier = clients.filter((own) => own.some((term) => coversDay(term, then)));
  // A follow-up contract that hasn't started yet keeps the client, too.
  const gone = earlier.filter((own) => own.every((term) => hasEnded(term, today)));
  const churn = earlier.length && (100 * gone.length) / earlier.length;
  return {
    newClients30d: clients.filter((own) => hadBegun(own, today) && !hadBegun(own, then)).length,
    clients30dAgo: earlier.length,
    churnRate: roundTo(churn, 1),
    retentionRate: roundTo(100 - churn),
  };
}
