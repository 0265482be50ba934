import { type PointerEvent, useContext, useEffect, useState } from 'react';
import { preloadLazyComponent } from '@/components/lazy';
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
import { entityDetailQuery } from '@/hooks/use-entity';
import { featureFlagsQuery } from '@/hooks/use-feature-flags';
import { ipc } from '@/lib/ipc';
import { companySettingsQuery } from '@/lib/query/company-settings-query';
import { areLoaded, loadAhead } from '@/lib/query/load-ahead';
import { type QueryClient, useQueryClient } from '@/lib/query/view-query';
import { DrawnAhead } from '@/lib/tabs/drawn-ahead';
import { clientTab } from '@/lib/tabs/tab-requests';
import { anticipateTab, forgetAnticipatedTab, rehearseTab } from '@/stores/anticipated-tab-store';
import { useAuthStore } from '@/stores/auth-store';
import { clientContractsQuery, loadedWorkspaceContract } from './use-client-contracts';
import { clientNotesQuery } from './use-client-notes';

/** Longer than a pointer takes to cross a row on its way to another. */
const REST_MS = 60;
/** When the first screen is complete. */
const REHEARSAL_AFTER_MS = 2500;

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
async function prepareWorkspace(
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
  void loadAhead(cache, entityDetailQuery('profiles', clientId));
  void loadAhead(cache, chatClientsQuery(clientId));
  void loadAhead(cache, featureFlagsQuery);
  void loadAhead(cache, companySettingsQuery(companyId));
  // They stand open below the cockpit.
  void loadAhead(cache, clientNotesQuery(clientId));
  await Promise.all([...notice, cockpit, preloadLazyComponent(WORKSPACE_EMBEDS.cockpit)]);
  if (currentActorScope() !== scope) return;
  // These keep the main process busy for longer, and the cockpit is drawn without them.
  void loadAhead(cache, clientHighlightsQuery(clientId, scope, companyId));
  if (tiles) prepareTiles(cache, clientId);
}

/** Whether the cockpit needs nothing more, and can be drawn together with the workspace. */
function isWorkspacePrepared(cache: QueryClient, clientId: string): boolean {
  const companyId = useAuthStore.getState().companyId ?? '';
  const contract = loadedWorkspaceContract(cache, clientId, companyId);
  return (
    contract !== undefined &&
    areLoaded(cache, noticeQueries(clientId)) &&
    (contract === null || isCockpitPrepared(cache, clientId, contract.id))
  );
}

/**
 * Prepares and draws one client out of sight soon after the start. Both processes compile their code
 * at its first use, which the first client to be opened would have to wait for.
 */
export function useRehearsedPreparation(): void {
  const cache = useQueryClient();
  useEffect(() => {
    const rehearse = async () => {
      const scope = currentActorScope();
      const roster = await ipc.clients.getRoster({
        search: '',
        onlyMine: false,
        offset: 0,
        limit: 1,
      });
      const [client] = (roster.success && roster.data?.items) || [];
      if (!client || currentActorScope() !== scope) return;
      await prepareWorkspace(cache, client.id, { tiles: false });
      if (currentActorScope() === scope) await rehearseTab(clientTab(client.id, ''));
    };
    const timer = setTimeout(() => void rehearse(), REHEARSAL_AFTER_MS);
    return () => clearTimeout(timer);
  }, [cache]);
}

/**
 * Whether the cockpit can be drawn in one go. Growing with each response would take far longer. It
 * is true from the first render on for a client who was pointed at long enough.
 */
export function useWorkspacePreparation(clientId: string): boolean {
  const cache = useQueryClient();
  const [isReady, setReady] = useState(() => isWorkspacePrepared(cache, clientId));
  const isAhead = useContext(DrawnAhead) !== null;
  // While rendering: the main process works while the page is being drawn.
  const [preparation] = useState(() => prepareWorkspace(cache, clientId, { tiles: !isAhead }));
  useEffect(() => void preparation.finally(() => setReady(true)), [preparation]);
  return isReady;
}

class PointedClient {
  #clientId: string | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly cache: QueryClient) {}

  restOn(clientId: string | undefined, delay: number): void {
    clearTimeout(this.#timer);
    this.#clientId = clientId;
    if (clientId) this.#timer = setTimeout(() => void this.#prepare(clientId), delay);
  }

  leave = (): void => {
    this.restOn(undefined, 0);
    forgetAnticipatedTab();
  };

  async #prepare(clientId: string): Promise<void> {
    const scope = currentActorScope();
    await prepareWorkspace(this.cache, clientId, { tiles: true });
    if (this.#clientId === clientId && currentActorScope() === scope)
      await anticipateTab(clientTab(clientId, ''));
  }
}

const clientAt = ({ target }: PointerEvent) =>
  target instanceof Element ? target.closest<HTMLElement>('[data-row]')?.dataset.row : undefined;

/** For a list of clients: prepares the one that the pointer rests on or presses, and draws it ahead. */
export function usePointedClient() {
  const cache = useQueryClient();
  const [pointing] = useState(() => new PointedClient(cache));
  useEffect(() => pointing.leave, [pointing]);
  return {
    onPointerOver: (event: PointerEvent) => pointing.restOn(clientAt(event), REST_MS),
    onPointerDown: (event: PointerEvent) => pointing.restOn(clientAt(event), 0),
    onPointerLeave: pointing.leave,
  };
}
