import { preloadLazyComponent } from '@/components/lazy';
import { contractAssignmentsQuery } from '@/features/admin/hooks/use-company-contracts';
import { clientHighlightsQuery } from '@/features/analytics/hooks/use-client-analytics';
import { chatClientsQuery } from '@/features/chat/hooks/use-chat-queries';
import {
  isCockpitPrepared,
  prepareCockpit,
  prepareTiles,
} from '@/features/cockpit/lib/prepare-cockpit';
import { habitQueries } from '@/features/habits/hooks/use-habits';
import { phasesQuery } from '@/features/phases/hooks/use-phases';
import { WORKSPACE_EMBEDS } from '@/features/registry';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { clientContractsQuery, loadedWorkspaceContract } from '@/hooks/use-client-contracts';
import { entityDetailQuery } from '@/hooks/use-entity';
import { featureFlagsQuery } from '@/hooks/use-feature-flags';
import { companySettingsQuery } from '@/lib/query/company-settings-query';
import { areLoaded, loadAhead } from '@/lib/query/load-ahead';
import type { QueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { clientNotesQuery } from '../hooks/use-client-notes';

/** What stands above the cockpit. */
function noticeQueries(clientId: string) {
  const habits = habitQueries(clientId);
  return [phasesQuery(clientId), habits.rows, habits.streaks];
}

/**
 * Requests what a client's workspace shows before anybody scrolls, each query at once instead of
 * with the component that it is for. Resolves when the cockpit is complete. The tiles are optional,
 * since they may ask the server.
 */
export async function prepareWorkspace(
  cache: QueryClient,
  clientId: string,
  { tiles }: { tiles: boolean },
): Promise<void> {
  const companyId = useAuthStore.getState().companyId ?? '';
  const scope = currentActorScope();
  const contracts = loadAhead(cache, clientContractsQuery(clientId, companyId));
  const notice = noticeQueries(clientId).map((query) => loadAhead<unknown>(cache, query));
  await contracts;
  // The next account's cache must not begin with queries of this one.
  if (currentActorScope() !== scope) return;
  const contract = loadedWorkspaceContract(cache, clientId, companyId);
  const cockpit = contract && prepareCockpit(cache, clientId, contract.id);
  // Whether the setup guide comes first must be known by then: it would push the cockpit down.
  const trainers = contract && loadAhead(cache, contractAssignmentsQuery(contract.id));
  if (tiles) prepareTiles(cache, clientId);
  void loadAhead(cache, entityDetailQuery('profiles', clientId));
  void loadAhead(cache, chatClientsQuery(clientId));
  void loadAhead(cache, featureFlagsQuery);
  void loadAhead(cache, companySettingsQuery(companyId));
  // They stand open below the cockpit.
  void loadAhead(cache, clientNotesQuery(clientId));
  await Promise.all([...notice, cockpit, trainers, preloadLazyComponent(WORKSPACE_EMBEDS.cockpit)]);
  if (currentActorScope() !== scope) return;
  // It keeps the main process busy for longer, and the cockpit is drawn without it.
  void loadAhead(cache, clientHighlightsQuery(clientId, scope, companyId));
}

/** Whether the cockpit needs nothing more, and can be drawn together with the workspace. */
export function isWorkspacePrepared(cache: QueryClient, clientId: string): boolean {
  const companyId = useAuthStore.getState().companyId ?? '';
  const contract = loadedWorkspaceContract(cache, clientId, companyId);
  return (
    contract !== undefined &&
    areLoaded(cache, noticeQueries(clientId)) &&
    (contract === null || isCockpitPrepared(cache, clientId, contract.id))
  );
}
