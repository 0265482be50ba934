import type { DayOverrideFeature } from '@shared/contracts/day-overrides';
import { useMemo } from 'react';
import { useClientOfContract } from '@/hooks/use-client-of-contract';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';
import { findDayOverride, toDayOverrideView } from '../lib/day-override-view';

/**
 * All overrides of a client, the latest day first: the client's own and those of every contract, as the
 * client's phone finds them.
 */
export function useDayOverrides({
  clientContractId,
  userId,
}: {
  clientContractId?: Id;
  userId?: Id;
}) {
  const contract = useClientOfContract(userId ? null : clientContractId);
  const owner = userId ?? contract.clientId;
  const { data, ...read } = useEntityPageAdvanced(
    'dayOverrides',
    {
      filters: [whereEquals('user_id', owner)],
      orderBy: 'override_date',
      orderDir: 'DESC',
      limit: 500,
    },
    { enabled: Boolean(owner), allPages: true },
  );
  const views = useMemo(() => {
    const overrides = data?.items.flatMap((row) => toDayOverrideView(row) ?? []) ?? [];
    const lookup = (feature: DayOverrideFeature, date: string) =>
      findDayOverride(overrides, feature, date);
    return { overrides, lookup };
  }, [data]);
  return { ...views, ...combineReads(contract, read) };
}
