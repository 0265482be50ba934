import { connectAsync } from 'mqtt';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { TestClient } from '../testing/client';
import { Subscriber } from '../testing/subscriber';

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

async function listen(...args: Parameters<typeof Subscriber.connect>): Promise<Subscriber> {
  const subscriber = await Subscriber.connect(...args);
  subscribers.push(subscriber);
  return subscriber;
}

const aClient = () => server.database.find('client_contracts')[0]?.client_id;
const note = (content: string) => ({
  table: 'client_notes',
  operation: 'create',
  payload: { user_id: aClient(), content },
});

test('a write is hinted to the staff of its company and to nobody else', async () => {
  const stranger = await server.people.create({
    email: 'stranger@elsewhere.example',
    companyId: crypto.randomUUID(),
    roles: ['owner'],
    password: 'a long password',
  });
  const owner = await TestClient.signIn(server, server.account('owner'));
  const colleague = await listen(await TestClient.signIn(server, server.account('trainer')));
  const others = [
    await listen(await TestClient.signIn(server, server.account('client'))),
    await listen(
      await TestClient.signIn(server, {
        ...server.account('owner'),
        ...stranger,
        password: 'a long password',
      }),
    ),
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
  const owner = await TestClient.signIn(server, server.account('owner'));
  const session = { clientId: 'workstation', clean: false };
  const before = await listen(owner, session);
  await before.close();
  await owner.push(note('while away'));

  const after = await listen(owner, session);
  await vi.waitFor(() => expect(after.heard).toHaveLength(1));
});

test('nobody listens to another person, publishes, or connects with a stale token', async () => {
  const owner = await TestClient.signIn(server, server.account('owner'));
  const { url, username, password } = (await owner.get('/api/v2/mqtt/credentials')).body;
  const link = await connectAsync(url, { username, password, reconnectPeriod: 0 });
  const [grant] = await link
    .subscribeAsync(`quorvandel/users/${server.account('trainer').userId}/sync-hints`, { qos: 1 })
    .catch((failure) => [{ qos: 128, failure }]);
  expect(grant?.qos).toBe(128);
  await link.endAsync();

  server.sessions.expireAccessTokens();
  await expect(connectAsync(url, { username, password, reconnectPeriod: 0 })).rejects.toThrow(
    'Connection refused: Not authorized',
  );
});
