/*
 * Loads what a client's cockpit shows into the query cache ahead of time, and tells whether it is
 * there already. Loading and checking take their queries from one builder, so they agree as long
 * as the stored selection, the day and the language stay the same between the two calls. The
 * metric tiles are loaded apart and don't count towards the check.
 */
import { metricTileQuery } from '@/features/metrics/hooks/use-metric-detail';
import { clientDay } from '@/hooks/use-client-day';
import { metricNameQueries } from '@/hooks/use-metric-display-names';
import { lastKnownDay } from '@/hooks/use-unknown-days';
import { i18n } from '@/i18n';
import { areLoaded, loadAhead } from '@/lib/query/load-ahead';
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

/** What a contract's cockpit shows before anybody scrolls. */
function cockpitQueries(clientId: string, contractId: string) {
  const selection = selectTimeframe(useTimeframeStore.getState(), contractId);
  const { today } = clientDay(clientId);
  // The feed's window is reckoned from the last known day, while the figures below are asked for
  // by `today`. For a phase it is undefined, and so are `scope` and `feed`.
  const window = windowOfSelection(selection, lastKnownDay(clientId));
  const scope = window && feedScopeOf(window, selection);
  return {
    // A phase's days arrive with its groups.
    feed: scope && activityFeedQuery({ clientId, contractId, language: i18n.language, scope }),
    figures: [
      periodGroupsQuery(clientId, contractId, selection, today),
      comparisonRailQuery(clientId, contractId, selection, today),
      statusRailQuery(clientId, contractId, today),
      metricNameQueries.metrics,
      metricNameQueries.translations,
    ],
  };
}

export async function prepareCockpit(
  cache: QueryClient,
  clientId: string,
  contractId: string,
): Promise<void> {
  const { feed, figures } = cockpitQueries(clientId, contractId);
  // Without a feed query the first entry is undefined, which `Promise.all` passes through as
  // already settled.
  await Promise.all([
    feed && loadAhead(cache, feed),
    ...figures.map((query) => loadAhead<unknown>(cache, query)),
  ]);
}

export function isCockpitPrepared(
  cache: QueryClient,
  clientId: string,
  contractId: string,
): boolean {
  const { feed, figures } = cockpitQueries(clientId, contractId);
  // For a phase this is false even when all the figures are loaded, because there is no feed query
  // to look up.
  return feed !== undefined && areLoaded(cache, [feed, ...figures]);
}

/** Its tiles apart: some have to ask the server. */
export function prepareTiles(cache: QueryClient, clientId: string): void {
  const { userId = '' } = useAuthStore.getState();
  // Not awaited: the caller goes on at once, and the tiles arrive one by one.
  for (const key of trainerMetricsOf(useTrainerDashboardStore.getState(), userId))
    void loadAhead(cache, metricTileQuery(clientId, key));
}
