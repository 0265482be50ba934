/*
 * Runs pulls of a simulated device against a test server and checks what reaches the local store,
 * the sync cursor and the announcements. Changes by somebody else are pushed straight to the
 * server as Ben, then a pull or a full sync fetches them. Several tests replace the server's or
 * the store's methods to stop, fail or alter a pull at a precise moment. Time is simulated, so a
 * test has to let it pass itself wherever the order of stamps matters.
 */
import { asRecord } from '@shared/core/guards';
import { expect, it, vi } from 'vitest';
import { RECORDS_FETCHED_MARK } from '../../persistence/reader/mirror-reader';
import { SyncHttpError } from '../sync-http-error';
import { eachDevice, USER } from './testing/each-device';

const test = eachDevice();

/**
 * Also serves to change an existing row, by sending a `create` for the same id. The mutation id
 * contains the current time, so two pushes of one row differ only if time has passed between them.
 */
const onServer = (table: string, id: string, fields: Readonly<Record<string, unknown>>) =>
  test.server.push(
    [{ id: `${id} ${test.time.now()}`, table, operation: 'create', payload: { id, ...fields } }],
    'Ben',
  );
const pull = (table: string) => test.time.finish(test.repo(table).pullFromServer());

it('distinguishes new rows from changed ones, and announces only these', async () => {
  onServer('tasks', 'a', { title: '1' });
  onServer('tasks', 'b', { title: '1' });
  expect(await pull('tasks')).toEqual({ received: 2, newCount: 2, updatedCount: 0 });
  await test.time.pass(1000);
  onServer('tasks', 'b', { title: '2' });
  expect(await pull('tasks')).toEqual({ received: 1, newCount: 0, updatedCount: 1 });
  // Without a cursor both rows arrive again, but they equal what is stored. They count as received
  // only and cause no announcement, which leaves two announcements for three pulls.
  test.store.clearSyncCursor('tasks');
  expect(await pull('tasks')).toEqual({ received: 2, newCount: 0, updatedCount: 0 });
  expect(test.heard('sync:changes:tasks')).toHaveLength(2);
});

it('tells of what others have made or finished since the last pull, and not of older rows', async () => {
  const table = 'survey_responses';
  const submitted_at = '2026-01-01T00:00:00.000Z';
  // Returns the news of every announcement so far, not just of the latest pull, so the expected
  // lists below keep growing.
  const news = async () => {
    await pull(table);
    await test.time.pass(1000);
    return test.heard(`sync:changes:${table}`).flatMap((changes) => asRecord(changes).news);
  };
  const edit = (id: string, fields: object) =>
    test.server.push(
      [{ id: `edit ${id}`, table, operation: 'update', payload: { id, ...fields } }],
      'Ben',
    );
  onServer(table, 'of a first download', { submitted_at });
  expect(await news()).toEqual([]);
  // Until this mark is set, downloaded rows are no news, as the empty list above shows.
  test.store.setSyncCursor(RECORDS_FETCHED_MARK, submitted_at);
  onServer(table, 'begun', {});
  onServer(table, 'handed in', { submitted_at });
  expect(await news()).toEqual(['begun', 'handed in']);

  // Of these changes only the first is news, since it finishes a response. `handed in` was
  // finished before, and `own` was made on this device.
  edit('begun', { submitted_at });
  edit('handed in', { reviewed: true });
  await test.repo(table).create({ id: 'own', submitted_at });
  await test.time.finish(test.repo(table).sync());
  const pullPage = test.server.pull.bind(test.server);
  // Adds a row with an old stamp to every page from here on. It is new to this device but was made
  // long ago, so it must not be reported.
  test.server.pull = (...asked) => {
    const page = pullPage(...asked);
    const row = { id: 'of a client taken over', submitted_at, updated_at: submitted_at };
    return { ...page, data: [...page.data, row] };
  };
  onServer(table, 'next', { submitted_at });
  expect(await news()).toEqual(['begun', 'handed in', 'begun', 'next']);

  // Moves the mark forward and then drops the cursor, so the whole table is downloaded again. Only
  // the row made after the mark may be news; `slice(4)` skips the four entries already checked.
  test.store.setSyncCursor(RECORDS_FETCHED_MARK, new Date(test.time.now()).toISOString());
  await test.time.pass(1000);
  test.store.clearSyncCursor(table);
  onServer(table, 'first since a repair', { submitted_at });
  expect((await news()).slice(4)).toEqual(['first since a repair']);
});

