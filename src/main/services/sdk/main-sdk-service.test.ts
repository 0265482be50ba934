/*
 * Drives the session service on a simulated device against a model server. The first three tests
 * replace the token refresh and watch how often an operation runs. The others make edits through a
 * table's repository, then drain, sync or end the session, and look at what remains queued in the
 * store. Spies and stubbed globals are taken back after each test, so a faked fetch does not reach
 * the next one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import * as telemetry from '../performance/telemetry';
import { FAIR } from './offline/simulation/network';
import { eachDevice } from './offline/testing/each-device';

const test = eachDevice();
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/**
 * A function, so that each refused call gets an error of its own. Its status is what the default
 * test of withAuthRetry has to recognise.
 */
const unauthorized = () => Object.assign(new Error('no'), { status: 401 });

it.each([
  ['refreshes once and repeats once', unauthorized, true, { runs: 2, refreshes: 1 }],
  ['does not repeat with the refused token', unauthorized, false, { runs: 1, refreshes: 1 }],
  [
    'passes every other failure on',
    () => Object.assign(new Error('no'), { status: 403 }),
    true,
    { runs: 1, refreshes: 0 },
  ],
])('after a rejection it %s', async (_, failure, refreshed, expected) => {
  const refresh = vi.fn(async () => refreshed);
  // The operation fails on its repeat as well: two runs and one refresh show that a second refusal
  // is passed on instead of starting another round.
  const operation = vi.fn(async () => {
    throw failure();
  });
  const { service } = test.device;
  service.setTokenRefresh(refresh);
  await expect(service.withAuthRetry('Test', operation)).rejects.toThrow('no');
  expect({ runs: operation.mock.calls.length, refreshes: refresh.mock.calls.length }).toEqual(
    expected,
  );
});

it('requests one new token when many requests are refused at once', async () => {
  const { service } = test.device;
  const refresh = vi.fn(async () => {
    service.setAuthToken('new');
    return true;
  });
  service.setTokenRefresh(refresh);
  const request = async () => {
    const token = service.getAuthToken();
    await Promise.resolve();
    if (token !== 'new') throw unauthorized();
    return token;
  };
  // All three calls start in one go and read the old token. The first refusal starts the refresh,
  // and the other two find that promise still pending and wait for it.
  const answers = [1, 2, 3].map(() => service.withAuthRetry('Test', request));
  expect(await Promise.all(answers)).toEqual(['new', 'new', 'new']);
  expect(refresh).toHaveBeenCalledTimes(1);
});

it('never repeats a request in the name of the next account', async () => {
  const { service } = test.device;
  // The refresh succeeds but leaves another user signed in, so the comparison with the user id
  // taken at the start has to stop the repeat.
  service.setTokenRefresh(async () => {
    service.setUserId('somebody else');
    return true;
  });
  const operation = vi.fn(async () => {
    throw unauthorized();
  });
  await expect(service.withAuthRetry('Test', operation)).rejects.toThrow('no');
  expect(operation).toHaveBeenCalledTimes(1);
});

it('drains the work of an earlier session, and the other tables when one fails', async () => {
  const reported = vi.spyOn(telemetry, 'reportMainUsageFeature');
  test.device.network.online = false;
  await test.repo('tasks').create({ title: 'a' });
  await test.repo('client_notes').create({ content: 'b' });
  test.device.crash();
  await test.device.start();
  test.device.network.online = true;
  // Just the first push fails. The failure of one table must not keep the other from being sent.
  test.server.push = vi.fn(test.server.push.bind(test.server)).mockImplementationOnce(() => {
    throw new Error('Fault');
  });
  const { service } = test.device;
  const drained = await test.time.finish(service.drainOutbox('background'));
  expect(new Set(drained.attempted)).toEqual(new Set(['tasks', 'client_notes']));
  // Two changes waited before and one is left, which is progress, but not a complete drain.
  expect(reported).toHaveBeenCalledWith('offline_writes_drained', {
    pending: '2_5',
    outcome: 'error',
  });
});

it('attempts nothing while signed out', async () => {
  await test.repo('tasks').create({ title: 'a' });
  test.device.service.setAuthToken(null);
  expect(await test.device.service.drainOutbox('background')).toEqual({ attempted: [] });
});

it('reads when each table last changed, and nothing from a table without rows', async () => {
  const last_modified = '2026-01-01T00:00:00Z';
  const tables = [
    { name: 'tasks', last_modified },
    { name: 'client_notes', last_modified: '' },
  ];
  vi.stubGlobal('fetch', async () => Response.json({ tables }));
  expect(await test.device.service.fetchSyncMetadata()).toEqual(
    new Map([
      ['tasks', last_modified],
      ['client_notes', null],
    ]),
  );
});

it('ends every repository with its session', async () => {
  const repo = test.repo('tasks');
  await test.device.service.initialize({ authToken: 'token', userRoles: ['owner'] });
  expect(repo.isDisposed()).toBe(true);
  expect(test.repo('tasks')).not.toBe(repo);
});

it('does not count requests aborted by the end of a session as server failures', async () => {
  const { service, network } = test.device;
  network.weather = { ...network.weather, arrives: 0, rateLimited: 1 };
  await test.repo('tasks').create({ title: 'a' });
  const synced = test.repo('tasks').sync();
  // Called in the same turn as sync(), so the repository is disposed of while its sync is still
  // under way.
  service.clear();
  await expect(test.time.finish(synced)).rejects.toThrow('Repository disposed');
  expect(test.log.lines('error')).toEqual([]);
  await test.device.start();
  // The edit outlived the session in the store, and a new repository finds it there.
  expect(service.getOfflineRepo('tasks').getPendingCount()).toBe(1);
  network.weather = FAIR;
  expect(await test.time.finish(test.repo('tasks').sync())).toMatchObject({ pushed: 1 });
});

it('accepts no edit between two sessions, which the next account would send', async () => {
  // clear() keeps the SDK, so a repository can still be built; but the store's account source now
  // answers null.
  test.device.service.clear();
  await expect(test.repo('tasks').create({ title: 'a' })).rejects.toThrow('Local store not ready');
  expect(test.store.getRows('tasks')).toEqual([]);
});
