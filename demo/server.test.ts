import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { ApiEndpoints } from '@shared/sdk/generated/endpoints';
import { afterEach, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from './server';
import { TestClient } from './testing/client';

const folder = temporaryFolder();
let server: DemoServer;
afterEach(async () => {
  await server.close();
});

test('a restart keeps rows, sessions, passwords and the outcome of pushes', async () => {
  const snapshotPath = join(folder, 'state.json');
  server = await startDemoServer({ snapshotPath });
  const before = await TestClient.signIn(server, server.account('owner'));
  const [gone] = server.database.find('client_groups');
  server.database.remove('client_groups', String(gone?.id));
  const mutation = {
    id: crypto.randomUUID(),
    table: 'client_notes',
    operation: 'create',
    payload: { user_id: server.account('client').userId, content: 'kept' },
  };
  const pushed = await before.push(mutation);
  const { password } = server.account('owner');
  const groups = server.database.find('client_groups');
  await server.close();

  server = await startDemoServer({ snapshotPath });
  expect(server.account('owner').password).toBe(password);
  const after = new TestClient(server.url, before.token, before.refreshToken);
  expect(await after.push(mutation)).toEqual(pushed);
  expect((await after.pull('client_notes')).data).toEqual([pushed.data]);
  expect(server.database.find('client_groups')).toEqual(groups);
  expect((await after.refresh()).status).toBe(200);
});

test('every route that the application knows by name is served', async () => {
  server = await startDemoServer();
  const owner = await TestClient.signIn(server, server.account('owner'));
  // Offered only by newer servers; the application does without it.
  const { staffClientMetricDailyMirror: _, ...endpoints } = ApiEndpoints;
  const unknown: string[] = [];
  for (const [name, { method, path }] of Object.entries(endpoints)) {
    const address = path.replace(':ns', 'staff').replace(/:\w+/g, crypto.randomUUID());
    const { status, text } = await owner.send(method, address, method === 'GET' ? undefined : {});
    if (status === 404 && text.includes('Route ')) unknown.push(name);
  }
  expect(unknown).toEqual([]);
});
