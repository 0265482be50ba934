/*
 * Sets a deletion that had to wait against what the client's phone has written to the same row
 * meanwhile, with a simulated server, network and clock. A row that the client has done since must
 * survive on the server and in the mirror, and the deletion becomes a conflict for the user. Rows
 * that were not done, were done before or have a recycle bin are deleted as asked. Most cases go
 * through deletedOffline, clientWrites and reconnect in this order, because the client must write
 * after the deletion and before the device hears of it.
 */
import { expect, it, vi } from 'vitest';
import { queuedChanges } from '../../persistence/store/queued-changes';
import { SyncHttpError } from '../sync-http-error';
import { FAIR } from './simulation/network';
import { eachDevice, USER } from './testing/each-device';

const test = eachDevice();
const SETS = 'workout_session_sets';
const LOGGED = { status: 'completed', completed_at: '2026-01-05T10:00:00.000Z', actual_reps: 8 };

/** Writes as the client's phone does, whose writes are stored at once. */
function clientWrites(table: string, id: string, fields: object): void {
  // The push goes straight to the server, so the device learns of it no sooner than with its next
  // pull.
  const payload = { id, ...fields };
  test.server.push([{ id: `${Math.random()}`, table, operation: 'update', payload }], 'Phone');
}

/** A row that both know, deleted here while the connection is lost. */
async function deletedOffline(table: string, fields: object = { status: 'pending' }) {
  const id = String((await test.repo(table).create({ ...fields })).id);
  // The creation has to reach the server before the connection is lost. Otherwise the phone would
  // have no row to update, and the deletion would just cancel the creation in the queue.
  await test.time.pass(5000);
  test.device.network.online = false;
  await test.repo(table).delete(id);
  // A minute is far more than the five seconds within which a deletion is sent without another
  // look at the server.
  await test.time.pass(60_000);
  return id;
}

async function reconnect(table: string) {
  test.device.network.online = true;
  await test.time.finish(test.repo(table).sync());
  await test.time.pass(10_000);
}

it.each([
  [SETS, { status: 'pending' }, LOGGED],
  ['meal_schedules', { is_completed: false }, { is_completed: true }],
])('keeps a row of %s that the client has done since it was deleted offline', async (...given) => {
  const [table, open, done] = given;
  const id = await deletedOffline(table, open);
  clientWrites(table, id, done);
  await reconnect(table);
  expect(test.server.liveRows(table)).toMatchObject([{ id, ...done }]);
  expect(await test.repo(table).getAll()).toMatchObject([{ id, ...done }]);
  expect(test.queued(table)).toEqual([]);
  // The deletion has left the queue for the ledger, where it waits for the user's decision.
  expect(test.device.ledger).toMatchObject([{ row_id: id, operation: 'delete', kind: 'conflict' }]);

  // The user insists on the deletion: now it goes through, although the row is still done.
  await test.repo(table).resendUnsent(id);
  await test.time.pass(10_000);
  expect(test.server.liveRows(table)).toEqual([]);
  expect(test.device.ledger).toEqual([]);
});

it.each([
  ['nobody has touched', SETS, { status: 'pending' }, null],
  ['the client has only looked at', SETS, { status: 'pending' }, { notes: 'Heavy?' }],
  ['was done already', SETS, LOGGED, { actual_reps: 9 }],
  ['the recycle bin keeps', 'tasks', { status: 'open' }, { status: 'completed' }],
])('deletes what %s', async (_, table, fields, change) => {
  const id = await deletedOffline(table, fields);
  // A note doesn't make a set done, and repetitions corrected in a set that was done before are no
  // new work. A task is left to the recycle bin, so its status isn't looked at.
  if (change) clientWrites(table, id, change);
  await reconnect(table);
  expect(test.server.liveRows(table)).toEqual([]);
  expect(await test.repo(table).getAll()).toEqual([]);
  expect(test.device.ledger).toEqual([]);
});

it('deletes a set that its trainer had logged by mistake, and reopened to remove it', async () => {
  const repo = test.repo(SETS);
  const id = String((await repo.create({ status: 'pending' })).id);
  await test.time.pass(5000);
  await repo.update(id, LOGGED);
  await test.time.pass(5000);
  test.device.network.online = false;
  // The reopening stays in the queue, so the server still shows the set as done while the mirror
  // shows it open. That the server's version is no newer than the one the user edited tells it
  // from a client's work.
  await repo.update(id, { status: 'pending', completed_at: null });
  await repo.delete(id);
  await test.time.pass(60_000);
  await reconnect(SETS);
  expect(test.server.liveRows(SETS)).toEqual([]);
  expect(test.device.ledger).toEqual([]);
});

