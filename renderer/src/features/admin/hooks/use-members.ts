/*
 * Reads and changes who holds which role in a company and who is assigned to whom. The role and
 * manager queries cover a whole company and wait for its id, while the profiles are taken from the
 * coaching read. The mutations write single rows over IPC and name the reads to invalidate.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { useMemo } from 'react';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { type EntityUpdates, ipc } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { joinedRead } from '@/lib/query/read-state';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { queryOptions, useQuery } from '@/lib/query/view-query';
import { useCompanyCoaching } from './use-company-coaching';

/** Staff and clients, by name. */
export function useCompanyProfiles() {
  const coaching = useCompanyCoaching();
  const members = coaching.data?.members;
  // The memo keeps the array the same between renders until members changes, so callers can depend
  // on it.
  const profiles = useMemo(() => members?.map(({ profile }) => profile), [members]);
  return joinedRead([coaching], profiles);
}

/** Without the clients' rows, of which a company has thousands. */
export const staffRolesQuery = (companyId: Id) =>
  queryOptions({
    queryKey: queryKeys.roles.byCompany(companyId),
    // The client role is excluded by the query's own filter, so those rows aren't fetched and then
    // dropped here.
    queryFn: () =>
      fetchAllEntityRows('userCompanyRoles', {
        filters: [
          whereEquals('company_id', companyId),
          { field: 'role', type: 'text', op: 'neq', value: 'client' },
        ],
      }),
    enabled: Boolean(companyId),
  });

export const useStaffRoles = (companyId: Id) => useQuery(staffRolesQuery(companyId));

/** Who reports to whom. */
export const managerAssignmentsQuery = (companyId: Id) =>
  queryOptions({
    queryKey: queryKeys.managerTrainerAssignments.company(companyId),
    queryFn: () =>
      fetchAllEntityRows('managerTrainerAssignments', {
        filters: [whereEquals('company_id', companyId)],
      }),
    enabled: Boolean(companyId),
  });

export const useManagerAssignments = (companyId: Id) =>
  useQuery(managerAssignmentsQuery(companyId));

export const useUpdateRole = () =>
  useIpcMutation(
    ({
      roleId,
      updates,
    }: {
      roleId: string;
      updates: EntityUpdates<TableRow<'user_company_roles'>>;
    }) => ipc.entity('userCompanyRoles').update(roleId, updates),
    { invalidate: entityInvalidationKeys('userCompanyRoles') },
  );

const ASSIGNMENT_READS = [
  queryKeys.clients.all(),
  queryKeys.roles.all(),
  queryKeys.managerTrainerAssignments.all(),
];

interface AssignmentUpdate {
  readonly table: 'clientTrainerAssignments' | 'managerTrainerAssignments';
  readonly id: string;
  /**
   * Both are optional, so a caller sends just the side that changes, as assignManager does with
   * manager_id.
   */
  readonly updates: { readonly trainer_id?: string; readonly manager_id?: string };
}

const updateAssignment = ({ table, id, updates }: AssignmentUpdate) =>
  ipc.entity(table).update(id, updates);

export const useUpdateAssignment = () =>
  useIpcMutation(updateAssignment, { invalidate: ASSIGNMENT_READS });

interface ManagerChange {
  readonly trainerId: string;
  /** Without one, the trainer reports to nobody. */
  readonly managerId: Id;
  readonly companyId: string;
  /**
   * The row that ties the trainer to the present manager, if there is one; it decides between
   * changing and creating.
   */
  readonly existingAssignmentId?: Id;
}

/**
 * Picks one of four ways. No manager and an existing row deletes that row; no manager and no row
 * does nothing and reports success. A manager and an existing row changes the row in place; a
 * manager alone creates one.
 */
async function assignManager({
  trainerId,
  managerId,
  companyId,
  existingAssignmentId: id,
}: ManagerChange) {
  const table = 'managerTrainerAssignments';
  if (!managerId) return id ? ipc.entity(table).delete(id) : { success: true as const };
  if (id) return updateAssignment({ table, id, updates: { manager_id: managerId } });
  return ipc
    .entity(table)
    .create({ manager_id: managerId, trainer_id: trainerId, company_id: companyId });
}

export const useAssignManagerToTrainer = () =>
  useIpcMutation<unknown, ManagerChange>(assignManager, { invalidate: ASSIGNMENT_READS });
