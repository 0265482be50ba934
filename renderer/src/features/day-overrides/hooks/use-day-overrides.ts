import type { DayOverrideFeature } from '@shared/training/day-overrides';
import { useMemo } from 'react';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { findDayOverride, toDayOverrideView } from '../lib/day-override-view';

/** All overrides of the contract, or without one those of the user; latest day first. */
export function useDayOverrides({
  clientContractId,
  userId,
}: {
  clientContractId?: Id;
  userId?: Id;
}) {
  const owner = clientContractId
    ? whereEquals('client_contract_id', clientContractId)
    : whereEquals('user_id', userId);
  const { data, isLoading, error, refetch } = useEntityPageAdvanced(
    'dayOverrides',
    { filters: [owner], orderBy: 'override_date', orderDir: 'DESC', limit: 500 },
    { enabled: Boolean(clientContractId || userId), allPages: true },
  );
  const views = useMemo(() => {
    const overrides = data?.items.flatMap((row) => toDayOverrideView(row) ?? []) ?? [];
    const lookup = (feature: DayOverrideFeature, date: string) =>
      findDayOverride(overrides, feature, date);
    return { overrides, lookup };
  }, [data]);
  return { ...views, isLoading, error, refetch };
}
