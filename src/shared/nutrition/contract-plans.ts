import { type ContractFields, contractTerms } from '../contracts/contract-life';
import { hasEnded } from '../days/day-term';

/**
 * The plans of which a client follows one. Contracts that run beside each other have one each; a plan that
 * names none, as from a phone, or one that is over, gives way to any other, and any other to it.
 */
export function plansBeside<Plan extends { readonly client_contract_id?: unknown }>(
  plans: readonly Plan[],
  contractId: unknown,
  contracts: readonly ContractFields[],
  today: string,
): readonly Plan[] {
  const terms = contractTerms(contracts, today);
  const isOver = (id: unknown) => !id || hasEnded(terms.get(id), today);
  if (isOver(contractId)) return plans;
  return plans.filter(({ client_contract_id: id }) => id === contractId || isOver(id));
}
