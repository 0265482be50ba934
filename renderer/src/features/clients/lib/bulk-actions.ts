/** What the roster does to each of the chosen clients. */

import { openContracts, selectClientContract } from '@shared/contracts/contract-life';
import { todayLocalKey } from '@shared/text/format-date';
import { i18n } from '@/i18n';
import { WordedError } from '@/lib/friendly-error';
import { ipc, unwrap } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { writeForEach } from '@/lib/write-for-each';
import { useAuthStore } from '@/stores/auth-store';

/** The client's contract, followed by those that run beside it or renew it. None, if none stands. */
export async function openContractIds(clientId: string): Promise<readonly string[]> {
  const { companyId } = useAuthStore.getState();
  if (!companyId) throw new Error('Missing company context');
  const today = todayLocalKey();
  const contracts = unwrap(await ipc.clients.getClientContracts(clientId, { companyId }));
  const open = openContracts(contracts, today);
  const contract = selectClientContract(open, today);
  return contract ? [contract.id, ...open.flatMap(({ id }) => (id === contract.id ? [] : id))] : [];
}

export async function targetContractIds(clientId: string): Promise<[string, ...string[]]> {
  const [contractId, ...others] = await openContractIds(clientId);
  if (!contractId) throw new WordedError(i18n.t('clients.bulk.noContract'));
  return [contractId, ...others];
}

/**
 * Returns the assignments of the contract's other trainers if this one was there already. A new one
 * that says since when replaces them, once the server agrees.
 */
async function ensureTrainer(contractId: string, trainerId: string, replaces = false) {
  const assigned = await fetchAllEntityRows('clientTrainerAssignments', {
    filters: [whereEquals('client_contract_id', contractId)],
  });
  const others = assigned.filter(({ trainer_id }) => trainer_id !== trainerId);
  if (others.length < assigned.length) return others;
  unwrap(
    await ipc.entity('clientTrainerAssignments').create({
      client_contract_id: contractId,
      trainer_id: trainerId,
      ...(replaces && { assigned_at: new Date().toISOString() }),
    }),
  );
  return [];
}

export async function addTrainer(clientId: string, trainerId: string): Promise<void> {
  for (const contractId of await targetContractIds(clientId))
    await ensureTrainer(contractId, trainerId);
}

export async function changeTrainer(clientId: string, trainerId: string): Promise<void> {
  const others = [];
  for (const contractId of await targetContractIds(clientId))
    others.push(...(await ensureTrainer(contractId, trainerId, true)));
  const assignments = ipc.entity('clientTrainerAssignments');
  const { failed } = await writeForEach(others, async ({ id }) =>
    unwrap(await assignments.delete(id)),
  );
  if (failed[0]) throw failed[0].error;
}
