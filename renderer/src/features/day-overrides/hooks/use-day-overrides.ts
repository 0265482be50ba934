import {
  DAY_OVERRIDE_FEATURES,
  type DayOverrideFeature,
  exceptionsByDay,
} from '@shared/contracts/day-overrides';
import { useMemo } from 'react';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientOfContract } from '@/hooks/use-client-of-contract';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';
import { toDayOverrideView } from '../lib/day-override-view';

/**
 * All overrides of a client, the latest day first: the client's own and those of every contract, as the
 * client's phone finds them. `today` is the client's, too: for them, the trainer's may be over.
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
  const { today } = useClientDay(owner);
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
    const rows = data?.items ?? [];
    const overrides = rows.flatMap((row) => toDayOverrideView(row) ?? []);
    const latest = new Map(
      DAY_OVERRIDE_FEATURES.map((feature) => [feature, exceptionsByDay(rows, feature)]),
    );
    const byId = new Map(overrides.map((view) => [view.id, view]));
    const lookup = (feature: DayOverrideFeature, date: string) =>
      byId.get(latest.get(feature)?.get(date)?.id ?? '') ?? null;
    return { rows, overrides, lookup };
  }, [data]);
  return { ...views, today, ...combineReads(contract, read) };
}
