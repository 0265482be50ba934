import type { UnknownRecord } from '@shared/core/guards';
import type { AddRow } from './demo-data';
import type { Seed } from './seed';

const DAYS = 182;

/** By client: the pauses in days between their contracts, the latest first. */
const PAUSES: Readonly<Record<number, readonly number[]>> = { 41: [21, 0], 44: [0], 47: [45] };

export const earlierContractId = (seed: Seed, clientId: string, place: number): string =>
  seed.id('earlier-contract', clientId, place);

/** Whose running contract has been renewed ahead of time, which archived it at once. */
export const RENEWED_AHEAD = 44;
export const RENEWED_ON = -6;

/** Adds the contracts that a client has renewed, and returns the columns that link the next one. */
export function addEarlierContracts(
  seed: Seed,
  add: AddRow,
  client: { readonly index: number; readonly id: string; readonly trainerId: string },
  nextStart: number,
  [pause, ...earlierPauses] = PAUSES[client.index] ?? [],
): UnknownRecord {
  if (pause === undefined) return {};
  const end = nextStart - pause - 1;
  const start = end - DAYS + 1;
  const id = earlierContractId(seed, client.id, earlierPauses.length);
  const at = seed.instant(start, 9);
  const contract = {
    id,
    client_id: client.id,
    title: 'Coaching 6 Monate',
    status: 'archived',
    start_date: seed.day(start),
    end_date: seed.day(end),
    started_at: seed.instant(start, 0),
    ended_at: seed.instant(end, 23, 59),
    ...addEarlierContracts(seed, add, client, start, earlierPauses),
  };
  add('client_contracts', contract, at);
  add(
    'client_trainer_assignments',
    {
      id: seed.id('assignment', id),
      client_contract_id: id,
      trainer_id: client.trainerId,
      assigned_at: at,
    },
    at,
  );
  return { renewed_from_id: id, renewed_at: seed.instant(Math.min(nextStart, -1), 9) };
}
