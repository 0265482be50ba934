import type { PointerEvent } from 'react';
import { usePointing } from '@/hooks/use-pointing';
import { clientTab } from '@/lib/tabs/tab-requests';
import { anticipateTab, forgetAnticipatedTab } from '@/stores/anticipated-tab-store';

const clientAt = ({ target }: PointerEvent) =>
  target instanceof Element ? target.closest<HTMLElement>('[data-row]')?.dataset.row : undefined;

/** For a list of clients: draws the workspace of the one that the pointer rests on or presses. */
export const usePointedClient = () =>
  usePointing(clientAt, {
    prepare: (clientId) => anticipateTab(clientTab(clientId, '')),
    forget: forgetAnticipatedTab,
  });