it('keeps what was done before a deletion whose first request was lost on its way', async () => {
  const id = String((await test.repo(SETS).create({ status: 'pending' })).id);
  await test.time.pass(5000);
  // No request arrives from here on. The deletion is first sent while it is fresh, but is older
  // than five seconds when the network recovers, so it has to look at the server's version before
  // it is repeated.
  test.device.network.weather = { ...FAIR, arrives: 0, lost: 1 };
  await test.repo(SETS).delete(id);
  await test.time.pass(30_000);
  clientWrites(SETS, id, LOGGED);
  await test.time.pass(35_000);
  test.device.network.weather = FAIR;
  await test.time.pass(300_000);
  expect(test.server.liveRows(SETS)).toMatchObject([{ id, ...LOGGED }]);
  expect(await test.repo(SETS).getAll()).toMatchObject([{ id, ...LOGGED }]);
});

it.each(['empty', 'full'])(
  'keeps it over a sign-out that ends with the mirror %s',
  async (mirror) => {
    const id = await deletedOffline(SETS);
    const { device } = test;
    device.forceSignOut();
    clientWrites(SETS, id, LOGGED);
    device.network.online = true;
    await test.time.finish(device.start());
    // In the full case the client's version is in the mirror before the deletion is taken back
    // into the queue. In the empty case there may be no row to compare with.
    if (mirror === 'full') await test.time.finish(test.repo(SETS).sync());
    const kept = test.store.takeKeptOutbox(USER).rows.flatMap(({ row }) => queuedChanges(row));
    expect(test.repo(SETS).adoptKeptChanges(kept)).toBe(1);
    await reconnect(SETS);
    expect(test.server.liveRows(SETS)).toMatchObject([{ id, ...LOGGED }]);
    expect(await test.repo(SETS).getAll()).toMatchObject([{ id, ...LOGGED }]);
  },
);

it('leaves it to the server whether a row is deleted that the user may not see any more', async () => {
  await deletedOffline(SETS);
  // With a 403 on the pull the newest version stays unknown for good. The deletion is sent
  // nevertheless instead of waiting for ever.
  const refusal = new SyncHttpError('Forbidden', 403);
  vi.spyOn(test.repo(SETS).tableClient, 'sync').mockRejectedValue(refusal);
  test.device.network.online = true;
  await test.time.pass(300_000);
  expect(test.server.liveRows(SETS)).toEqual([]);
  expect(test.queued(SETS)).toEqual([]);
});

it('sends at once what is deleted while connected, and other changes although pulls fail', async () => {
  const repo = test.repo(SETS);
  const [shown, other] = [
    await repo.create({ set_number: 1 }),
    await repo.create({ set_number: 2 }),
  ];
  await test.time.pass(5000);
  const pull = vi.spyOn(repo.tableClient, 'sync');
  pull.mockRejectedValue(new SyncHttpError('Broken', 500));
  await repo.delete(String(shown.id));
  await test.time.pass(1000);
  expect(test.server.liveRows(SETS)).toMatchObject([{ set_number: 2 }]);
  // A fresh deletion needs no pull, so a broken one can't hold it up.
  expect(pull).not.toHaveBeenCalled();

  test.device.network.online = false;
  await repo.delete(String(other.id));
  await repo.create({ set_number: 3 });
  await test.time.pass(60_000);
  test.device.network.online = true;
  await test.time.pass(600_000);
  // The late deletion of set 2 waits for a pull that succeeds, while the creation of set 3 doesn't
  // depend on that and is sent.
  expect(test.server.liveRows(SETS)).toMatchObject([{ set_number: 2 }, { set_number: 3 }]);
  // The retries must space themselves out: over these ten minutes a loop without pauses would far
  // exceed this limit.
  expect(pull.mock.calls.length).toBeLessThan(20);
  pull.mockRestore();
  await test.time.pass(600_000);
  expect(test.server.liveRows(SETS)).toMatchObject([{ set_number: 3 }]);
});
