/** What the roster does to many clients at once. One client's failure never stops the others. */

import {
  contractHistory,
  openContracts,
  selectClientContract,
} from '@shared/contracts/contract-life';
import { STORED_CONTRACT_STATUSES } from '@shared/contracts/contract-status';
import type { IpcResponse } from '@shared/core/ipc-response';
import { todayLocalKey } from '@shared/text/format-date';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { readCompleteRows } from '@/hooks/use-complete-plan-rows';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { ipc, unwrap } from '@/lib/ipc';
import { whereEquals, whereIn } from '@/lib/query/filters';
import { useAuthStore } from '@/stores/auth-store';

/** The usual reason, which the roster words for the user. */
export const NO_CONTRACT = 'No contract';

export const ARCHIVABLE_CONTRACT_STATUSES = STORED_CONTRACT_STATUSES.filter(
  (status) => status !== 'archived',
);

interface Outcome {
  /** What the success toast adds up: clients, or their archived contracts. */
  readonly count: number;
  readonly error?: string | undefined;
}

export interface BulkResult extends Outcome {
  readonly clientId: string;
  readonly success: boolean;
}

export type ClientAction = (clientId: string, companyId: string) => Promise<Outcome>;

export const runForClients = (
  clientIds: readonly string[],
  action: ClientAction,
): Promise<BulkResult[]> => finishBeforeClosing(runOneByOne(clientIds, action));

async function runOneByOne(
  clientIds: readonly string[],
  action: ClientAction,
): Promise<BulkResult[]> {
  const { companyId } = useAuthStore.getState();
  if (!companyId) throw new Error('Missing company context');
  const scope = currentActorScope();
  const results: BulkResult[] = [];
  for (const clientId of clientIds) {
    if (currentActorScope() !== scope) throw new Error('ACTOR_SCOPE_CHANGED');
    const outcome = await action(clientId, companyId).catch(
      (error: unknown): Outcome => ({
        count: 0,
        error: (error instanceof Error && error.message) || 'Unknown error',
      }),
    );
    results.push({ clientId, success: !outcome.error, ...outcome });
  }
  return results;
}

/** Tries every row, in order, and keeps the first error. */
async function writeEach(
  rows: readonly { readonly id: string }[],
  write: (id: string) => Promise<IpcResponse<unknown>>,
  fallbackError: string,
): Promise<Outcome> {
  const errors: string[] = [];
  for (const { id } of rows) {
    const reply = await write(id);
    if (!reply.success) errors.push(reply.error || fallbackError);
  }
  return { count: rows.length - errors.length, error: errors[0] };
}

/** The client's contract, followed by those that renew it. */
async function targetContractIds(
  clientId: string,
  companyId: string,
): Promise<[string, ...string[]]> {
  const contracts = unwrap(await ipc.clients.getClientContracts(clientId, { companyId }));
  const today = todayLocalKey();
  const open = openContracts(contracts, today);
  const contract = selectClientContract(open, today);
  if (!contract) throw new Error(NO_CONTRACT);
  const history = contractHistory(contracts, contract.id);
  const renewals = open.filter(({ id }) => id !== contract.id && history.includes(id));
  return [contract.id, ...renewals.map(({ id }) => id)];
}

export const targetContractId = async (clientId: string, companyId: string): Promise<string> =>
  (await targetContractIds(clientId, companyId))[0];

/**
 * Returns the assignments of the contract's other trainers that are left. One write puts the trainer
 * in the place of another: if the server refuses it, that one stays.
 */
async function ensureTrainer(
  contractId: string,
  companyId: string,
  trainerId: string,
  replaces = false,
) {
  const { items } = await readCompleteRows('clientTrainerAssignments', {
    filters: [whereEquals('client_contract_id', contractId)],
  });
  const others = items.filter(({ trainer_id }) => trainer_id !== trainerId);
  if (others.length < items.length) return others;
  const assignments = ipc.entity('clientTrainerAssignments');
  const row = { client_contract_id: contractId, trainer_id: trainerId, company_id: companyId };
  const replaced = replaces ? others.shift() : undefined;
  const reply = await (replaced
    ? assignments.update(replaced.id, {
        trainer_id: trainerId,
        assigned_at: new Date().toISOString(),
      })
    : assignments.create(row));
  if (!reply.success) throw new Error(reply.error || 'Failed to assign trainer');
  return others;
}

export const addTrainer =
  (trainerId: string): ClientAction =>
  async (clientId, companyId) => {
    for (const contractId of await targetContractIds(clientId, companyId)) {
      await ensureTrainer(contractId, companyId, trainerId);
    }
    return { count: 1 };
  };

export const changeTrainer =
  (trainerId: string): ClientAction =>
  async (clientId, companyId) => {
    const others = [];
    for (const contractId of await targetContractIds(clientId, companyId)) {
      others.push(...(await ensureTrainer(contractId, companyId, trainerId, true)));
    }
    const { error } = await writeEach(
      others,
      (id) => ipc.entity('clientTrainerAssignments').delete(id),
      'Failed to remove previous trainer',
    );
    return { count: error ? 0 : 1, error };
  };

export const archiveContracts: ClientAction = async (clientId, companyId) => {
  const contracts = ipc.entity('clientContracts');
  const reply = await contracts.getPageAdvanced({
    filters: [
      whereEquals('client_id', clientId),
      whereEquals('company_id', companyId),
      whereIn('status', ARCHIVABLE_CONTRACT_STATUSES),
    ],
    limit: 100,
  });
  if (!reply.success) throw new Error('Failed to fetch contracts');
  return writeEach(
    unwrap(reply).items,
    (id) => contracts.update(id, { status: 'archived' }),
    'Unknown error',
  );
};
