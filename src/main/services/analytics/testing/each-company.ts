/*
 * Sets up a company for tests and hands out helpers that write its rows straight into the mirror
 * store. The client and conversation helpers build on `add` and return what further rows need to
 * link to them. Each helper looks up `mirror.store` when it is called, so it works on the store
 * held at that moment.
 */
import { randomUUID } from 'node:crypto';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import { eachTestStore } from '../../persistence/testing/each-test-store';
import type { ReadPremises } from '../read-scope';

/** Gives every test of a file an empty company to fill and to compute figures of. */
export function eachCompany() {
  const mirror = eachTestStore();
  const companyId = randomUUID();
  // The premises read this object on each call, so a test can change the identity midway.
  const session = { identity: 'owner' };
  const premises: ReadPremises = {
    identity: () => session.identity,
    scopeRevision: () => mirror.store.getAnalyticsScopeRevision(),
    inputRevision: (id) => mirror.store.getAnalyticsInputRevision(id),
  };

  function add(table: string, row: object): string {
    // `row` is spread last, so a test can override the id or the company.
    const stored = { id: randomUUID(), company_id: companyId, ...row };
    mirror.store.storeRows(table, [stored]);
    return stored.id;
  }

  // `contract` overrides the defaults, as with `{ status: 'paused' }`. Without a trainer no
  // assignment is written.
  function addClient(full_name: string, trainer_id?: string, contract: object = {}) {
    const id = add('profiles', { full_name, unit_system: 'metric' });
    const contractId = add('client_contracts', { client_id: id, status: 'active', ...contract });
    if (trainer_id)
      add('client_trainer_assignments', { trainer_id, client_contract_id: contractId });
    return { id, contractId };
  }

  /** Returns a function that writes a message to the new conversation. */
  function addConversation(...userIds: string[]) {
    // Two members make a direct chat, three or more a group.
    const conversation_id = add('chat_conversations', { is_group: userIds.length > 2 });
    for (const user_id of userIds)
      add('chat_conversation_participants', { conversation_id, user_id });
    return (sender_id: string, created_at: string) =>
      add('chat_messages', { conversation_id, sender_id, created_at });
  }

  const reader = () => new MirrorReader(mirror.store);
  return { mirror, companyId, session, premises, reader, add, addClient, addConversation };
}

export const minutesAgo = (minutes: number) =>
  new Date(Date.now() - minutes * 60_000).toISOString();
/**
 * Fractions work too: 30.5 days are 43,920 minutes.
 */
export const daysAgo = (days: number) => minutesAgo(days * 1440);