it('asks for nothing more once the session ends over a page with a new client', async () => {
  const { service } = test.device;
  service.setUserRoles(['trainer']);
  test.store.setSyncCursor(RECORDS_FETCHED_MARK, '2026-01-01T00:00:00.000Z');
  onServer('client_contracts', 'new', {});
  const pullPage = test.server.pull.bind(test.server);
  // Ends the session while the page is being requested, but still delivers the page with the new
  // contract. A single call proves that nothing was requested after it.
  const asked = vi.spyOn(test.server, 'pull').mockImplementation((...args) => {
    service.clear();
    return pullPage(...args);
  });
  await pull('client_contracts');
  expect(asked).toHaveBeenCalledTimes(1);
});

it('removes what was deleted elsewhere, also by a whole download', async () => {
  onServer('client_notes', 'a', { content: 'x' });
  await pull('client_notes');
  // Taken before the deletion, to prove that the row was live on the server and the empty result
  // below means something.
  const [row] = test.server.liveRows('client_notes');
  test.server.push(
    [{ id: 'gone', table: 'client_notes', operation: 'delete', payload: { id: 'a' } }],
    'Ben',
  );
  // Forces a whole download, which must still report the deletion: a row that is merely absent
  // from it would otherwise stay in the store.
  test.store.clearSyncCursor('client_notes');
  await pull('client_notes');
  expect(row).toBeDefined();
  expect(await test.repo('client_notes').getAll()).toEqual([]);
  expect(test.heard('sync:changes:client_notes').at(-1)).toMatchObject({ deletes: ['a'] });
});

it('brings the changes of others although an own one makes the server fail', async () => {
  onServer('tasks', 'theirs', { title: '1' });
  vi.spyOn(test.server, 'push').mockImplementation(() => {
    throw new SyncHttpError('Fault', 500);
  });
  await test.repo('tasks').create({ id: 'mine', title: '1' });
  // The sync has to report the failed push, but only after the pull has done its work.
  await expect(test.time.finish(test.repo('tasks').sync())).rejects.toThrow('Fault');
  expect(await test.repo('tasks').getById('theirs')).not.toBeNull();
});

it('brings what came inside a course, also when its name gives way here', async () => {
  onServer('kb_courses', 'course', { title: 'Basics' });
  await pull('kb_courses');
  await test.time.pass(1000);
  // Leaves an edit of the title waiting here when the server's version arrives. Whatever becomes
  // of the title, the modules nested in that version must reach their own table.
  test.device.network.online = false;
  await test.repo('kb_courses').update('course', { title: 'Start' });
  onServer('kb_courses', 'course', { title: 'Technique', modules: [{ id: 'module' }] });
  test.device.network.online = true;
  await pull('kb_courses');
  expect(await test.repo('kb_modules').getAll()).toMatchObject([{ id: 'module' }]);
});

it('applies nothing once its table was cancelled', async () => {
  onServer('tasks', 'a', { title: '1' });
  const pulled = test.repo('tasks').pullFromServer();
  // Lets the pull get under way first, because cancelling affects only pulls that are already
  // running.
  await test.time.settle();
  test.device.callOffPulls('tasks');
  expect(await test.time.finish(pulled)).toMatchObject({ received: 0 });
  // Had the cursor moved, the next pull would skip the row that was dropped here.
  expect(test.store.getSyncCursor('tasks')).toBeNull();
  expect(await test.repo('tasks').getAll()).toEqual([]);
});

