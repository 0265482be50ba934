import { event, request } from '../member';

/** Desktop assistants and the chat in the application. */
export const aiMembers = {
  state: request<[], unknown>('ai:state'),
  connect: request<[provider: 'claude' | 'chatgpt'], unknown>('ai:connect'),
  configuration: request<[connectionId: string], string>('ai:configuration'),
  revoke: request<[connectionId: string]>('ai:revoke'),
  grant:
    request<
      [
        {
          readonly connectionId: string;
          readonly clientId: string;
          readonly contractId: string;
          readonly domains: readonly string[];
        },
      ]
    >('ai:grant'),
  approve: request<[operationId: string, revision: string], unknown>('ai:approve'),
  reject: request<[operationId: string]>('ai:reject'),
  exportExtension: request<[connectionId: string], { readonly saved: boolean }>(
    'ai:exportExtension',
  ),
  chat: {
    status: request<[], unknown>('ai:chat:status'),
    context: request<[view: unknown], unknown>('ai:chat:context'),
    send: request<unknown[], unknown>('ai:chat:send'),
    cancel: request<[contextId?: string]>('ai:chat:cancel'),
    account: request<[], unknown>('ai:chat:account'),
    configure: request<
      [settings: { readonly enabled: boolean; readonly budgetMicroEur: number }],
      unknown
    >('ai:chat:configure'),
    connection: request<[], unknown>('ai:chat:connection'),
  },
  onAiChanged: event('ai:changed'),
  onAiChatInvalidated: event('ai:chat:invalidated'),
};
