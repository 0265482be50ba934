import { addDays, earlierDay } from '@shared/days/civil-day';
import { DAY_OVERRIDE_FEATURES, MAX_VACATION_DAYS } from '@shared/training/day-overrides';
import { useDayOverrideMutations } from '@/features/day-overrides/hooks/use-day-override-mutations';
import { showErrorToast } from '@/lib/feedback';

interface Days {
  readonly startDate: string;
  readonly endDate: string;
}

/** A contract may have been closed for longer than any vacation. */
function vacationsOf({ startDate, endDate }: Days): Days[] {
  const next = addDays(startDate, MAX_VACATION_DAYS);
  const first = { startDate, endDate: earlierDay(endDate, addDays(next, -1)) };
  return next > endDate ? [first] : [first, ...vacationsOf({ startDate: next, endDate })];
}

/**
 * Excuses past days that a contract covers only in retrospect. Nobody coached the client on them, so
 * nothing was missed. The contract's row has no room for such days. It is stored by then, so a failure
 * is shown here, and is none of its own.
 */
export function useExcuseUncoachedDays() {
  const { bulkSkip } = useDayOverrideMutations();
  async function excuse(clientContractId: string, days: Days): Promise<void> {
    const features = [...DAY_OVERRIDE_FEATURES];
    const skip = { features, note: null, clientContractId, keepsExisting: true };
    // At once, so that all are stored before the first has been sent.
    const results = await Promise.all(
      vacationsOf(days).map((vacation) => bulkSkip({ ...skip, ...vacation })),
    );
    const failed = results.find(({ success }) => !success);
    if (failed) throw new Error(failed.error);
  }
  return (clientContractId: string, days: Days) =>
    excuse(clientContractId, days).catch(showErrorToast);
}
