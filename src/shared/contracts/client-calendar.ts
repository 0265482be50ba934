/** The days on which a client is judged. Plans belong to the client and go on without a contract. */

import { eachDay } from '../days/civil-day';
import { coversDay } from '../days/day-term';
import type { ContractTerms } from './contract-life';

export interface ClientCalendar {
  /** Of the client's contracts. Where none is known, the client may be coached on any day. */
  readonly terms: ContractTerms;
  /** What the client did on these is still on the server. */
  readonly unknownDays: readonly string[];
}

/** Nobody has missed anything on a day without a contract, or on one that isn't known here. */
export const isJudged = ({ terms, unknownDays }: ClientCalendar, day: string): boolean =>
  !unknownDays.includes(day) &&
  (terms.size === 0 || [...terms.values()].some((term) => coversDay(term, day)));

export const unjudgedDays = (calendar: ClientCalendar, from: string, to: string): string[] =>
  eachDay(from, to).filter((day) => !isJudged(calendar, day));
