/*
 * Gives components a function that turns a user id into a name, using the profiles in the lookup
 * store and a translated text for unknown people.
 */
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { resolvePersonName } from '@/lib/person-name';
import { useLookupStore } from '@/stores/lookup-store';

export type PersonNameResolver = (userId: string | null | undefined) => string;

export function usePersonNameResolver(): PersonNameResolver {
  const unknown = useTranslation().t('common.unknownPerson');
  const profiles = useLookupStore((state) => state.profiles);
  // Its identity changes only with the profiles or that text.
  return useCallback((userId) => resolvePersonName(userId, profiles, unknown), [profiles, unknown]);
}
