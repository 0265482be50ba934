import { DAY_OVERRIDE_FEATURES } from '@shared/training/day-overrides';
import { useDayOverrideMutations } from '@/features/day-overrides/hooks/use-day-override-mutations';

/**
 * Excuses past days that a contract covers only in retrospect. Nobody coached the client on them, so
 * nothing was missed. The contract's row has no room for such days.
 */
export function useExcuseUncoachedDays() {
  const { bulkSkip } = useDayOverrideMutations();
  return async (
    clientContractId: string,
    days: { readonly startDate: string; readonly endDate: string },
  ): Promise<void> => {
    const features = [...DAY_OVERRIDE_FEATURES];
    const skip = { ...days, features, note: null, clientContractId, keepsExisting: true };
    const { success, error } = await bulkSkip(skip);
    if (!success) throw new Error(error);
  };
}
