import { countEach } from '@shared/core/count-each';
import { sortRows } from '@shared/core/sort-rows';
import { useMemo } from 'react';
import { useEntityDelete, useEntityPageAdvanced } from '@/hooks/use-entity';
import { type IpcMutationOptions, useIpcMutation } from '@/hooks/use-ipc-mutation';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useQuery } from '@/lib/query/view-query';
import { type ClientGroupInput, clientGroupOf, parseGroupAssignment } from '../lib/client-groups';
import { joinedRead } from '../lib/joined-read';
import type { Id } from './company-rows';
import { useCompanyProfiles } from './use-members';

const EVERY_ROW = [{ limit: 1000 }, { allPages: true }] as const;
const GROUP_READS = { invalidate: entityInvalidationKeys('clientGroups') };

const useMemberships = () => useEntityPageAdvanced('clientGroupMemberships', ...EVERY_ROW);

/** The company's groups by name, each with the number of its members. */
export function useClientGroups() {
  const groups = useEntityPageAdvanced('clientGroups', ...EVERY_ROW);
  const memberships = useMemberships();
  const data = useMemo(() => {
    if (!groups.data || !memberships.data) return undefined;
    const counts = countEach(memberships.data.items.map(({ group_id }) => group_id));
    const rows = groups.data.items.map((row) => ({
      ...clientGroupOf(row),
      member_count: counts.get(row.id) ?? 0,
    }));
    return sortRows(rows, { sortValue: ({ name }) => name }, 'asc');
  }, [groups.data, memberships.data]);
  return joinedRead([groups, memberships], data);
}

/** A member whose profile is out of the user's reach has an id only. */
export function useClientGroupMembers(groupId: Id) {
  const memberships = useMemberships();
  const profiles = useCompanyProfiles();
  const data = useMemo(() => {
    if (!memberships.data || !profiles.data) return undefined;
    const profileOf = new Map(profiles.data.map((profile) => [profile.id, profile]));
    return memberships.data.items.flatMap(({ group_id, client_id }) =>
      client_id && group_id === groupId ? [{ client_id, profile: profileOf.get(client_id) }] : [],
    );
  }, [memberships.data, profiles.data, groupId]);
  return joinedRead([memberships, profiles], data);
}

/** A client's group as the server knows it. One that was just deleted here reads as none. */
export const useClientGroupAssignment = (clientId: Id) =>
  useQuery({
    queryKey: queryKeys.clientGroups.assignment(clientId),
    enabled: Boolean(clientId),
    async queryFn() {
      const { groupId } = parseGroupAssignment(
        unwrap(await ipc.clientGroups.getAssignment(clientId ?? '')),
      );
      const row = groupId && unwrap(await ipc.clientGroups.get(groupId));
      return { client_id: clientId, group: row ? clientGroupOf(row) : null };
    },
  });

export const useCreateClientGroup = () =>
  useIpcMutation((input: ClientGroupInput) => ipc.clientGroups.create(input), GROUP_READS);

export const useUpdateClientGroup = (groupId: string) =>
  useIpcMutation((input: ClientGroupInput) => ipc.clientGroups.update(groupId, input), GROUP_READS);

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
