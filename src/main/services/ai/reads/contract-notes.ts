import type { AiClientContext } from '@shared/ai/records';
import { contractStates } from '@shared/contracts/contract-life';
import { clientFrame } from '../../activity/client-frame';
import { mirrorReader } from '../../persistence/reader/mirror-reader';

/**
 * What the stored status of a contract hides: renewing archives one that may run for weeks yet, and
 * nothing closes one whose end has passed.
 */
export function contractNotes({ clientId, contractId }: AiClientContext): string[] {
  const { contracts, terms, today } = clientFrame(mirrorReader, clientId);
  const stored = contracts.find(({ id }) => id === contractId)?.status;
  const state = contractStates(contracts, today).get(contractId);
  const lastDay = terms.get(contractId)?.to;
  if (state === stored || !lastDay) return [];
  if (state === 'active')
    return [`Der Vertrag wurde verlängert, läuft aber noch bis einschließlich ${lastDay}.`];
  return state === 'expired' ? [`Der Vertrag ist mit dem ${lastDay} abgelaufen.`] : [];
}
