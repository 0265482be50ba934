import type { CreateRequestKey } from '@shared/bridge/members/tabs';
import { useEffect, useEffectEvent } from 'react';
import { useViewActive } from '@/lib/query/view-activity';
import { useCreateRequestStore } from '@/stores/create-request-store';

/**
 * Handles clicks on "new" once each: `useCreateRequest('survey', openForm)`. List pages stay
 * mounted in their tabs; a click belongs to the one that is shown.
 */
export function useCreateRequest(
  key: CreateRequestKey,
  onRequest: () => void,
  { enabled = true }: { enabled?: boolean } = {},
): void {
  const active = useViewActive();
  const clicks = useCreateRequestStore((state) => state.pending[key] ?? 0);
  const handleRequest = useEffectEvent(onRequest);
  useEffect(() => {
    if (clicks === 0 || !active || !enabled) return;
    // Consumed first: the handler can open a tab and render this page again.
    if (useCreateRequestStore.getState().consumeCreateRequest(key)) handleRequest();
  }, [clicks, active, enabled, key]);
}
