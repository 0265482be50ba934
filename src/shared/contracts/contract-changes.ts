import { addDays, toDayKey } from '../days/civil-day';
import type { TableRow } from '../sdk/table-row';

type ContractColumns = Partial<TableRow<'client_contracts'>>;

const OPEN = ['active', 'paused', 'pending'];
interface Status {
  readonly status?: string | null;
}

const isClosed = ({ status }: Status) => !!status && !OPEN.includes(status);

/** The days for which a contract was closed that an edit opens again; null when there were none. */
export function daysClosed(stored: ContractColumns, changes: Status, today: string) {
  if (!isClosed(stored) || isClosed({ ...stored, ...changes })) return null;
  const closedOn = toDayKey(stored.ended_at ?? stored.updated_at) ?? today;
  const days = { startDate: addDays(closedOn, 1), endDate: addDays(today, -1) };
  return days.startDate <= days.endDate ? days : null;
}

/**
 * An edit of a contract, with the instant of its closing. Without one, every later edit would move
 * the day on which it was closed.
 */
export function contractChanges(
  stored: ContractColumns,
  changes: ContractColumns,
  now: string,
): ContractColumns {
  const wasClosed = isClosed(stored);
  if (!isClosed({ ...stored, ...changes }))
    return wasClosed ? { ended_at: null, ...changes } : changes;
  if (stored.ended_at) return changes;
  return { ended_at: (wasClosed && stored.updated_at) || now, ...changes };
}
