/*
 * Runs whole demo servers and talks to them through a test client, to check what a restart keeps
 * and how a response set by a test takes the place of a route. The tests share the `server`
 * variable, and the hook after each test closes whichever server it holds last. A test that starts
 * a second one must therefore close the first itself.
 */
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterEach, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from './server';
import { TestClient } from './testing/client';

const folder = temporaryFolder();
let server: DemoServer;
afterEach(async () => {
  await server.close();
});

test('a restart keeps rows, documents, sessions, passwords and the outcome of pushes', async () => {
  const snapshotPath = join(folder, 'state.json');
  server = await startDemoServer({ snapshotPath });
  const before = await TestClient.signIn(server, server.account('owner'));
  // Removes a seeded row on purpose. A restart seeds the demo's data again, so the row would
  // return if the snapshot didn't record its removal.
  const [gone] = server.database.find('client_groups');
  server.database.remove('client_groups', String(gone?.id));
  // Carries its own id, by which the server can recognise it when it is pushed again.
  const mutation = {
    id: crypto.randomUUID(),
    table: 'client_notes',
    operation: 'create',
    payload: { user_id: server.account('client').userId, content: 'kept' },
  };
  const pushed = await before.push(mutation);
  const defaults = '/api/v2/staff/notification-defaults';
  await before.send('PUT', defaults, { defaults: { weekly_summary: true } });
  const { password } = server.account('owner');
  const groups = server.database.find('client_groups');
  // Closing writes the snapshot, so it has to finish before the next start reads the file.
  await server.close();

  server = await startDemoServer({ snapshotPath });
  expect(server.account('owner').password).toBe(password);
  // Reuses the old tokens instead of signing in, which shows that the session itself was kept.
  const after = new TestClient(server.url, before.token, before.refreshToken);
  // The repeated push gets the first outcome, and the pull below finds a single note, so nothing
  // was written twice.
  expect(await after.push(mutation)).toEqual(pushed);
  expect((await after.pull('client_notes')).data).toEqual([pushed.data]);
  expect(server.database.find('client_groups')).toEqual(groups);
  expect((await after.get(defaults)).body.defaults).toEqual({ weekly_summary: true });
  expect((await after.refresh()).status).toBe(200);
});

test('a route that is not built gets 501, except while a test has set its response', async () => {
  server = await startDemoServer();
  const owner = await TestClient.signIn(server, server.account('owner'));
  const remove = (client = owner) => client.send('DELETE', '/api/v2/staff/unbuilt/7');
  expect((await remove()).status).toBe(501);

  // The handler's return value becomes the body: `/7` matches `:id`, which gives `{ id: '7' }`.
  const release = server.answers.set('DELETE /api/v2/staff/unbuilt/:id', ({ params }) => params);
  expect((await remove()).body).toEqual({ id: '7' });
  // A set response doesn't lift the sign-in: a client without a token is still refused.
  expect((await remove(new TestClient(server.url))).status).toBe(401);
  release();
  expect((await remove()).status).toBe(501);
});

test('a response set by a test replaces that one built route', async () => {
  server = await startDemoServer();
  const owner = await TestClient.signIn(server, server.account('owner'));
  // Returning null is answered with 204.
  const release = server.answers.set('GET /api/v1/sync/:name', () => null);
  expect((await owner.get('/api/v1/sync/tasks')).status).toBe(204);
  // This path would fit `:name` as well, but it has a route of its own, which must stay untouched.
  expect((await owner.get('/api/v1/sync/metadata')).body).toHaveProperty('tables');
  release();
  expect((await owner.get('/api/v1/sync/tasks')).body).toHaveProperty('data');
});
