import type {
  DayOverrideBulkSkipInput,
  DayOverrideResponse,
  DayOverrideUpsertInput,
} from '@shared/bridge/members/day-overrides';
import { useQueryClient } from '@tanstack/react-query';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { ipc } from '@/lib/ipc';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';

/** A refusal is returned, not shown: the caller has the place for it. */
export function useDayOverrideMutations() {
  const { t } = useTranslation();
  const cache = useQueryClient();

  function announce<Result extends DayOverrideResponse>(result: Result): Result {
    // By id: several spans of days may be written at once.
    if (result.success && result.queued)
      toast.info(t('workouts.overrides.offlineSaved'), { id: 'day-overrides-queued' });
    if (result.success && result.superseded)
      toast.warning(t('workouts.overrides.superseded'), { id: 'day-overrides-superseded' });
    void invalidateEntityQueries(cache, 'dayOverrides');
    return result;
  }
  return {
    upsert: (input: DayOverrideUpsertInput) => ipc.dayOverrides.upsert(input).then(announce),
    remove: (id: string) => ipc.dayOverrides.delete(id).then(announce),
    bulkSkip: (input: DayOverrideBulkSkipInput) => ipc.dayOverrides.bulkSkip(input).then(announce),
  };
}
