import type { PointerEvent } from 'react';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { usePointing } from '@/hooks/use-pointing';
import { useQueryClient } from '@/lib/query/view-query';
import { clientTab } from '@/lib/tabs/tab-requests';
import { anticipateTab, forgetAnticipatedTab } from '@/stores/anticipated-tab-store';
import { prepareWorkspace } from '../lib/prepare-workspace';

const clientAt = ({ target }: PointerEvent) =>
  target instanceof Element ? target.closest<HTMLElement>('[data-row]')?.dataset.row : undefined;

/** For a list of clients: prepares the one that the pointer rests on or presses, and draws it ahead. */
export function usePointedClient() {
  const cache = useQueryClient();
  return usePointing(clientAt, {
    async prepare(clientId, isWanted) {
      const scope = currentActorScope();
      await prepareWorkspace(cache, clientId, { tiles: true });
      if (isWanted() && currentActorScope() === scope) await anticipateTab(clientTab(clientId, ''));
    },
    forget: forgetAnticipatedTab,
  });
}
