import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { TestClient } from '../testing/client';
import { connect, Subscriber } from '../testing/subscriber';

let server: DemoServer;
let subscribers: Subscriber[];

beforeEach(async () => {
  server = await startDemoServer();
  subscribers = [];
});
afterEach(async () => {
  await Promise.all(subscribers.map((subscriber) => subscriber.close()));
  await server.close();
});

const signIn = (role: string) => TestClient.signIn(server, server.account(role));

async function listen(...args: Parameters<typeof Subscriber.start>): Promise<Subscriber> {
  const subscriber = await Subscriber.start(...args);
  subscribers.push(subscriber);
  return subscriber;
}

const note = (content: string) => ({
  table: 'client_notes',
  operation: 'create',
  payload: { user_id: server.account('client').userId, content },
});

test('a write is hinted to the staff of its company and to nobody else', async () => {
  const stranger = { email: 'owner@elsewhere.example', password: 'a long password' };
  await server.people.create({ ...stranger, companyId: crypto.randomUUID(), roles: ['owner'] });
  const owner = await signIn('owner');
  const colleague = await listen(await signIn('trainer'));
  const others = [
    await listen(await signIn('client')),
    await listen(await TestClient.signIn(server, stranger)),
  ];

  await owner.push(note('one'));
  await owner.push(note('two'), note('three'));

  await vi.waitFor(() => expect(colleague.heard).toHaveLength(2));
  expect(colleague.heard.map(({ body }) => body)).toEqual([
    { t: 'client_notes', op: 'created' },
    { t: 'client_notes', op: 'batch_sync' },
  ]);
  expect(others.map(({ heard }) => heard)).toEqual([[], []]);
});

test('messages wait for a client that is away', async () => {
  const owner = await signIn('owner');
  const session = { clientId: 'workstation', clean: false };
  const before = await Subscriber.start(owner, session);
  await before.close();
  await owner.push(note('while away'));

  const after = await listen(owner, session);
  await vi.waitFor(() => expect(after.heard).toHaveLength(1));
});

test('nobody listens to another person', async () => {
  const link = await connect(await signIn('owner'));
  const foreign = `quorvandel/users/${server.account('trainer').userId}/sync-hints`;
  await expect(link.subscribeAsync(foreign, { qos: 1 })).rejects.toThrow();
  await link.endAsync();
});

test('a stale token is refused', async () => {
  const owner = await signIn('owner');
  server.broker.refusals = 1;
  await expect(connect(owner)).rejects.toThrow('Connection refused: Not authorized');
  await (await connect(owner)).endAsync();

  server.sessions.accessSeconds = 0;
  await expect(connect(owner)).rejects.toThrow('Connection refused: Not authorized');
});
