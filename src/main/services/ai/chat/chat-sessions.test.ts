/*
 * Runs the session cache against a fake service whose `open` list mirrors the contexts that are
 * open at the moment.
 */
import { expect, it } from 'vitest';
import type { AiService } from '../ai-service';
import { AiChatSessions } from './chat-sessions';

it('holds one context for each grant, and closes the first of more than 40', async () => {
  const clients = Array.from({ length: 41 }, (_, index) => `client-${index}`);
  const open: string[] = [];
  const service = {
    state: () => ({ connections: [{ id: 'chat', provider: 'integrated' }] }),
    grantOf: (scope: object) => ({ ...scope, domains: ['notes'] }),
    async openIntegratedContext(_: string, clientId: string) {
      open.push(clientId);
      return { status: 'ok', data: { context_id: clientId } };
    },
    closeInternalContext: (id: string) => open.splice(open.indexOf(id), 1),
  };
  const sessions = new AiChatSessions(service as unknown as AiService, { context: async () => '' });
  const bind = (clientId: string) =>
    sessions.tools({ id: 'view', kind: 'client', clientId, contractId: 'contract', dirty: false });

  // Both calls miss the cache before either has stored its context, so both open one. The later
  // one must close its duplicate, which leaves a single entry.
  await Promise.all([bind('client-0'), bind('client-0')]);
  expect(open).toEqual(['client-0']);
  // Clients 1 to 39 fill the cache to 40. Asking for client 0 again is a hit and does not renew
  // its place, so client 40 pushes it out.
  for (const clientId of [...clients.slice(1, 40), 'client-0', 'client-40']) await bind(clientId);
  expect(open).toEqual(clients.slice(1));
  sessions.clear();
  expect(open).toEqual([]);
});
