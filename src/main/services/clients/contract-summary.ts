/*
 * Reduces a company's contract rows to counts and latest dates, measured against a day that the
 * caller passes in, so the same input gives the same summary.
 */
import type { ContractSummary } from '@shared/bridge/members/contracts';
import { countEach } from '@shared/core/count-each';
import { dateOnly, toDayKey } from '@shared/days/civil-day';
import { expiringSoon } from '@shared/people/admin-overview';
import type { RowFields } from '@shared/sdk/table-row';

type Contract = RowFields<'client_contracts', 'status' | 'start_date' | 'end_date'>;

/**
 * Drops missing and unusable dates and returns the winner as it was stored, or undefined if none
 * is left.
 */
const latest = (dates: readonly (string | null | undefined)[]): string | undefined =>
  dates
    .flatMap((date) => (date && toDayKey(date) ? [date] : []))
    .sort((a, b) => Date.parse(b) - Date.parse(a))[0];

/** A contract is still current on its last day. */
export function summarizeContracts(
  companyId: string,
  contracts: readonly Contract[],
  today: string,
): ContractSummary {
  // Cut to the day so that the text comparison below holds: an end of 2026-06-15T00:00:00Z becomes
  // 2026-06-15, which is not before that same day.
  const activeEnds = contracts
    .filter(({ status }) => status === 'active')
    .flatMap(({ end_date }) => dateOnly(end_date) ?? []);
  const latestStartDate = latest(contracts.map(({ start_date }) => start_date));
  const latestEndDate = latest(contracts.map(({ end_date }) => end_date));
  // A missing status is counted as `unknown`, and a latest date that does not exist leaves its key
  // out altogether.
  return {
    companyId,
    totalContracts: contracts.length,
    byStatus: Object.fromEntries(countEach(contracts.map(({ status }) => status || 'unknown'))),
    expiringSoon: contracts.filter(expiringSoon(today)).length,
    expired: activeEnds.filter((end) => end < today).length,
    ...(latestStartDate && { latestStartDate }),
    ...(latestEndDate && { latestEndDate }),
  };
}
