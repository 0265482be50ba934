import { dateOnly } from '../days/civil-day';
import type { TableRow } from '../sdk/table-row';
import { type ContractFields, type ContractStanding, openContracts } from './contract-life';

type ContractColumns = Partial<TableRow<'client_contracts'>>;

const OPEN = ['active', 'paused', 'pending', 'upcoming'];

/** Where its state is known, also when its end has passed and nobody has closed it. */
export function isClosed({ status, state }: ContractStanding): boolean {
  const standing = state ?? status;
  return !!standing && !OPEN.includes(standing);
}

/**
 * An edit of a contract, with the instant of its closing. Without one, every later edit would move the
 * day on which it was closed. Expects all contracts of the client.
 */
export function contractChanges(
  stored: ContractFields,
  edit: ContractColumns,
  now: string,
  today: string,
  contracts: readonly ContractFields[],
): ContractColumns {
  // One that has renewed itself runs on, and didn't end back then, until another end is agreed.
  const outlived = stored.auto_renew && (dateOnly(stored.end_date) ?? today) < today;
  const changes = outlived && edit.auto_renew === false ? { end_date: null, ...edit } : edit;
  const [wasClosed, closes] = [isClosed(stored), isClosed({ ...stored, ...changes })];
  if (!closes) return changes.status ? { ended_at: null, ...changes } : changes;
  if (!wasClosed) return { ended_at: now, ...changes };
  // What its renewal has archived goes on, until somebody ends it.
  if (openContracts(contracts, today).some(({ id }) => id === stored.id))
    return changes.status ? { ended_at: now, ...changes } : changes;
  return stored.ended_at ? changes : { ended_at: stored.updated_at ?? now, ...changes };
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
