import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { roundTo } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { type DayTerm, hasEnded, overlap } from '@shared/days/day-term';

/** Whether a client's first contract had begun by that day. */
export const hadBegun = (terms: readonly DayTerm[], day: string): boolean =>
  terms.some(({ from }) => (from ?? day) <= day);

/** Who came and who left in the last 30 days, by the terms of their contracts. A client who renews does neither. */
export function turnover(
  clients: readonly (readonly DayTerm[])[],
  today: string,
): Pick<
  PortfolioMetrics['overview'],
  'newClients30d' | 'clientsIn30d' | 'churnRate' | 'retentionRate'
> {
  const then = addDays(today, -30);
  const month = { from: then, to: today };
  const present = clients.filter((own) => own.some((term) => overlap(term, month)));
  // A follow-up contract that hasn't started yet keeps the client, too.
  const gone = present.filter((own) => own.every((term) => hasEnded(term, today)));
  const churn = present.length && (100 * gone.length) / present.length;
  return {
    newClients30d: clients.filter((own) => hadBegun(own, today) && !hadBegun(own, then)).length,
    clientsIn30d: present.length,
    churnRate: roundTo(churn, 1),
    retentionRate: roundTo(100 - churn),
  };
}
