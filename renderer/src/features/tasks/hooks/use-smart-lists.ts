import { useAuthStore } from '@/stores/auth-store';
import { useCompanyRows } from './use-company-rows';

/** The shared lists and the user's own. */
export function useSmartLists() {
  const userId = useAuthStore((auth) => auth.userId);
  const { data, error, isFetching, refetch } = useCompanyRows('smartLists', 'name');
  return {
    data: data?.filter((list) => list.is_shared || list.creator_id === userId),
    error,
    isFetching,
    refetch,
  };
}
