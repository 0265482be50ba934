import { useContext, useEffect, useState } from 'react';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { ipc } from '@/lib/ipc';
import { useQueryClient } from '@/lib/query/view-query';
import { DrawnAhead } from '@/lib/tabs/drawn-ahead';
import { clientTab } from '@/lib/tabs/tab-requests';
import { rehearseTab } from '@/stores/anticipated-tab-store';
import { isWorkspacePrepared, prepareWorkspace } from '../lib/prepare-workspace';

/** When the first screen is complete. */
const REHEARSAL_AFTER_MS = 2500;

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
 * Whether the cockpit can be drawn in one go. Growing with each response would take far longer. What
 * surrounds it is drawn meanwhile.
 */
export function useWorkspacePreparation(clientId: string): boolean {
  const cache = useQueryClient();
  const tiles = useContext(DrawnAhead) !== 'rehearsal';
  // While rendering: the effects of a page that is drawn ahead would wait until it is shown.
  const [isReady, setReady] = useState(() => {
    void prepareWorkspace(cache, clientId, { tiles }).finally(() => setReady(true));
    return isWorkspacePrepared(cache, clientId);
  });
  return isReady;
}
