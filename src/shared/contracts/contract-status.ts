import { people } from '../sdk/generated/catalogue/people';

const WORDS = people.client_contracts.words.status;
export type ContractStatus = (typeof WORDS)[number];

/** What staff choose from. The server holds paused contracts, but nobody pauses one here. */
export const CONTRACT_STATUSES = WORDS.filter((status) => status !== 'paused');