it('announces rows of very large tables only as an invalidation', async () => {
  onServer('workout_session_sets', 'a', { reps: 5 });
  await pull('workout_session_sets');
  // The lists are empty although a row arrived; the announcement itself tells listeners to read
  // the table again.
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

it('keeps a row whose refused edit coincides with one that the server still holds back', async () => {
  const repo = test.repo('client_notes');
  const id = String((await repo.create({ content: 'Knee' })).id);
  await test.time.finish(repo.sync());
  test.device.network.online = false;
  await repo.update(id, { content: 'mine' });
  await test.time.pass(60_000);
  // Ben's edit stays out of pulls for 15 seconds. Once the own edit is refused, the device
  // therefore has no server version to put in its place, and the row must not vanish meanwhile.
  test.server.heldBackMs = 15_000;
  const payload = { id, content: 'theirs' };
  test.server.push([{ id: 'edit', table: 'client_notes', operation: 'update', payload }], 'Ben');
  test.server.judge = () => ({ code: 'validation_error' });
  test.device.network.online = true;
  await test.time.finish(repo.sync());
  await test.time.pass(5000);
  expect(await repo.getById(id)).toMatchObject({ content: 'mine' });
  // With the 5 seconds above, 20 have passed, so the next pull can bring Ben's version.
  await test.time.pass(15_000);
  await pull('client_notes');
  expect(await repo.getById(id)).toMatchObject({ content: 'theirs' });
});

it('skips a row that is nested too deeply to store, and moves on', async () => {
  // Builds 1001 arrays inside one another.
  const answers = JSON.parse(`${'['.repeat(1001)}${']'.repeat(1001)}`);
  onServer('survey_responses', 'deep', { answers });
  onServer('survey_responses', 'plain', { answers: [] });
  expect(await pull('survey_responses')).toMatchObject({ received: 2, newCount: 1 });
  expect(await test.repo('survey_responses').getAll()).toMatchObject([{ id: 'plain' }]);
  // The cursor has moved past the skipped row too; otherwise every pull would fetch it again.
  expect(await pull('survey_responses')).toMatchObject({ received: 0 });
});

it('announces only what health consent admits', async () => {
  test.store.bindOwner(USER);
  test.store.setHealthAdmission((_table, row) =>
    row.id === 'withheld' ? null : { ...row, value: null },
  );
  onServer('metric_entries', 'withheld', { value: 80 });
  onServer('metric_entries', 'redacted', { value: 81 });
  await pull('metric_entries');
  // The withheld row is listed as a deletion, so that listeners drop any copy, and the other shows
  // the admitted `null` instead of 81.
  expect(test.heard('sync:changes:metric_entries')).toMatchObject([
    { inserts: [{ id: 'redacted', value: null }], deletes: ['withheld'] },
  ]);
});

it('lets no page in flight restore a row whose deletion the server responded to with "not found"', async () => {
  onServer('client_notes', 'a', { content: '1' });
  await pull('client_notes');
  await test.time.pass(1000);
  let deliver = () => {};
  // Keeps the pull waiting until `deliver` is called, after the deletion has been settled.
  const held = new Promise<void>((resolve) => {
    deliver = resolve;
  });
  let pulled: Promise<unknown> = held;
  // Somebody else's deletion arrives just before, and a page that doesn't know of it is on its way.
  test.server.judge = () => {
    // Resets itself first, because the pushes below would otherwise run this function again.
    test.server.judge = () => null;
    onServer('client_notes', 'a', { content: '2' });
    // Fetched between Ben's edit and his deletion, so this page still contains the row as live.
    const stalePage = test.server.pull('client_notes', {});
    test.server.push(
      [{ id: 'gone', table: 'client_notes', operation: 'delete', payload: { id: 'a' } }],
      'Ben',
    );
    vi.spyOn(test.server, 'pull').mockReturnValueOnce(stalePage);
    vi.spyOn(test.store, 'nextTurn').mockReturnValueOnce(held);
    pulled = test.repo('client_notes').pullFromServer();
    return null;
  };
  await test.repo('client_notes').delete('a');
  await test.time.pass(5000);
  // The deletion is settled while the pull still waits with its stale page. Receiving 0 rows below
  // shows that settling it cancelled that pull.
  expect(test.queued('client_notes')).toEqual([]);
  deliver();
  expect(await test.time.finish(pulled)).toMatchObject({ received: 0 });
  expect(await test.repo('client_notes').getAll()).toEqual([]);
});

it('moves the cursor only with the last slice of a large page', async () => {
  for (let n = 0; n < 150; n += 1) onServer('tasks', `task ${n}`, { title: '1' });
  const page = { ...test.server.pull('tasks', {}), has_more: false };
  const data = [...test.server.liveRows('tasks')];
  // Puts all 150 rows on a single page, so only the slicing within the page is tested.
  vi.spyOn(test.server, 'pull').mockReturnValue({ ...page, data });
  const storeRows = test.store.storeServerRows.bind(test.store);
  // The first slice is stored for real and the second fails. Later calls reach the real method
  // again.
  vi.spyOn(test.store, 'storeServerRows')
    .mockImplementationOnce(storeRows)
    .mockImplementationOnce(() => {
      throw new Error('Disk full');
    });
  await expect(pull('tasks')).rejects.toThrow('Disk full');
  expect(test.store.getSyncCursor('tasks')).toBeNull();
  // Of the 150 rows, 100 were stored before the failure, so the repeated pull finds only 50 new
  // ones.
  expect(await pull('tasks')).toMatchObject({ received: 150, newCount: 50 });
  expect(await test.repo('tasks').getAll()).toHaveLength(150);
});
