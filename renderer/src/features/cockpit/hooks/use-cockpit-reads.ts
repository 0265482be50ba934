import { timeframeKey } from '@shared/days/timeframe';
import { useDeferredValue } from 'react';
import { keepPreviousData } from '@/lib/query/view-query';
import {
  useClientComparisonRail,
  useClientPeriodGroups,
  useClientStatusRail,
} from './use-client-activity';
import type { FeedScope } from './use-client-activity-feed';
import { useClientTimeframe } from './use-client-timeframe';

/** Keeps the old figures in place while those of a new timeframe are computed. */
const KEEP = { placeholderData: keepPreviousData };

/** The queries behind one contract's cockpit. Remount for another contract. */
export function useCockpitReads(clientId: string, contractId: string) {
  // The phases arrive with the comparison, which in turn needs the selection.
  const { selection } = useClientTimeframe(contractId, null);
  const groups = useClientPeriodGroups(clientId, contractId, selection, KEEP);
  const rail = useClientStatusRail(clientId, contractId);
  // Requests are served in order. The comparison takes longest, so it queues behind the feed's
  // first page, which is requested as soon as the groups have brought the window.
  const hasGroups = !groups.isPending && !groups.isPlaceholderData;
  const enabled = useDeferredValue(hasGroups) && hasGroups;
  const comparison = useClientComparisonRail(clientId, contractId, selection, { ...KEEP, enabled });
  const phases = comparison.isPlaceholderData ? undefined : comparison.data?.phases;
  const { setSelection } = useClientTimeframe(contractId, phases ?? null);

  const window = [groups, comparison].find((read) => read.data && !read.isPlaceholderData)?.data
    ?.window;
  const scope: FeedScope | null = window
    ? { from: window.start, to: window.end, key: timeframeKey(selection) }
    : null;
  const { data, isPending: isLoading, error, refetch } = comparison;
  return {
    selection,
    setSelection,
    rail,
    comparison: { data, isLoading, error, refetch },
    groups,
    window: window ?? null,
    scope,
    isSwitching: groups.isPlaceholderData || comparison.isPlaceholderData,
  };
}
