/*
 * Runs the main process for chat tests and wraps its channels in short helpers. Before each test
 * an app starts, the trainer signs in and a direct conversation is opened, whose id the helpers
 * then use. ask returns the whole response, get builds on it and insists on success, and send and
 * shown build on get. onServer looks into the server's database instead, and queued and drain go
 * to the outbox.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { afterEach, beforeEach, expect, vi } from 'vitest';

/** The first start of a file compiles the whole main process. */
const START_LIMIT_MS = 60_000;

export const SEND = 'POST /api/v2/chat/messages';

/**
 * Repeats check every 10 ms until it stops throwing, for at most 5 seconds.
 */
export const eventually = <T>(check: () => T) =>
  vi.waitFor(check, { timeout: 5_000, interval: 10 });

const rowsOf = (data: unknown): UnknownRecord[] => (Array.isArray(data) ? data.map(asRecord) : []);

/** A signed-in trainer and her conversation with a client, fresh for each test. */
export function eachChat() {
  let app: RunningMain;
  let id = '';

  const ask = async (verb: string, ...args: unknown[]) =>
    asRecord(await app.ask(`chat:${verb}`, ...args));

  /** The data of a request that has to succeed. */
  const get = async (verb: string, ...args: unknown[]) => {
    const response = await ask(verb, ...args);
    expect(response, verb).not.toHaveProperty('error');
    return response.data;
  };
  const idFrom = async (verb: string, ...args: unknown[]) =>
    String(asRecord(await get(verb, ...args)).id);

  const outbox = () => import('../../../chat/outbox/current-queue');

  beforeEach(async () => {
    app = await runMain();
    await app.signIn('trainer');
    id = await idFrom('createOrGetDirectConversation', app.server.account('client').userId, true);
  }, START_LIMIT_MS);
  afterEach(() => app.release());

  return {
    // A getter, because app is assigned anew before each test and by restart; a plain property
    // would stay undefined.
    get app() {
      return app;
    },
    get id() {
      return id;
    },
    ask,
    get,
    idFrom,
    send: (content: string) => idFrom('sendMessage', id, content),
    shown: async () => rowsOf(await get('getMessages', id)),
    onServer: () => app.server.database.find('chat_messages', (row) => row.conversation_id === id),
    queued: async () => (await outbox()).peekOfflineMessageCount(),
    drain: async () => (await outbox()).drainChatQueue(),
    // id is kept, so the test goes on in the same conversation.
    async restart() {
      app = await runMain(app);
    },
  };
}
