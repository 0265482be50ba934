import { timeframeKey } from '@shared/days/timeframe';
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

/** The reads behind one contract's cockpit. Remount for another contract. */
export function useCockpitReads(clientId: string, contractId: string) {
  // The phases arrive with the comparison, which in turn needs the selection.
  const { selection } = useClientTimeframe(contractId, null);
  // First, because the feed waits for its window and requests are served in order.
  const groups = useClientPeriodGroups(clientId, contractId, selection, KEEP);
  const rail = useClientStatusRail(clientId, contractId);
  const comparison = useClientComparisonRail(clientId, contractId, selection, KEEP);
  const phases = comparison.isPlaceholderData ? undefined : comparison.data?.phases;
  const { setSelection } = useClientTimeframe(contractId, phases ?? null);

  const window = [groups, comparison].find((read) => read.data && !read.isPlaceholderData)?.data
    ?.window;
  const scope: FeedScope | null = window
    ? { from: window.start, to: window.end, key: timeframeKey(selection) }
    : null;
  return { selection, setSelection, rail, comparison, groups, window: window ?? null, scope };
}
