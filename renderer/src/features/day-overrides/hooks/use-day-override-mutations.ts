import type {
  DayOverrideBulkSkipInput,
  DayOverrideResponse,
  DayOverrideUpsertInput,
} from '@shared/bridge/members/day-overrides';
import { DAY_OVERRIDE_FEATURES } from '@shared/contracts/day-overrides';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { showErrorToast } from '@/lib/feedback';
import { ipc } from '@/lib/ipc';

/**
 * A refusal is returned, not shown: the caller has the place for it. The mirror's announcement of each
 * write refreshes what shows it, many at a time.
 */
export function useDayOverrideMutations() {
  const { t } = useTranslation();

  function announce<Result extends DayOverrideResponse>(result: Result): Result {
    // By id: several days may be removed at once.
    if (result.success && result.queued)
      toast.info(t('workouts.overrides.offlineSaved'), { id: 'day-overrides-queued' });
    if (result.success && result.superseded)
      toast.warning(t('workouts.overrides.superseded'), { id: 'day-overrides-superseded' });
    return result;
  }
  const bulkSkip = (input: DayOverrideBulkSkipInput) =>
    ipc.dayOverrides.bulkSkip(input).then(announce);
  return {
    upsert: (input: DayOverrideUpsertInput) => ipc.dayOverrides.upsert(input).then(announce),
    remove: (id: string) => ipc.dayOverrides.delete(id).then(announce),
    bulkSkip,
    /**
     * Excuses past days that a contract covers only in retrospect, for which its row has no room. It is
     * stored by then, so a failure is shown here, and is none of its own.
     */
    excuse(
      clientContractId: string,
      days: Pick<DayOverrideBulkSkipInput, 'startDate' | 'endDate'>,
    ): Promise<void> {
      const features = [...DAY_OVERRIDE_FEATURES];
      return bulkSkip({ ...days, features, clientContractId, inRetrospect: true })
        .then(({ success, error }) => void (success || showErrorToast(new Error(error))))
        .catch(showErrorToast);
    },
  };
}
