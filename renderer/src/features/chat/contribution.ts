/*
 * Lists what the chat feature offers to the rest of the app: its pages, two parts for the
 * workspace and its sidebar. Each is loaded only when needed, and the string beside an import must
 * be the exact name of the export.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'chat-conversation': lazy(() => import('./pages/chat-page'), 'ChatPage'),
    'chat-new': lazy(() => import('./pages/new-chat-page'), 'NewChatPage'),
    'chat-create-group': lazy(() => import('./pages/create-group-page'), 'CreateGroupPage'),
    'chat-broadcast': lazy(() => import('./pages/broadcast-compose-page'), 'BroadcastComposePage'),
  },
  workspace: {
    messageAction: lazy(() => import('./components/client-message-action'), 'ClientMessageAction'),
    setVideoChat: lazy(
      () => import('./components/set-video/set-video-chat-entry'),
      'SetVideoChatEntry',
    ),
  },
  sidebars: {
    chat: lazy(() => import('./components/list/chat-sidebar'), 'ChatSidebar'),
  },
};
