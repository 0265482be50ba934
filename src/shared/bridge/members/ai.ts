import type {
  AiChatAccount,
  AiChatContext,
  AiChatReply,
  AiChatSettings,
  AiChatStatus,
  AiChatTurn,
} from '../../ai/chat';
import type { AiChatView } from '../../ai/chat-view';
import type { AiConnection, AiGrant, AiOperation, AiUiState } from '../../ai/records';
import { event, request } from '../member';

/** Desktop assistants and the chat in the application. */
export const aiMembers = {
  state: request<[], AiUiState>('ai:state'),
  connect: request<
    [provider: 'claude' | 'chatgpt'],
    { readonly connection: AiConnection; readonly configuration: string }
  >('ai:connect'),
  configuration: request<[connectionId: string], string>('ai:configuration'),
  revoke: request<[connectionId: string]>('ai:revoke'),
  grant: request<[grant: AiGrant]>('ai:grant'),
  approve: request<[operationId: string, revision: string], AiOperation>('ai:approve'),
  reject: request<[operationId: string]>('ai:reject'),
  exportExtension: request<[connectionId: string], { readonly saved: boolean }>(
    'ai:exportExtension',
  ),
  chat: {
    status: request<[], AiChatStatus>('ai:chat:status'),
    context: request<[view: AiChatView], AiChatContext>('ai:chat:context'),
    send: request<[turn: AiChatTurn], AiChatReply>('ai:chat:send'),
    cancel: request<[contextId?: string]>('ai:chat:cancel'),
    account: request<[], AiChatAccount>('ai:chat:account'),
    configure: request<[settings: AiChatSettings], AiChatAccount>('ai:chat:configure'),
    connection: request<[], AiConnection>('ai:chat:connection'),
  },
  onAiChanged: event('ai:changed'),
  onAiChatInvalidated: event('ai:chat:invalidated'),
};
