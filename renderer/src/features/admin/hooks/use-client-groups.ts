/*
 * Reads client groups, their sizes and their memberships, and writes changes to them over the IPC
 * bridge. Group rows pass through one converter before a screen gets them, so lists, a single
 * assignment and the merge before an update work on the same shape. Reads for one group or client
 * stay idle until there is an id. The create, update and image writes share one set of keys to
 * invalidate, while assigning a client invalidates the reads of the membership table instead.
 */
import { asRecord } from '@shared/core/guards';
import { sortRows } from '@shared/core/sort-rows';
import { mergeDocuments } from '@shared/sdk/merge-documents';
import { isManagementRole } from '@shared/sdk/staff-roles';
import { useMemo } from 'react';
import { useEntityDelete, useEntityPageAdvanced } from '@/hooks/use-entity';
import { type IpcMutationOptions, useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { changedFields } from '@/lib/changed-fields';
import { ipc, unwrap } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { readLatestRow } from '@/lib/query/latest-row';
import { joinedRead } from '@/lib/query/read-state';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import {
  type ClientGroupInput,
  clientGroupOf,
  groupInputOf,
  parseGroupAssignment,
} from '../lib/client-groups';

/**
 * Shared by the writes that change a group's own row, so that they refresh the same reads.
 */
const GROUP_READS = { invalidate: entityInvalidationKeys('clientGroups') };

/** The company's groups by name, each with the number of its members. */
export function useClientGroups() {
  const groups = useEntityPageAdvanced('clientGroups', { limit: 1000 }, { allPages: true });
  const sizes = useIpcQuery(queryKeys.clientGroups.sizes(), ipc.clientGroups.getSizes);
  const data = useMemo(() => {
    // Both reads must have arrived, or each group would briefly show 0 members. Once they have, a
    // group without an entry in the sizes does count as 0.
    if (!groups.data || !sizes.data) return undefined;
    const rows = groups.data.items.map((row) => ({
      ...clientGroupOf(row),
      member_count: sizes.data[row.id] ?? 0,
    }));
    return sortRows(rows, { sortValue: ({ name }) => name }, 'asc');
  }, [groups.data, sizes.data]);
  return joinedRead([groups, sizes], data);
}

/** A trainer knows only of their own clients which group they are in. */
export const useSeesAllMembers = (): boolean => useAuthStore(({ role }) => isManagementRole(role));

/** The ids of a group's clients, as far as the user may see them. */
export const useClientGroupMembers = (groupId: Id) =>
  useQuery({
    queryKey: queryKeys.clientGroups.members(groupId),
    enabled: Boolean(groupId),
    async queryFn() {
      const filters = [whereEquals('group_id', groupId)];
      const memberships = await fetchAllEntityRows('clientGroupMemberships', { filters });
      // A membership without a client id drops out, as flatMap flattens the empty array to
      // nothing: the ids a, null, b give [a, b].
      return memberships.flatMap(({ client_id }) => client_id || []);
    },
  });

/** A client's group as the server knows it. One that was just deleted here reads as none. */
export const useClientGroupAssignment = (clientId: Id) =>
  useQuery({
    queryKey: queryKeys.clientGroups.assignment(clientId),
    enabled: Boolean(clientId),
    async queryFn() {
      const { groupId } = parseGroupAssignment(
        unwrap(await ipc.clientGroups.getAssignment(clientId ?? '')),
      );
      // Without a group id the second request is skipped. A group that the server no longer
      // returns leaves `row` empty too, so both cases end as null.
      const row = groupId && unwrap(await ipc.clientGroups.get(groupId));
      return { client_id: clientId, group: row ? clientGroupOf(row) : null };
    },
  });

export const useCreateClientGroup = () =>
  useIpcMutation((input: ClientGroupInput) => ipc.clientGroups.create(input), GROUP_READS);

/** All features share a column: those that weren't switched here stay as a colleague left them. */
export const useUpdateClientGroup = (groupId: string) =>
  useIpcMutation(async ([own, before]: readonly [ClientGroupInput, ClientGroupInput]) => {
    // Read right before the write, since the row may have changed after the form was opened.
    const row = await readLatestRow('clientGroups', groupId);
    // If no current row is found, the values the form started from serve as the latest, so the
    // merge sees no foreign change.
    const latest = row ? groupInputOf(clientGroupOf(row)) : before;
    const merged = asRecord(mergeDocuments(own, before, latest, 'own'));
    // Only what differs from the latest row is sent. If a colleague changed the image and this
    // form only the name, the update carries the name alone.
    return ipc.clientGroups.update(groupId, changedFields(merged, { ...latest }));
  }, GROUP_READS);

export const useDeleteClientGroup = () => useEntityDelete('clientGroups');

export const useUploadGroupImage = () =>
  useIpcMutation(
    ({ groupId, filePath }: { groupId: string; filePath: string }) =>
      ipc.clientGroups.uploadImage(groupId, filePath),
    GROUP_READS,
  );

/** With null the client leaves their group. */
export const useAssignClientToGroup = (
  clientId: string,
  options?: IpcMutationOptions<unknown, string | null>,
) =>
  useIpcMutation((groupId: string | null) => ipc.clientGroups.assign(clientId, groupId), {
    ...options,
    invalidate: entityInvalidationKeys('clientGroupMemberships', options?.invalidate),
  });
