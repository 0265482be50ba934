/*
 * Looks up the signed-in user in the shared profiles, and follows changes to either store.
 * Undefined when no profile is found.
 */
import type { Person } from '@shared/people/person';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';

export function useOwnProfile(): Person | undefined {
  const userId = useAuthStore((state) => state.userId);
  return useLookupStore((state) => state.profiles.get(userId ?? ''));
}
