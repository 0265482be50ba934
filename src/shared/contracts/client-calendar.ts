/**
 * A client's calendar: everything asks here which day it is for a client, and on which days the client
 * is judged. Plans belong to the client and go on without a contract.
 */
import { eachDay } from '../days/civil-day';
import type { ClientDay, Instant } from '../days/client-day';
import { coversDay } from '../days/day-term';
import { unknownDays } from '../days/unknown-days';
import { type ContractFields, type ContractTerms, contractTerms } from './contract-life';

export interface ClientCalendar extends ClientDay {
  /** Of the client's contracts. Where none is known, the client may be coached on any day. */
  readonly terms: ContractTerms;
  /** What the client did on these is still on the server. */
  readonly unknownDays: readonly string[];
}

/** `fetchedAt` is when the client's records last came; without it they are all there. */
export function clientCalendar(
  contracts: readonly ContractFields[],
  { today, timeZone }: ClientDay,
  fetchedAt?: Instant,
): ClientCalendar {
  return {
    today,
    timeZone,
    terms: contractTerms(contracts, today),
    unknownDays: unknownDays(fetchedAt, today, timeZone),
  };
}

type Judged = Pick<ClientCalendar, 'terms' | 'unknownDays'>;

export const isCoached = ({ terms }: Pick<Judged, 'terms'>, day: string): boolean =>
  terms.size === 0 || [...terms.values()].some((term) => coversDay(term, day));

/** Nobody has missed anything on a day without a contract, or on one that isn't known here. */
export const isJudged = (calendar: Judged, day: string): boolean =>
  !calendar.unknownDays.includes(day) && isCoached(calendar, day);

export const unjudgedDays = (calendar: Judged, from: string, to: string): string[] =>
  eachDay(from, to).filter((day) => !isJudged(calendar, day));
