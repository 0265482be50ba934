import type { AiClientContext } from '@shared/ai/records';
import { contractStates } from '@shared/contracts/contract-life';
import { clientFrame } from '../../activity/client-frame';
import { mirrorReader } from '../../persistence/reader/mirror-reader';

type Contract = Pick<AiClientContext, 'clientId' | 'contractId'>;

/** What a contract is called on the screens, and the days on which it binds. */
export function contractLife({ clientId, contractId }: Contract) {
  const { contracts, terms, today } = clientFrame(mirrorReader, clientId);
  return { status: contractStates(contracts, today).get(contractId), ...terms.get(contractId) };
}

/**
 * What the stored status of a contract hides: renewing archives one that may run for weeks yet, and
 * nothing closes one whose end has passed.
 */
export function contractNotes(contract: Contract): string[] {
  const stored = mirrorReader.get('client_contracts', contract.contractId)?.status;
  const { status, to } = contractLife(contract);
  if (status === stored || !to) return [];
  if (status === 'active')
    return [`Der Vertrag wurde verlängert, läuft aber noch bis einschließlich ${to}.`];
  return status === 'expired' ? [`Der Vertrag ist mit dem ${to} abgelaufen.`] : [];
}
