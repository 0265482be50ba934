import type { MirrorReader } from './mirror-reader';

/** Selects a client's plans: each names its contract, its client or both, depending on where it was made. */
export const ofClient = (reader: MirrorReader, user_id: string) => {
  const contracts = reader.rows('client_contracts', { where: { client_id: user_id } });
  return { anyOf: [{ user_id }, { client_contract_id: { in: contracts.map(({ id }) => id) } }] };
};
