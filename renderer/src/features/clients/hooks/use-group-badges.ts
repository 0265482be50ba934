/*
 * Joins client groups with their memberships into a map from client to badge. Both are read over
 * all pages, and the map is rebuilt when either read brings new data.
 */
import type { EntityName } from '@shared/sdk/entity-channels';
import { useMemo } from 'react';
import { useEntityPageAdvanced } from '@/hooks/use-entity';

export interface GroupBadge {
  readonly name: string;
  readonly abbreviation: string;
  readonly color: string;
}

const useEveryRow = <E extends EntityName>(entity: E) =>
  useEntityPageAdvanced(entity, { limit: 1000 }, { allPages: true });

/** The group of each client who belongs to one, by the client's id. */
export function useGroupBadges(): ReadonlyMap<string, GroupBadge> {
  const { data: groups } = useEveryRow('clientGroups');
  const { data: memberships } = useEveryRow('clientGroupMemberships');
  return useMemo(() => {
    const badges = new Map(
      groups?.items.map(({ id, name, abbreviation, color }) => [
        id,
        { name: name ?? '', abbreviation: abbreviation ?? '', color: color ?? 'currentColor' },
      ]),
    );
    // Drops memberships that lack a client or whose group isn't known, so the map stays empty
    // until both reads have arrived.
    const ofClients = (memberships?.items ?? []).flatMap(({ client_id, group_id }) => {
      const badge = badges.get(group_id ?? '');
      return client_id && badge ? [[client_id, badge] as const] : [];
    });
    // With two memberships for one client, the later in the list wins.
    return new Map(ofClients);
  }, [groups, memberships]);
}
