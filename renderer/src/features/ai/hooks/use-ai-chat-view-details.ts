import type { AiChatView, AiChatViewDetails } from '@shared/ai/chat-view';
import type { AiChatViewKind } from '@shared/ai/chat-vocabulary';
import { createContext, use, useEffect, useId } from 'react';
import { useAuthStore } from '@/stores/auth-store';
import { aiChatActorScope, useAiChatStore } from '../lib/chat-store';
import { aiChatViewDetailsKey } from '../lib/chat-view';

/** The view of the tab that a component is rendered in. */
export const AiChatEditorContext = createContext<AiChatView | null>(null);

/**
 * Tells the chat more about this editor's tab than its params do. Embedded in a page of another
 * kind, an editor publishes nothing: it must not change that page's client or contract.
 */
export function useAiChatViewDetails(kind: AiChatViewKind, details: AiChatViewDetails): void {
  const host = use(AiChatEditorContext);
  const scope = useAuthStore(aiChatActorScope);
  const lease = useId();
  const key = host?.kind === kind ? aiChatViewDetailsKey(scope, host) : undefined;
  const snapshot = JSON.stringify(details);
  useEffect(() => {
    if (!key) return;
    const { publish, unpublish } = useAiChatStore.getState();
    publish(key, lease, JSON.parse(snapshot));
    return () => unpublish(key, lease);
  }, [key, lease, snapshot]);
}
