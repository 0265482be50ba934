import { useAuthStore } from '@/stores/auth-store';
import { type Profile, useLookupStore } from '@/stores/lookup-store';

export function useOwnProfile(): Profile | undefined {
  const userId = useAuthStore((state) => state.userId);
  return useLookupStore((state) => state.profiles.get(userId ?? ''));
}
