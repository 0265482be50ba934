import type {
  DayOverrideBulkSkipInput,
  DayOverrideResponse,
  DayOverrideUpsertInput,
} from '@shared/bridge/members/day-overrides';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { ipc } from '@/lib/ipc';

/** Somebody has to ask a colleague what was lost. */
const NOTICE_MS = 20_000;

/**
 * A refusal is returned, not shown: the caller has the place for it. The mirror's announcement of each
 * write refreshes what shows it, many at a time.
 */
export function useDayOverrideMutations() {
  const { t } = useTranslation();

  function announce<Result extends DayOverrideResponse>(result: Result): Result {
    // By id: several days may be removed at once.
    if (result.queued)
      toast.info(t('workouts.overrides.offlineSaved'), { id: 'day-overrides-queued' });
    if (result.superseded)
      toast.warning(t('workouts.overrides.superseded'), { id: 'day-overrides-superseded' });
    if (result.replacedOther)
      toast.warning(t('workouts.overrides.replacedOther'), { duration: NOTICE_MS });
    return result;
  }
  return {
    upsert: (input: DayOverrideUpsertInput) => ipc.dayOverrides.upsert(input).then(announce),
    remove: (id: string) => ipc.dayOverrides.delete(id).then(announce),
    bulkSkip: (input: DayOverrideBulkSkipInput) => ipc.dayOverrides.bulkSkip(input).then(announce),
  };
}
