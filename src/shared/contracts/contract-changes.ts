import { addDays, dateOnly, earlierDay, laterDay, toDayKey } from '../days/civil-day';
import type { TableRow } from '../sdk/table-row';
import {
  agreedEnd,
  type ContractFields,
  type ContractStanding,
  contractClosedOn,
  openContracts,
} from './contract-life';

type ContractColumns = Partial<TableRow<'client_contracts'>>;

const OPEN = ['active', 'paused', 'pending', 'upcoming'];

/** Where its state is known, also when its end has passed and nobody has closed it. */
export function isClosed({ status, state }: ContractStanding): boolean {
  const standing = state ?? status;
  return !!standing && !OPEN.includes(standing);
}

/** The last day on which a contract was known to run; null while it does. */
function ranUntil(
  contract: ContractFields,
  today: string,
  contracts: readonly ContractFields[] = [contract],
): string | null {
  if (isClosed(contract)) return contractClosedOn(contract, contracts) ?? today;
  if (contract.ended_at) return toDayKey(contract.ended_at);
  const end = agreedEnd(contract);
  // An end before the last edit may have been typed by mistake, and then nothing had ended.
  return end && laterDay(end, toDayKey(contract.updated_at) ?? end);
}

/**
 * The days for which a contract was over that an edit opens or prolongs; null when there were none.
 * Expects all contracts of the client: one that was renewed ahead of time ran on.
 */
export function daysClosed(
  stored: ContractFields,
  changes: Pick<ContractColumns, 'status' | 'end_date' | 'auto_renew'>,
  today: string,
  contracts: readonly ContractFields[],
) {
  const edited = { ...stored, ...changes };
  const last = ranUntil(stored, today, contracts);
  if (!last || isClosed(edited)) return null;
  const next = addDays(last, 1);
  // One that was called off before it began asks for nothing earlier than that either.
  return pastDays(laterDay(next, dateOnly(edited.start_date) ?? next), agreedEnd(edited), today);
}

/** The days of a renewal on which the contract before it was over and the renewal not yet made. */
export function daysRenewedLate(
  renewed: ContractFields,
  renewal: Pick<ContractColumns, 'start_date' | 'end_date'>,
  today: string,
) {
  const ran = ranUntil(renewed, today);
  if (!ran) return null;
  // Renewing confirms the end date, whatever was edited after it.
  const last = earlierDay(agreedEnd(renewed) ?? ran, ran);
  return pastDays(laterDay(addDays(last, 1), renewal.start_date ?? today), renewal.end_date, today);
}

function pastDays(startDate: string, end: string | null | undefined, today: string) {
  const yesterday = addDays(today, -1);
  const endDate = earlierDay(dateOnly(end) ?? yesterday, yesterday);
  return startDate <= endDate ? { startDate, endDate } : null;
}

/**
 * An edit of a contract, with the instant of its closing. Without one, every later edit would move
 * the day on which it was closed, or on which its end had passed. Expects all contracts of the client.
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
  const edited = { ...stored, ...changes };
  const [wasClosed, closes] = [isClosed(stored), isClosed(edited)];
  if (!closes && (agreedEnd(edited) ?? today) >= today)
    return changes.status || stored.ended_at ? { ended_at: null, ...changes } : changes;
  // What its renewal has archived goes on, until somebody ends it.
  if (wasClosed && closes && openContracts(contracts, today).some(({ id }) => id === stored.id))
    return changes.status ? { ended_at: now, ...changes } : changes;
  if (stored.ended_at) return changes;
  if (closes) return { ended_at: (wasClosed && stored.updated_at) || now, ...changes };
  const last = ranUntil(stored, today);
  return last && last < today ? { ended_at: `${last}T23:59:59Z`, ...changes } : changes;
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
