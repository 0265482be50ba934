import type { AiClientContext } from '@shared/ai/records';
import { contractStates } from '@shared/contracts/contract-life';
import { clientFrame } from '../../activity/client-frame';
import { mirrorReader } from '../../persistence/reader/mirror-reader';

/**
 * What a contract is called on the screens, and the days on which it binds. The stored status hides both:
 * renewing archives one that may run for weeks yet, and nothing closes one whose end has passed.
 */
export function contractLife({
  clientId,
  contractId,
}: Pick<AiClientContext, 'clientId' | 'contractId'>) {
  const { contracts, terms, today } = clientFrame(mirrorReader, clientId);
  return { status: contractStates(contracts, today).get(contractId), ...terms.get(contractId) };
}
