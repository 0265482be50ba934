/*
 * Reads contracts from the local mirror: one client's as a sorted list, and a company's as a
 * summary that is reckoned from today's local day.
 */
import type { ContractSummary } from '@shared/bridge/members/contracts';
import { latestFirst } from '@shared/contracts/contract-life';
import { todayLocalKey } from '@shared/text/format-date';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { summarizeContracts } from './contract-summary';

/** The latest start first; contracts without one come last. */
export const getClientContracts = (client_id: string, company_id: string) =>
  mirrorReader.rows('client_contracts', { where: { client_id, company_id } }).sort(latestFirst);

/**
 * Covers the contracts of all the company's clients; `summarizeContracts` does the counting and
 * reads nothing itself.
 */
export async function getContractSummary(company_id: string): Promise<ContractSummary> {
  const contracts = await mirrorReader.collect('client_contracts', { where: { company_id } });
  return summarizeContracts(company_id, contracts, todayLocalKey());
}
