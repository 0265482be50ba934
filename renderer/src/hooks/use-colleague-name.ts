import { coachUserIds } from '@shared/people/coaching-roles';
import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useLookupStore } from '@/stores/lookup-store';
import { type PersonNameResolver, usePersonNameResolver } from './use-person-name-resolver';

/** Tells who has left the team. Until the roles are there, nobody has. */
export function useHasLeft(): (userId: string | null | undefined) => boolean {
  const roles = useLookupStore((state) => state.roles);
  const profiles = useLookupStore((state) => state.profiles);
  const team = useMemo(() => coachUserIds(roles), [roles]);
  return useCallback(
    (userId) =>
      team.size > 0 &&
      !team.has(userId ?? '') &&
      profiles.get(userId ?? '')?.account_type !== 'client',
    [team, profiles],
  );
}

/** Also says who has left the team, since nobody looks after what is theirs. */
export function useColleagueNameResolver(): PersonNameResolver {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  const hasLeft = useHasLeft();
  return useCallback(
    (userId) => {
      const name = nameOf(userId);
      return hasLeft(userId) ? t('common.hasLeft', { name }) : name;
    },
    [nameOf, hasLeft, t],
  );
}
