import { contractTerms } from '@shared/contracts/contract-life';
import { DAY_OVERRIDE_FEATURES, MAX_VACATION_DAYS } from '@shared/contracts/day-overrides';
import { addDays, dayCount, eachDay } from '@shared/days/civil-day';
import { coversDay } from '@shared/days/day-term';
import { useDayOverrideMutations } from '@/features/day-overrides/hooks/use-day-override-mutations';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { showErrorToast } from '@/lib/feedback';

interface Days {
  readonly startDate: string;
  readonly endDate: string;
}

/** Those that follow each other, as far as a vacation may last: a contract can be closed for years. */
function vacationsOf(days: readonly string[]): Days[] {
  const vacations: Days[] = [];
  for (const day of days) {
    const last = vacations.at(-1);
    const goesOn =
      last?.endDate === addDays(day, -1) && dayCount(last.startDate, day) <= MAX_VACATION_DAYS;
    if (last && goesOn) vacations.splice(-1, 1, { ...last, endDate: day });
    else vacations.push({ startDate: day, endDate: day });
  }
  return vacations;
}

/**
 * Excuses past days that a contract covers only in retrospect. Nobody coached the client on them, but
 * under another contract, so nothing was missed. The contract's row has no room for such days. It is
 * stored by then, so a failure is shown here, and is none of its own.
 */
export function useExcuseUncoachedDays(clientId: string | null | undefined) {
  const { bulkSkip } = useDayOverrideMutations();
  const { data: contracts = [] } = useClientContracts(clientId);
  const { today } = useClientDay(clientId);
  async function excuse(clientContractId: string, { startDate, endDate }: Days): Promise<void> {
    const others = contracts.filter(({ id }) => id !== clientContractId);
    const terms = [...contractTerms(others, today).values()];
    const days = eachDay(startDate, endDate).filter(
      (day) => !terms.some((term) => coversDay(term, day)),
    );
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
