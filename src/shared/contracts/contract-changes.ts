import { isOneOf } from '../core/guards';
import type { TableRow } from '../sdk/table-row';
import { type ContractFields, type ContractStanding, openContracts } from './contract-life';

type ContractColumns = Partial<TableRow<'client_contracts'>>;

const CLOSED = ['inactive', 'terminated', 'archived', 'expired'];

/** Where its state is known, also when its end has passed and nobody has closed it. */
export const isClosed = ({ status, state }: ContractStanding): boolean =>
  isOneOf(CLOSED, state ?? status);

/** An edit of a contract, with the instant of its closing. Expects all contracts of the client. */
export function contractChanges(
  stored: ContractFields,
  edit: ContractColumns,
  now: string,
  today: string,
  contracts: readonly ContractFields[],
): ContractColumns {
  if (!edit.status) return edit;
  if (!isClosed(edit)) return { ended_at: null, ...edit };
  // What its renewal has archived goes on, until somebody ends it.
  const runs =
    !isClosed(stored) || openContracts(contracts, today).some(({ id }) => id === stored.id);
  return runs ? { ended_at: now, ...edit } : edit;
}

/** The contract that goes on as agreed when an edit closes its renewal before that has begun. */
export const contractToReopen = (
  renewal: ContractFields,
  changes: ContractStanding,
  today: string,
  contracts: readonly ContractFields[],
): ContractFields | undefined =>
  isClosed(changes)
    ? openContracts(contracts, today).find(
        ({ id, status }) => id === renewal.renewed_from_id && status === 'archived',
      )
    : undefined;

interface Renewable extends ContractStanding {
  readonly id: string;
  readonly renewed_from_id?: string | null | undefined;
}

/** Contracts that are to be closed, with their renewals: these would begin on their day all the same. */
export function withRenewals<Contract extends Renewable>(
  closing: readonly Contract[],
  all: readonly Contract[],
): readonly Contract[] {
  const chosen = new Set(closing.map(({ id }) => id));
  const ending = new Set(closing.filter((each) => !isClosed(each)).map(({ id }) => id));
  const renewals = all.filter(
    ({ id, renewed_from_id, state }) =>
      state === 'upcoming' && ending.has(renewed_from_id ?? '') && !chosen.has(id),
  );
  return renewals.length > 0 ? withRenewals([...closing, ...renewals], all) : closing;
}
