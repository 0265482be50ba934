import { useMemo } from 'react';
import { useClientTimeframe } from '@/hooks/use-client-timeframe';
import { useLastKnownDay } from '@/hooks/use-unknown-days';
import { keepPreviousData } from '@/lib/query/view-query';
import { feedScopeOf, windowOfSelection } from '../lib/timeframe-window';
import {
  useClientComparisonRail,
  useClientPeriodGroups,
  useClientStatusRail,
} from './use-client-activity';

/** Keeps the old figures in place while those of a new timeframe are computed. */
const KEEP = { placeholderData: keepPreviousData };

/** The queries behind one contract's cockpit. Remount for another contract. */
export function useCockpitReads(clientId: string, contractId: string) {
  // The phases arrive with the comparison, which in turn needs the selection.
  const { selection } = useClientTimeframe(contractId, null);
  const groups = useClientPeriodGroups(clientId, contractId, selection, KEEP);
  const rail = useClientStatusRail(clientId, contractId);
  const comparison = useClientComparisonRail(clientId, contractId, selection, KEEP);
  const phases = comparison.isPlaceholderData ? undefined : comparison.data?.phases;
  const { setSelection } = useClientTimeframe(contractId, phases ?? null);

  const lastDay = useLastKnownDay(clientId);
  // Only a phase's days have to be looked up; for others the feed needn't wait.
  const ownWindow = useMemo(() => windowOfSelection(selection, lastDay), [selection, lastDay]);
  const window =
    [groups, comparison].find((read) => read.data && !read.isPlaceholderData)?.data?.window ??
    ownWindow;
  const { data, isPending: isLoading, error, refetch } = comparison;
  return {
    selection,
    setSelection,
    rail,
    phases: data?.phases ?? [],
    comparison: {
      // A period without days has nothing to compare.
      data: window && window.length > 0 ? data : undefined,
      isLoading,
      error,
      refetch,
    },
    groups,
    window: window ?? null,
    scope: window ? feedScopeOf(window, selection) : null,
    isSwitching: groups.isPlaceholderData || comparison.isPlaceholderData,
  };
}
