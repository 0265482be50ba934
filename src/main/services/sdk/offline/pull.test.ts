import { expect, it } from 'vitest';
import { eachDevice } from './testing/each-device';

const test = eachDevice();

const onServer = (table: string, id: string, fields: Readonly<Record<string, unknown>>) =>
  test.server.push(
    [{ id: `${id} ${test.time.now()}`, table, operation: 'create', payload: { id, ...fields } }],
    'Ben',
  );
const pull = (table: string) => test.time.finish(test.repo(table).pullFromServer());

it('tells new rows from changed ones, and announces only these', async () => {
  onServer('tasks', 'a', { title: '1' });
  onServer('tasks', 'b', { title: '1' });
  expect(await pull('tasks')).toEqual({ received: 2, newCount: 2, updatedCount: 0 });
  await test.time.pass(1000);
  onServer('tasks', 'b', { title: '2' });
  expect(await pull('tasks')).toEqual({ received: 1, newCount: 0, updatedCount: 1 });
  test.store.clearSyncCursor('tasks');
  expect(await pull('tasks')).toEqual({ received: 2, newCount: 0, updatedCount: 0 });
  expect(test.heard('sync:changes:tasks')).toHaveLength(2);
});

it('removes what was deleted elsewhere, also by a whole download', async () => {
  onServer('client_notes', 'a', { content: 'x' });
  await pull('client_notes');
  const [row] = test.server.liveRows('client_notes');
  test.server.push(
    [{ id: 'gone', table: 'client_notes', operation: 'delete', payload: { id: 'a' } }],
    'Ben',
  );
  test.store.clearSyncCursor('client_notes');
  await pull('client_notes');
  expect(row).toBeDefined();
  expect(await test.repo('client_notes').getAll()).toEqual([]);
  expect(test.heard('sync:changes:client_notes').at(-1)).toMatchObject({ deletes: ['a'] });
});

it('applies nothing once its table was called off', async () => {
  onServer('tasks', 'a', { title: '1' });
  const pulled = test.repo('tasks').pullFromServer();
  await test.time.settle();
  test.device.callOffPulls('tasks');
  expect(await test.time.finish(pulled)).toMatchObject({ received: 0 });
  expect(test.store.getSyncCursor('tasks')).toBeNull();
  expect(await test.repo('tasks').getAll()).toEqual([]);
});

it('announces rows of very large tables only as a reason to read again', async () => {
  onServer('workout_session_sets', 'a', { reps: 5 });
  await pull('workout_session_sets');
  expect(test.heard('sync:changes:workout_session_sets')).toEqual([
    { inserts: [], updates: [], deletes: [] },
  ]);
});

it('leaves the announcement to the caller who asks for it', async () => {
  onServer('tasks', 'a', { title: '1' });
  const told: unknown[] = [];
  const announce = (...change: readonly unknown[]) => told.push(change);
  await test.time.finish(test.repo('tasks').pullFromServer({ announce }));
  expect(told).toMatchObject([['tasks', { inserts: [{ id: 'a' }] }]]);
  expect(test.heard('sync:changes:tasks')).toEqual([]);
});

it('removes what the server never had, also when the whole download was interrupted', async () => {
  for (const id of ['a', 'b', 'c', 'd', 'e']) {
    onServer('tasks', id, { title: '1' });
    await test.time.pass(1000);
  }
  test.store.storeRows('tasks', [{ id: 'ghost', title: '1' }]);
  test.server.judge = () => ({ code: 'validation_error' });
  const pullPage = test.server.pull.bind(test.server);
  test.server.pull = (table, options) => {
    if (!options.cursor) return pullPage(table, options);
    test.server.pull = pullPage;
    throw new Error('Connection lost');
  };
  await test.repo('tasks').update('ghost', { title: '2' });
  await test.time.pass(10_000);
  expect(await test.repo('tasks').getById('ghost')).not.toBeNull();
  await pull('tasks');
  expect(await test.repo('tasks').getById('ghost')).toBeNull();
  expect(await test.repo('tasks').getAll()).toHaveLength(5);
});
