import type { TableRow } from '../sdk/table-row';

type ContractColumns = Partial<TableRow<'client_contracts'>>;

const OPEN = ['active', 'paused', 'pending'];
const isClosed = ({ status }: ContractColumns) => !!status && !OPEN.includes(status);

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
