/*
 * Reads and writes who coaches whom: contracts, the trainers assigned to them and a summary for
 * the company. The reads that depend on an id stay idle until it is known. Adding or removing a
 * trainer touches only the assignment table and invalidates its reads; creating a contract
 * invalidates those and the contract reads, because one request writes both.
 */
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useQuery } from '@/lib/query/view-query';

/**
 * Also passed on when a contract is created, since its trainers become assignments.
 */
const ROSTER_READS = entityInvalidationKeys('clientTrainerAssignments');

/**
 * Carries no `enabled` of its own, so whoever uses it outside the hook below must make sure that
 * there is an id.
 */
export const contractAssignmentsQuery = (contractId: Id) => ({
  queryKey: queryKeys.clientTrainerAssignments.contract(contractId ?? ''),
  queryFn: () =>
    fetchAllEntityRows('clientTrainerAssignments', {
      filters: [whereEquals('client_contract_id', contractId)],
      orderBy: 'assigned_at',
      orderDir: 'ASC',
    }),
});

/** The trainers of one contract, in the order in which they joined it. */
export const useContractAssignments = (contractId: Id) =>
  useQuery({ ...contractAssignmentsQuery(contractId), enabled: Boolean(contractId) });

/** The contracts that a trainer is assigned to. */
export const useTrainerClients = (trainerId: Id) =>
  useIpcQuery(
    queryKeys.clients.trainerClients(trainerId),
    () => ipc.clients.getTrainerClients(trainerId ?? ''),
    {
      enabled: Boolean(trainerId),
    },
  );

export const useContractSummary = (companyId: Id) =>
  useIpcQuery(
    queryKeys.clients.contractSummary(companyId),
    () => ipc.clients.getContractSummary(companyId ?? ''),
    {
      enabled: Boolean(companyId),
    },
  );

interface NewTrainer {
  readonly contractId: string;
  readonly trainerId: string;
  readonly companyId: string;
  /**
   * Has to be current: the check for duplicates looks only at this list and doesn't read the table
   * before writing.
   */
  readonly existingTrainerIds: readonly string[];
}

/** Writes nothing for a trainer who is on the contract already: the table allows duplicates. */
export const useAddContractTrainer = () =>
  useIpcMutation(
    async ({ contractId, trainerId, companyId, existingTrainerIds }: NewTrainer) =>
      existingTrainerIds.includes(trainerId)
        ? { success: true as const }
        : ipc.entity('clientTrainerAssignments').create({
            client_contract_id: contractId,
            trainer_id: trainerId,
            company_id: companyId,
          }),
    { invalidate: ROSTER_READS },
  );

/**
 * Takes the id of the assignment row, not the trainer's, so one of two rows for the same trainer
 * can be removed alone.
 */
export const useRemoveContractTrainer = () =>
  useIpcMutation(
    ({ assignmentId }: { assignmentId: string }) =>
      ipc.entity('clientTrainerAssignments').delete(assignmentId),
    { invalidate: ROSTER_READS },
  );

/**
 * Optional texts that are missing or empty are left out of the request, so a cleared date field
 * sends no date at all. Only the status has a default: without one the contract is created as
 * active.
 */
export interface NewContract {
  readonly clientId: string;
  /**
   * With an empty list the request has no trainer_ids field, and the contract is created without
   * trainers.
   */
  readonly trainerIds: readonly string[];
  readonly title?: string;
  readonly startDate?: string;
  readonly endDate?: string;
  readonly status?: string;
}

/** One transaction on the server, so that a failure leaves no contract without its trainers. */
export const useCreateContractWithTrainers = () =>
  useIpcMutation(
    ({ clientId, trainerIds, title, startDate, endDate, status }: NewContract) =>
      ipc.contracts.create({
        client_id: clientId,
        ...(trainerIds.length > 0 && { trainer_ids: [...trainerIds] }),
        ...(title && { title }),
        ...(startDate && { start_date: startDate }),
        ...(endDate && { end_date: endDate }),
        status: status || 'active',
      }),
    { invalidate: entityInvalidationKeys('clientContracts', ROSTER_READS) },
  );
