import type { RowFields } from '@shared/sdk/table-row';
import type { MirrorReader } from './mirror-reader';

/** Selects a client's plans: each names its contract, its client or both, depending on where it was made. */
export const ofClient = (reader: MirrorReader, user_id: string) => {
  const contracts = reader.rows('client_contracts', { where: { client_id: user_id } });
  return { anyOf: [{ user_id }, { client_contract_id: { in: contracts.map(({ id }) => id) } }] };
};

/** Whose plan it is. Made where its contract wasn't known, it names its author instead of the client. */
export const clientOfPlan = (
  reader: MirrorReader,
  plan: RowFields<'nutrition_plans', 'user_id' | 'client_contract_id'>,
): string | null =>
  reader.get('client_contracts', plan.client_contract_id ?? '')?.client_id ?? plan.user_id ?? null;
