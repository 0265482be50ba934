/*
 * Drives whole chat turns with a scripted provider and fake tools, and checks the prompt that is
 * sent and how prepared proposals reach the approval step.
 */
import type { AiCompletionMessage } from '@shared/ai/chat-completion';
import { expect, it } from 'vitest';
import { type AiChatToolAccess, NO_CLIENT_TOOLS } from './chat-tools';
import { runChatTurn } from './chat-turn';

const view = { id: 'view', kind: 'other', dirty: false } as const;
const turn = { contextId: 'view', text: 'Ab Montag?', history: [], language: 'de' };

it('says which day it is, from which "until Monday" counts', async () => {
  const sent: AiCompletionMessage[] = [];
  const provider = {
    complete: async ({ messages }: { messages: readonly AiCompletionMessage[] }) => {
      // Copies the messages as they are at this call, since the turn goes on adding to the same
      // array.
      sent.push(...messages);
      return { text: 'Gut' };
    },
  };
  const tools = { ...NO_CLIENT_TOOLS, authorize: async () => '' };
  await runChatTurn(provider, { context: view, tools }, turn, new AbortController().signal);
  const day = new Date().toLocaleDateString('de', { weekday: 'long', day: 'numeric' });
  // Weekday and day number are looked for separately, because the prompt writes them inside a
  // longer date.
  for (const part of day.split(/\W+/)) expect(sent[0]?.text).toContain(part);
});

it('asks for the approval of what was prepared, also where the turn must end without an answer', async () => {
  let [proposals, rounds] = [1, 0];
  const provider = {
    async complete() {
      rounds += 1;
      // With one proposal, round 1 prepares and each later round searches. No round gives an
      // answer, so the turn runs into its limit.
      const name = rounds > proposals ? 'qv_search_catalog' : 'qv_prepare_action';
      return { toolCalls: [{ id: '1', name, arguments: {} }] };
    },
  };
  const requested: unknown[] = [];
  const tools: AiChatToolAccess = {
    ...NO_CLIENT_TOOLS,
    authorize: async () => '',
    async call(name, args) {
      if (name === 'qv_request_apply') requested.push(args);
      // Only the prepare call returns a proposal id, so there is one proposal to request approval
      // for.
      const data = name === 'qv_prepare_action' ? { proposal_id: 'plan', revision: 'r1' } : {};
      return { status: 'ok', data };
    },
  };
  const run = () =>
    runChatTurn(provider, { context: view, tools }, turn, new AbortController().signal);
  expect(await run()).toMatchObject({
    text: expect.stringContaining('Freigabe'),
    proposalIds: ['plan'],
  });
  expect(requested).toEqual([{ proposal_id: 'plan', revision: 'r1' }]);
  // With nothing prepared there is nothing to approve, so the limit's error must reach the caller
  // instead of a reply.
  [proposals, rounds] = [0, 0];
  await expect(run()).rejects.toMatchObject({ code: 'context_too_large' });
});
