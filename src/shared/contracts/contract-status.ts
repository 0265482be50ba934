import { people } from '../sdk/schema/catalogue/people';

const STORED_CONTRACT_STATUSES = people.client_contracts.words.status;
export type ContractStatus = (typeof STORED_CONTRACT_STATUSES)[number];

/** What staff choose from. The server holds paused contracts, but nobody pauses one here. */
export const CONTRACT_STATUSES = STORED_CONTRACT_STATUSES.filter((status) => status !== 'paused');
