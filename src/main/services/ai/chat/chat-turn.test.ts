import type { AiCompletionMessage } from '@shared/ai/chat-completion';
import { expect, it } from 'vitest';
import { NO_CLIENT_TOOLS } from './chat-tools';
import { runChatTurn } from './chat-turn';

it('says which day it is, from which "until Monday" counts', async () => {
  const sent: AiCompletionMessage[] = [];
  const provider = {
    complete: async ({ messages }: { messages: readonly AiCompletionMessage[] }) => {
      sent.push(...messages);
      return { text: 'Gut' };
    },
  };
  const context = { id: 'view', kind: 'other', dirty: false } as const;
  const turn = { contextId: 'view', text: 'Ab Montag?', history: [], language: 'de' };
  const tools = { ...NO_CLIENT_TOOLS, authorize: async () => '' };
  await runChatTurn(provider, { context, tools }, turn, new AbortController().signal);
  const day = new Date().toLocaleDateString('de', { weekday: 'long', day: 'numeric' });
  for (const part of day.split(/\W+/)) expect(sent[0]?.text).toContain(part);
});
