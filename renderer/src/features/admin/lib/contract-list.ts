import { CONTRACT_STATUSES } from '@shared/contracts/contract-status';
import { compareText } from '@shared/core/compare-text';
import { isOneOf } from '@shared/core/guards';
import { sortRows } from '@shared/core/sort-rows';
import {
  expiringSoon,
  findMissingCoaching,
  isCoachedBy,
  presentContracts,
} from '@shared/people/admin-overview';
import { coachUserIds } from '@shared/people/coaching-roles';
import type { ListedContract } from '@shared/people/company-coaching';
import { groupTrainersByContract } from '@shared/people/trainer-rosters';
import { containsText } from '@shared/text/contains-text';
import { todayLocalKey } from '@shared/text/format-date';
import { personNameOf } from '@/lib/person-name';
import type { TabParams } from '@/lib/tabs/tab';
import type { CompanyPeople } from './member-list';

/** Some of those after `active` are never stored, but to the user they are the same question. */
export const CONTRACT_FILTERS = [
  'all' as const,
  ...CONTRACT_STATUSES.flatMap((status) =>
    status === 'active' ? ([status, 'expiring', 'expired', 'upcoming', 'paused'] as const) : status,
  ),
];
export type ContractFilter = (typeof CONTRACT_FILTERS)[number];

export const ALL_TRAINERS = '__all__';
export const UNASSIGNED = '__unassigned__';

export interface ContractListRow {
  readonly contract: ListedContract;
  /** Empty while the client's profile is unknown. */
  readonly clientName: string;
  readonly trainerIds: readonly string[];
  /** Those among them who have left the team while the contract runs. */
  readonly formerTrainerIds: readonly string[];
  /** Nobody coaches its client, under another open contract either. */
  readonly isUnassigned: boolean;
  readonly isExpiring: boolean;
}

export interface ContractListView {
  readonly status: ContractFilter;
  /** A coach's id, `ALL_TRAINERS` or `UNASSIGNED`. */
  readonly trainer: string;
  readonly search: string;
  /** Set while the take-on form is open; empty when it starts without a client. */
  readonly takeOnClient: string | undefined;
}

/** An arrival that only filters leaves an open take-on form as it is, with what was typed. */
export const contractViewOf = (
  { status, trainer, takeOnClient }: TabParams,
  before?: ContractListView,
): ContractListView => ({
  status: isOneOf(CONTRACT_FILTERS, status) ? status : 'all',
  trainer: trainer || ALL_TRAINERS,
  search: '',
  takeOnClient: takeOnClient ?? before?.takeOnClient,
});

/** In the table's default order, so that sorting what a search leaves costs next to nothing. */
export function contractListRows(
  { contracts, assignments, profiles, roles }: CompanyPeople,
  now: Date,
): ContractListRow[] {
  const trainers = groupTrainersByContract(assignments);
  const coaches = coachUserIds(roles);
  const isExpiring = expiringSoon(todayLocalKey(now));
  const present = new Set(presentContracts(contracts));
  const missing = findMissingCoaching({ contracts, assignments, roles });
  // A client's own follow each other in time.
  const byStart = contracts.toSorted((a, b) => compareText(a.start_date, b.start_date));
  const rows = byStart.map((contract) => {
    const clientName = personNameOf(profiles.get(contract.client_id ?? ''));
    const trainerIds = trainers.get(contract.id) ?? [];
    const formerTrainerIds = trainerIds.filter((id) => !isCoachedBy(contract, id, coaches));
    return {
      contract,
      clientName,
      trainerIds,
      formerTrainerIds,
      isUnassigned: present.has(contract) && missing.clients.has(contract.client_id ?? ''),
      isExpiring: isExpiring(contract),
    };
  });
  return sortRows(rows, { sortValue: (row) => row.clientName }, 'asc');
}

export const hasStatus =
  (status: ContractFilter) =>
  (row: ContractListRow): boolean =>
    status === 'expiring' ? row.isExpiring : status === 'all' || row.contract.state === status;

/** What search and trainer leave. The chips count among these. */
export function matchingContracts(
  rows: readonly ContractListRow[],
  trainer: string,
  search: string,
): ContractListRow[] {
  const hasTrainer = ({ trainerIds, isUnassigned }: ContractListRow) =>
    trainer === UNASSIGNED
      ? isUnassigned
      : trainer === ALL_TRAINERS || trainerIds.includes(trainer);
  return rows.filter(
    (row) => hasTrainer(row) && containsText(search, row.clientName, row.contract.title),
  );
}
