import type { PageFilter } from '@shared/mirror/page-query';
import { useMemo } from 'react';
import { useEntityPage } from '@/hooks/use-entity';
import { useAuthStore } from '@/stores/auth-store';

const EVERY_CLIENT: readonly PageFilter[] = [
  { field: 'account_type', type: 'text', op: 'eq', value: 'client' },
];

/**
 * Which profiles are the user's clients; no filters until that is known. Leaders look after the
 * whole company, trainers after those whose contracts they hold.
 */
export function useClientFilters() {
  const isTrainer = useAuthStore((state) => state.role === 'trainer');
  const contracts = useEntityPage('clientContracts', { limit: 10_000 }, { enabled: isTrainer });
  const { data } = contracts;
  const filters = useMemo((): readonly PageFilter[] | undefined => {
    if (!isTrainer) return EVERY_CLIENT;
    const ids = new Set(data?.items.map((contract) => contract.client_id));
    return data && [{ field: 'id', type: 'text', op: 'in', value: [...ids].sort() }];
  }, [isTrainer, data]);
  return { filters, isEveryone: !isTrainer, contracts };
}
