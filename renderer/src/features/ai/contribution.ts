/*
 * Registers the chat panel and the settings page for AI, both imported only when needed.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  rightSidebars: { ai: lazy(() => import('./panels/ai-chat-panel'), 'AiChatPanel') },
  settings: { ai: lazy(() => import('./pages/ai-connections-page'), 'AiConnectionsPage') },
};
