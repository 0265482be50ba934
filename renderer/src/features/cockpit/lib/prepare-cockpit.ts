import { metricTileQuery } from '@/features/metrics/hooks/use-metric-detail';
import { clientToday } from '@/hooks/use-client-day';
import { metricNameQueries } from '@/hooks/use-metric-display-names';
import { i18n } from '@/i18n';
import { loadAhead } from '@/lib/query/load-ahead';
import type { QueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { selectTimeframe, useTimeframeStore } from '@/stores/timeframe-store';
import {
  comparisonRailQuery,
  periodGroupsQuery,
  statusRailQuery,
} from '../hooks/use-client-activity';
import { activityFeedQuery } from '../hooks/use-client-activity-feed';
import { feedScopeOf, windowOfSelection } from './timeframe-window';
import { trainerMetricsOf, useTrainerDashboardStore } from './trainer-dashboard-store';

/** Requests what a contract's cockpit shows before anybody scrolls. */
export async function prepareCockpit(
  cache: QueryClient,
  clientId: string,
  contractId: string,
): Promise<void> {
  const selection = selectTimeframe(useTimeframeStore.getState(), contractId);
  const today = clientToday(clientId);
  const window = windowOfSelection(selection, today);
  const scope = window && feedScopeOf(window, selection);
  await Promise.all([
    // A phase's days arrive with its groups.
    scope &&
      cache.prefetchInfiniteQuery({
        ...activityFeedQuery({ clientId, contractId, language: i18n.language, scope }),
        meta: { background: true },
      }),
    loadAhead(cache, periodGroupsQuery(clientId, contractId, selection, today)),
    loadAhead(cache, comparisonRailQuery(clientId, contractId, selection, today)),
    loadAhead(cache, statusRailQuery(clientId, contractId, today)),
    loadAhead(cache, metricNameQueries.metrics),
    loadAhead(cache, metricNameQueries.translations),
  ]);
}

/** Its tiles apart: some have to ask the server. */
export function prepareTiles(cache: QueryClient, clientId: string): void {
  const { userId = '' } = useAuthStore.getState();
  for (const key of trainerMetricsOf(useTrainerDashboardStore.getState(), userId))
    void loadAhead(cache, metricTileQuery(clientId, key));
}
