import { compareText } from '@shared/core/compare-text';
import { fetchAllEntityRows } from './fetch-all-entity-rows';
import { whereIn } from './filters';

/** What a client is given and any application may assign. */
export type GivenEntity = 'workoutPlans' | 'nutritionPlans' | 'supplementPlans';

/**
 * All that clients were given of a kind, the newest first, whatever contract it names: each row names
 * its contract, its client or both, depending on where it was made.
 */
export async function readClientRows<E extends GivenEntity>(
  entity: E,
  clientIds: readonly string[],
  contractIds: readonly string[],
  { withPast = false } = {},
) {
  const [own, agreed] = await Promise.all(
    [whereIn('user_id', clientIds), whereIn('client_contract_id', contractIds)].map((filter) =>
      fetchAllEntityRows(entity, { filters: [filter], withPast }),
    ),
  );
  const rows = new Map([...(own ?? []), ...(agreed ?? [])].map((row) => [row.id, row]));
  return [...rows.values()].sort((a, b) => compareText(b.created_at, a.created_at));
}
