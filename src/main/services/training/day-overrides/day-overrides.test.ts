/*
 * Drives day-override writes through a running app and a test server, from the call a window makes
 * to the rows that remain. Most cases set up a row or a network fault, make a call, drain the
 * queue and then compare the mirror, the server's table and the count of waiting writes. The cases
 * share one `app`, so they pick days of their own and cut older dead letters off where those would
 * disturb the comparison. A fault has to be registered before the request it is meant for, and
 * lifted before the drain that should get through. The last cases check random histories of one
 * day and the purge of a lost client.
 */
import { randomUUID } from 'node:crypto';
import type { DayOverrideUpsertInput } from '@shared/bridge/members/day-overrides';
import type { UnknownRecord } from '@shared/core/guards';
import fc from 'fast-check';
import { expect, it, vi } from 'vitest';
import { trainingApp } from '../testing/training-app';

const app = trainingApp();
const UPSERT = 'POST /api/v2/:ns/day-overrides';
const PULL = 'GET /api/v2/staff/sync/day-overrides';
const DELETE = 'DELETE /api/v2/:ns/day-overrides/:id';
/**
 * A refusal is an answer, unlike a cut connection, so a write that meets it is rolled back rather
 * than kept for another try.
 */
const REFUSED = { answer: { status: 422, body: { message: 'Not on that day' } } };

/**
 * Each call makes a new id, so two calls for one day compete for that day as separate overrides.
 * To edit an existing row, pass its `id`: `fields` is spread last and wins over the defaults.
 */
const skip = (override_date: string, fields: Partial<DayOverrideUpsertInput> = {}) =>
  ({
    id: randomUUID(),
    feature: 'workout',
    mode: 'skip',
    override_date,
    client_contract_id: app.contract.id,
    ...fields,
  }) as const;

/**
 * A row that this app already knows. `app.server.database.write` in the cases below stands for the
 * opposite: a row on the server that has not been pulled here yet.
 */
const given = (day: string) =>
  app.given('day_overrides', { ...skip(day), user_id: app.contract.clientId, note: 'earlier' });

/**
 * Matches by prefix, so '2026-07' takes a whole month and '2026-07-06' a single day.
 */
const isOn = (days: string) => (row: UnknownRecord) => String(row.override_date).startsWith(days);
const mirrored = async (days: string) => (await app.mirrored('day_overrides')).filter(isOn(days));
const onServer = (days: string) => app.server.database.find('day_overrides', isOn(days));
const pendingWork = async () => (await app.data('getMutationQueueCount')).bySource.day_overrides;

// Seven days times two features make 14 rows. The workout row that already stands on 2026-07-06 is
// taken over under its own id, so it doesn't become a fifteenth.
it('keeps a vacation over a restart offline, and ends with one row for each day and feature', async () => {
  const existing = await given('2026-07-06');
  await app.server.goOffline();
  const vacation = await app.call('bulkSkipDays', {
    features: ['workout', 'nutrition'],
    startDate: '2026-07-06',
    endDate: '2026-07-12',
    clientContractId: app.contract.id,
  });
  expect(vacation).toEqual({ success: true, created: 14, errors: [], queued: true });
  const id = String((await mirrored('2026-07-08'))[0]?.id);
  // Edits a day whose skip is still queued. The edit takes the place of that write, which is why
  // 14 and not 15 are pending after the restart.
  await app.call('upsertDayOverride', skip('2026-07-08', { id, mode: 'note', note: 'Hotel gym' }));

  // After a restart nothing is left in memory, so the count of 14 below has to come from the
  // stored queue rows.
  await app.restart();
  expect(await mirrored('2026-07')).toHaveLength(14);
  expect(await pendingWork()).toBe(14);

  await app.server.goOnline();
  await app.drain();
  // Sorted, because the mirror and the server needn't return their rows in the same order.
  const summary = (rows: UnknownRecord[]) => rows.map((row) => [row.id, row.mode, row.note]).sort();
  expect(onServer('2026-07')).toHaveLength(14);
  expect(summary(onServer('2026-07'))).toContainEqual([id, 'note', 'Hotel gym']);
  // The vacation was entered without a note, so the row keeps its id but loses 'earlier'.
  expect(summary(onServer('2026-07'))).toContainEqual([existing.id, 'skip', null]);
  expect(summary(await mirrored('2026-07'))).toEqual(summary(onServer('2026-07')));
  expect(await pendingWork()).toBe(0);
});

// The edit comes with a new id and a contract, yet has to land in the row that stands for the day,
// whose contract is null. Otherwise the day would end with two rows.
it("changes the client's own exception of a day, which names no contract", async () => {
  const own = { ...skip('2027-02-01'), client_contract_id: null, user_id: app.contract.clientId };
  const { id } = await app.given('day_overrides', own);
  await app.call('upsertDayOverride', skip('2027-02-01', { mode: 'note', note: 'Easy run' }));
  expect(await mirrored('2027-02')).toMatchObject([{ id, note: 'Easy run' }]);
});

// `delete` takes the rows of the day that have the same `client_contract_id` as the given one.
// Here two of three match, and the one with a null contract stays.
it("removes a contract's older exceptions of a day with the latest, also offline, but not the client's own", async () => {
  const own = { ...skip('2027-03-01'), user_id: app.contract.clientId };
  const ofClient = { ...own, id: randomUUID(), client_contract_id: null };
  await app.given('day_overrides', ofClient);
  await app.given('day_overrides', { ...own, id: randomUUID() });
  const { id } = await app.given('day_overrides', own);
  await app.server.goOffline();
  expect(await app.call('deleteDayOverride', id)).toEqual({ success: true, queued: true });
  expect(await mirrored('2027-03')).toMatchObject([{ id: ofClient.id }]);
  await app.restart();
  await app.server.goOnline();
  await app.drain();
  const left = onServer('2027-03').filter((row) => !row.deleted_at);
  for (const rows of [left, await mirrored('2027-03')])
    expect(rows).toMatchObject([{ id: ofClient.id }]);
});

// Both edits of 2026-08-01 end up as one queued write that still remembers the row from before the
// first of them. So the refusal brings back 'earlier' and not 'first', and causes one letter
// rather than two.
it('rolls back queued writes that the server refuses, with one dead letter each', async () => {
  const earlier = await given('2026-08-01');
  const created = skip('2026-08-02');
  const online = app.server.faults.always(UPSERT, { before: 'cut' });
  for (const note of ['first', 'second']) {
    await app.call('upsertDayOverride', skip('2026-08-01', { id: earlier.id, note }));
  }
  await app.call('upsertDayOverride', created);
  // Lifts the cut before the refusal is registered, so that the drain reaches the server and gets
  // its 422.
  online();
  app.server.faults.always(UPSERT, REFUSED);
  await app.drain();
  // `toMatchObject` also compares the length of an array, so this proves that the refused new row
  // of 2026-08-02 is gone.
  expect(await mirrored('2026-08')).toMatchObject([{ id: earlier.id, note: 'earlier' }]);
  expect(await app.received('sync:dead-letter')).toMatchObject([
    { id: earlier.id, operation: 'update', code: 'rejected', message: 'Not on that day' },
    { id: created.id, operation: 'insert' },
  ]);
});

// The 422 carries a message, which is passed on to the caller. The 403 has an empty body, so the
// error falls back to the status.
it('puts the row back when a direct write is refused', async () => {
  const { id } = await given('2026-09-01');
  app.server.faults.always(UPSERT, REFUSED);
  app.server.faults.always(DELETE, { answer: { status: 403, body: '' } });
  expect(await app.call('upsertDayOverride', skip('2026-09-02'))).toEqual({
    success: false,
    error: 'Not on that day',
  });
  expect(await app.call('deleteDayOverride', id)).toEqual({
    success: false,
    error: 'Server returned 403',
  });
  expect(await mirrored('2026-09')).toMatchObject([{ id, note: 'earlier' }]);
});

// The delay keeps the first edit under way when the second is made. The second then finds the
// first one's unconfirmed row in the mirror, and undoing it must not bring that row back.
it('leaves nothing of two quick edits of a new override when both are refused', async () => {
  const input = skip('2026-09-03');
  app.server.faults.always(UPSERT, { before: 10, ...REFUSED });
  await Promise.all([
    app.call('upsertDayOverride', input),
    app.call('upsertDayOverride', { ...input, note: 'second' }),
  ]);
  expect(await mirrored('2026-09-03')).toEqual([]);
});

it('lets a newer edit of the day win, and tells whoever wrote something else', async () => {
  // Reads `known` when it is called, so it may be used only after the next line has run.
  const letters = async () => (await app.received('sync:dead-letter')).slice(known);
  const known = (await app.received('sync:dead-letter')).length;
  const online = app.server.faults.always(UPSERT, { before: 'cut' });
  await app.call('upsertDayOverride', skip('2026-10-03', { note: 'earlier' }));
  await app.call('upsertDayOverride', skip('2026-10-01', { note: 'Office party' }));
  // Written after the two queued edits, so the server holds the newer version of both days when
  // the drain sends the older ones.
  for (const day of ['2026-10-01', '2026-10-03']) await given(day);
  online();
  await app.drain();
  expect(await mirrored('2026-10')).toMatchObject([{ note: 'earlier' }, { note: 'earlier' }]);
  // Two writes lose but one letter is expected: the queued note of 2026-10-03 is 'earlier' too,
  // the same as the row that wins, so nothing was lost there.
  const lost = { code: 'conflict_stale', text: '01.10.2026 · Office party' };
  // The letter may arrive after the drain has resolved, so it is waited for.
  await vi.waitFor(async () => expect(await letters()).toMatchObject([lost]));

  // The server can also call a write stale in a plain 200 response. The caller then hears
  // `superseded`, and the row shown in advance is taken out of the mirror.
  app.server.faults.next(UPSERT, { answer: { status: 200, body: { stale: true } } });
  expect(await app.call('upsertDayOverride', skip('2026-10-02'))).toEqual({
    success: true,
    superseded: true,
  });
  expect(await mirrored('2026-10-02')).toEqual([]);
});

// The edits here are made after the colleague's rows were written, so a comparison of times alone
// would let them win. They lose because they were made without knowledge of those rows.
it("replaces no exceptions of a colleague's that nobody here had seen, and tells of each day", async () => {
  const known = (await app.received('sync:dead-letter')).length;
  await app.server.goOffline();
  // The owner is a different account from the trainer who is signed in, which makes these rows a
  // colleague's.
  const { userId: created_by } = app.server.account('owner');
  for (const day of ['2026-10-05', '2026-10-06']) {
    const theirs = { ...skip(day), user_id: app.contract.clientId, note: 'Skiing' };
    app.server.database.write('day_overrides', { ...theirs, created_by });
    await app.call('upsertDayOverride', skip(day, { mode: 'note', note: 'Go easy' }));
  }
  await app.server.goOnline();
  await app.drain();
  const lost = ['05.10.2026 · Go easy', '06.10.2026 · Go easy'];
  await vi.waitFor(async () =>
    expect((await app.received('sync:dead-letter')).slice(known)).toMatchObject(
      lost.map((text) => ({ code: 'conflict_stale', text })),
    ),
  );
  expect(onServer('2026-10-05')).toMatchObject([{ mode: 'skip', note: 'Skiing' }]);
  expect(await mirrored('2026-10-05')).toMatchObject([{ mode: 'skip', note: 'Skiing' }]);
});

// The same conflict while online: the reply to the call itself tells of it, without a drain or a
// dead letter, and the mirror already shows the colleague's row.
it("keeps a colleague's exception that has not been pulled yet, and says so at once", async () => {
  const theirs = { ...skip('2027-03-20'), mode: 'note', note: 'Surgery: nothing overhead' };
  const [created_by, user_id] = [app.server.account('owner').userId, app.contract.clientId];
  app.server.database.write('day_overrides', { ...theirs, created_by, user_id });
  const reply = await app.call('upsertDayOverride', skip('2027-03-20'));
  expect(reply).toEqual({ success: true, superseded: true });
  expect(onServer('2027-03-20')).toMatchObject([{ note: theirs.note }]);
  expect(await mirrored('2027-03-20')).toMatchObject([{ note: theirs.note }]);
});

// In the first call 2027-04-01 is free, 2027-04-02 keeps a note and so counts as an error, and
// 2027-04-03 keeps a colleague's skip, which serves the purpose just as well. The second call
// knows of the note by then and may replace it, so it reports three days created.
it("names the days of a holiday that keep a colleague's exception, until they are skipped again", async () => {
  const [created_by, user_id] = [app.server.account('owner').userId, app.contract.clientId];
  const theirs = { ...skip('2027-04-02'), mode: 'note', note: 'Surgery', created_by, user_id };
  app.server.database.write('day_overrides', theirs);
  // Away on that day by the colleague's word, too.
  const away = { ...skip('2027-04-03'), note: 'Skiing', created_by, user_id };
  app.server.database.write('day_overrides', away);
  const days = { startDate: '2027-04-01', endDate: '2027-04-03' };
  const range = { ...days, features: ['workout'] as const, clientContractId: app.contract.id };
  const errors = [expect.stringMatching('2027-04-02/workout: API 409')];
  expect(await app.call('bulkSkipDays', range)).toMatchObject({ success: false, errors });
  expect(await app.call('bulkSkipDays', range)).toMatchObject({ success: true, created: 3 });
  expect(onServer('2027-04').map(({ mode }) => mode)).toEqual(['skip', 'skip', 'skip']);
});

// `created` counts the days without an error, so it is 1 although the colleague's row is the one
// that stays. `toEqual` also rules out a `replacedOther` flag.
it('tells of no exception that was lost where a colleague has entered the same holiday', async () => {
  const [created_by, user_id] = [app.server.account('owner').userId, app.contract.clientId];
  app.server.database.write('day_overrides', { ...skip('2027-07-01'), created_by, user_id });
  const days = { startDate: '2027-07-01', endDate: '2027-07-01' };
  const range = { ...days, features: ['workout'] as const, clientContractId: app.contract.id };
  expect(await app.call('bulkSkipDays', range)).toEqual({ success: true, created: 1, errors: [] });
  expect(await mirrored('2027-07')).toMatchObject([{ mode: 'skip', created_by }]);
});

// The edited row is still in the mirror here, while the server has it deleted and holds a
// colleague's row for the same day. The edit must neither revive the old row nor overwrite the new
// one.
it('keeps what a colleague has put in the place of the exception that is edited here', async () => {
  const { id } = await given('2027-03-30');
  const [removed] = onServer('2027-03-30');
  const [created_by, user_id] = [app.server.account('owner').userId, app.contract.clientId];
  const theirs = { ...skip('2027-03-30'), mode: 'note', note: 'Surgery', created_by, user_id };
  const deleted_at = new Date().toISOString();
  app.server.database.write('day_overrides', { ...removed, id, deleted_at });
  app.server.database.write('day_overrides', theirs);
  const reply = await app.call('upsertDayOverride', skip('2027-03-30', { id, note: 'Shoes' }));
  expect(reply).toEqual({ success: true, superseded: true });
  const kept = [{ id: theirs.id, note: 'Surgery' }];
  expect([onServer('2027-03-30'), await mirrored('2027-03-30')]).toMatchObject([kept, kept]);
});

// The edit names no `payload`, and the adjusted sets must survive it wherever they were made. The
// four cases differ in who holds them: the mirror and the server, the server alone, the server in
// a newer version of a known row, and the same with the first request cut.
it.each([
  ['2027-03-24', 'here'],
  ['2027-03-25', 'on another device'],
  ['2027-03-26', 'by a colleague, who met a note'],
  ['2027-03-27', 'by a colleague, before the connection is lost'],
])('leaves %s the sets that were adjusted %s, and shows what is typed', async (day, how) => {
  const [workout, entry] = [randomUUID(), randomUUID()];
  const payload = { workout_prescriptions: { [workout]: { [entry]: { sets: [{ reps: 5 }] } } } };
  const [created_by, user_id] = [app.server.account('trainer').userId, app.contract.clientId];
  const before = { ...skip(day), mode: 'note', note: 'Knee', created_by, user_id } as const;
  // On another device the row exists on the server alone, so there is no id to edit and the call
  // uses a new one. The row is the trainer's own, unlike a colleague's unseen row, which would be
  // kept.
  const isKnown = how !== 'on another device';
  if (isKnown) await app.given('day_overrides', { ...before, ...(how === 'here' && { payload }) });
  if (how !== 'here') app.server.database.write('day_overrides', { ...before, payload });
  if (how.endsWith('lost')) app.server.faults.next(UPSERT, { before: 'cut' });
  const note = { mode: 'note', note: 'Bring shoes', ...(isKnown && { id: before.id }) } as const;
  await app.call('upsertDayOverride', skip(day, note));
  const both = [{ note: 'Bring shoes', payload }];
  expect(await mirrored(day)).toMatchObject(both);
  // Matters for the case with the cut request, whose edit is still in the queue at this point.
  await app.drain();
  expect([onServer(day), await mirrored(day)]).toMatchObject([both, both]);
});

// The reverse of the case above: the mirror still has the sets, but the server's newer version has
// none. An edit that sent the mirror's payload along would bring them back.
it('brings back no sets that a colleague has taken from the day meanwhile', async () => {
  const day = '2027-03-28';
  const payload = { workout_prescriptions: { [randomUUID()]: { [randomUUID()]: { sets: [] } } } };
  const before = { ...skip(day), mode: 'note', user_id: app.contract.clientId } as const;
  await app.given('day_overrides', { ...before, payload });
  app.server.database.write('day_overrides', { ...before, payload: null });
  await app.call('upsertDayOverride', skip(day, { id: before.id, mode: 'note', note: 'Shoes' }));
  const wanted = [{ note: 'Shoes', payload: null }];
  expect([onServer(day), await mirrored(day)]).toMatchObject([wanted, wanted]);
});

// The pull hangs on a promise that is resolved only after the reply has been checked, so the call
// has to stop waiting by itself and queue the write. The test gets ten seconds to leave room for
// that wait.
it('keeps nobody waiting for a connection that swallows requests', async () => {
  const { id } = await given('2027-03-29');
  let release = () => {};
  const before = new Promise<void>((resolve) => {
    release = resolve;
  });
  const reachable = app.server.faults.always(PULL, { before });
  const edit = skip('2027-03-29', { id, note: 'Shoes' });
  expect(await app.call('upsertDayOverride', edit)).toEqual({ success: true, queued: true });
  expect(await mirrored('2027-03-29')).toMatchObject([{ note: 'Shoes' }]);
  // Lifts the fault for later pulls, while `release` lets go of those already held.
  reachable();
  release();
  await app.drain();
  expect(onServer('2027-03-29')).toMatchObject([{ note: 'Shoes' }]);
}, 10_000);

it('says that exceptions have replaced some that the server still held back', async () => {
  const [created_by, user_id] = [app.server.account('owner').userId, app.contract.clientId];
  // Makes the server hold back recent rows from pulls, so the app can't learn of the colleague's
  // rows before it sends its own.
  app.server.pulls.watermarkMs = 15_000;
  for (const day of ['2027-03-21', '2027-03-22']) {
    const theirs = { ...skip(day), mode: 'note', note: 'Surgery: nothing overhead' };
    app.server.database.write('day_overrides', { ...theirs, created_by, user_id });
  }
  const replies = [
    await app.call('upsertDayOverride', skip('2027-03-21')),
    await app.call('bulkSkipDays', {
      features: ['workout'],
      startDate: '2027-03-22',
      endDate: '2027-03-23',
      clientContractId: app.contract.id,
    }),
  ];
  app.server.pulls.watermarkMs = 0;
  // The server puts the write into the row it already has and answers with that row's id. The id
  // differs from the one sent, which sets `replacedOther`. For the holiday, one such day out of
  // two is enough.
  const told = { success: true, replacedOther: true };
  expect(replies).toMatchObject([told, told]);
});

// The creation never reached the server, so the delete succeeds at once and leaves no queued write
// that could create the row later.
it('leaves nothing of a row that was deleted before the server had responded to its creation', async () => {
  const input = skip('2026-11-01');
  app.server.faults.next(UPSERT, { before: 'cut' });
  expect(await app.call('upsertDayOverride', input)).toEqual({ success: true, queued: true });
  expect(await app.call('deleteDayOverride', input.id)).toEqual({ success: true });
  await app.drain();
  expect([onServer('2026-11'), await mirrored('2026-11')]).toEqual([[], []]);
});

// With 'before' the server has never seen the creation; with 'after' it has stored the row and the
// response was lost. The row has to stay hidden in both, even when a drain fails in between.
it.each([
  ['2026-11-05', 'before'],
  ['2026-11-06', 'after'],
])('keeps what is removed on %s out of view while its creation waits', async (day, cut) => {
  const input = skip(day);
  const reachable = app.server.faults.always(UPSERT, { [cut]: 'cut' });
  await app.call('upsertDayOverride', input);
  await app.call('deleteDayOverride', input.id);
  expect(await mirrored(day)).toEqual([]);
  await app.drain();
  expect(await mirrored(day)).toEqual([]);
  reachable();
  await app.drain();
  expect([onServer(day), await mirrored(day)]).toEqual([[], []]);
});

it('has every day of a vacation in the queue while the first request is under way', async () => {
  // Forgets earlier requests, so that `arrived` below waits for the vacation's first one.
  app.server.journal.clear();
  let letThrough = () => {};
  const before = new Promise<void>((resolve) => {
    letThrough = resolve;
  });
  app.server.faults.next(UPSERT, { before });
  const vacation = app.call('bulkSkipDays', {
    features: ['workout', 'nutrition'],
    startDate: '2027-07-01',
    endDate: '2027-07-03',
    clientContractId: app.contract.id,
  });
  await app.server.journal.arrived(UPSERT);
  // Three days times two features. The write being sent counts as well, because it stays in the
  // queue until the server has responded.
  expect([(await mirrored('2027-07')).length, await pendingWork()]).toEqual([6, 6]);
  letThrough();
  expect(await vacation).toMatchObject({ success: true, created: 6 });
  expect([onServer('2027-07').length, await pendingWork()]).toEqual([6, 0]);
});

// 365 days times four features make 1460 writes. They are stored 30 at a time, in 49 turns, and
// the timer has to get its chance between them.
it('serves the windows while it stores the vacation of a whole year', async () => {
  await app.server.goOffline();
  const started = performance.now();
  let last = started;
  let longest = 0;
  const watch = setInterval(() => {
    // The gap between two ticks shows how long the event loop was blocked. Stored in one go, the
    // vacation would leave a gap of nearly the whole duration, well above the half allowed below.
    longest = Math.max(longest, performance.now() - last);
    last = performance.now();
  });
  const vacation = await app.call('bulkSkipDays', {
    features: ['workout', 'nutrition', 'supplement', 'survey'],
    startDate: '2031-01-01',
    endDate: '2031-12-31',
    clientContractId: app.contract.id,
  });
  clearInterval(watch);
  expect(vacation).toMatchObject({ created: 1460, queued: true });
  expect(longest).toBeLessThan((performance.now() - started) / 2);
  const { sdkStorage } = await app.modules();
  // Empties the queue before the connection returns, or the 1460 writes would be sent during the
  // cases that follow.
  sdkStorage.clearTable('_pending_day_overrides');
  await app.server.goOnline();
});

// The server has put the new override into `other`, but the response with that id was lost. The
// mirror knows the row by `input.id` alone, so a delete of that id has to find its way to the row
// the server really keeps.
it('deletes the row in which the server has kept an override whose response was lost', async () => {
  const day = '2027-08-01';
  const other = { ...skip(day), user_id: app.contract.clientId };
  app.server.database.write('day_overrides', other);
  const input = skip(day, { note: 'mine' });
  app.server.faults.next(UPSERT, { after: 'cut' });
  await app.call('upsertDayOverride', input);
  expect(onServer(day)).toMatchObject([{ id: other.id, note: 'mine' }]);
  expect(await app.call('deleteDayOverride', input.id)).toEqual({ success: true });
  expect(onServer(day)).toEqual([]);
});

// The creation waits in the queue after a cut. Then the delete and the creation overlap in both
// orders: the first is slowed down, and the second starts as soon as the first has arrived.
// Whichever finishes last, the row must not come back.
it.each([
  ['the server is still creating it', '2026-11-03', [UPSERT, DELETE], { before: 200 }],
  ['its creation is sent from the queue meanwhile', '2026-11-04', [DELETE, UPSERT], { after: 200 }],
] as const)('deletes an override for good when %s', async (_, day, [first, second], slowly) => {
  const input = skip(day);
  app.server.faults.next(UPSERT, { before: 'cut' });
  await app.call('upsertDayOverride', input);
  app.server.journal.clear();
  app.server.faults.next(first, slowly);
  // Maps each route to what sends it: a drain for the queued creation, a call for the delete.
  const send = { [UPSERT]: app.drain, [DELETE]: () => app.call('deleteDayOverride', input.id) };
  const slow = send[first]();
  await app.server.journal.arrived(first);
  await Promise.all([slow, send[second]()]);
  await app.drain();
  expect([onServer(day), await mirrored(day)]).toEqual([[], []]);
});

// The new override of the day displaces the queued delete. Sent afterwards, that delete would name
// the id under which the server now keeps the new override.
it("doesn't send the queued delete of a row that the server has used for the day's next override", async () => {
  const { id } = await given('2026-11-02');
  const reachable = app.server.faults.always(DELETE, { before: 'cut' });
  await app.call('deleteDayOverride', id);
  await app.call('upsertDayOverride', skip('2026-11-02', { note: 'new' }));
  reachable();
  app.server.journal.clear();
  await app.drain();
  // On a clock that is ahead of the server's, it would count as the newer write.
  expect(app.server.journal.of(DELETE)).toEqual([]);
  expect(await mirrored('2026-11-02')).toMatchObject([{ id, note: 'new' }]);
});

it("fails a write that can't be queued, rather than promise it", async () => {
  const { sdkStorage } = await app.modules();
  // Taken before the spy replaces the method, so that writes to other tables still go through.
  const storeRows = sdkStorage.storeRows.bind(sdkStorage);
  const spy = vi.spyOn(sdkStorage, 'storeRows').mockImplementation((table, rows) => {
    if (table === '_pending_day_overrides') throw new Error('Disk full');
    storeRows(table, rows);
  });
  app.server.faults.next(UPSERT, { before: 'cut' });
  const result = await app.call('upsertDayOverride', skip('2026-12-01'));
  spy.mockRestore();
  expect(result).toEqual({ success: false, error: 'Disk full' });
  // Showing a write and queueing it succeed or fail together, so the mirror has no row either.
  expect(await mirrored('2026-12')).toEqual([]);
});

// In turn: an end before the start, a date that doesn't exist, a range of 367 days, and a valid
// single day that lacks a client. The last gets past the range check and is refused for each day
// and feature instead.
it.each([
  ['2027-01-02', '2027-01-01', 'A vacation must span'],
  ['2027-02-30', '2027-03-01', 'A vacation must span'],
  ['2027-01-01', '2028-01-02', 'A vacation must span'],
  ['2027-01-01', '2027-01-01', '2027-01-01/survey: Select a client first'],
])('writes no vacation from %s to %s without a client', async (startDate, endDate, error) => {
  expect(
    await app.call('bulkSkipDays', { features: ['survey'], startDate, endDate }),
  ).toMatchObject({
    success: false,
    created: 0,
    errors: [expect.stringContaining(error)],
  });
});

it('shows and sends queued writes again after a forced sign-out', async () => {
  const input = skip('2027-05-01');
  const online = app.server.faults.always(UPSERT, { before: 'cut' });
  await app.call('upsertDayOverride', input);
  await app.forceSignOutAndReturn();
  expect(await mirrored('2027-05')).toMatchObject([{ id: input.id }]);
  online();
  await app.drain();
  expect(onServer('2027-05')).toMatchObject([{ id: input.id }]);
  // The total over every queue, so a write kept through the sign-out may not linger elsewhere
  // either.
  expect((await app.data('getMutationQueueCount')).total).toBe(0);
});

// In the second case the server has stored the slower edit, but its response is cut. Neither its
// success nor its failure may take the newer, queued edit out of the queue.
it.each([
  ['succeeds', '2027-06-01', undefined],
  ['loses its connection', '2027-06-02', 'cut'],
] as const)('keeps a queued edit when a slower, earlier one %s', async (_, day, after) => {
  const { id } = await given(day);
  let release = () => {};
  const before = new Promise<void>((resolve) => {
    release = resolve;
  });
  app.server.journal.clear();
  app.server.faults.next(UPSERT, { before, after });
  const slow = app.call('upsertDayOverride', skip(day, { id, note: 'first' }));
  await app.server.journal.arrived(UPSERT);
  // Registered only once the first request has arrived, so that the cut hits the second edit.
  app.server.faults.next(UPSERT, { before: 'cut' });
  await app.call('upsertDayOverride', skip(day, { id, note: 'second' }));
  release();
  await slow;
  // The earlier edit's version comes back from the server with a later stamp than the queued edit's.
  const { sdkSyncService } = await app.modules();
  await sdkSyncService.applyCommittedRows('day_overrides', onServer(day));
  await app.drain();
  expect([...onServer(day), ...(await mirrored(day))]).toMatchObject([
    { note: 'second' },
    { note: 'second' },
  ]);
});

const LATE = 20;
const byLatest = (a: UnknownRecord, b: UnknownRecord) =>
  Date.parse(String(b.updated_at)) - Date.parse(String(a.updated_at));
/**
 * `before` acts ahead of the server's handling and `after` on its response, so a cut means either
 * that nothing was stored or that nobody was told. A step that isn't awaited overlaps with the
 * next one.
 */
const step = fc.record({
  act: fc.constantFrom('save', 'skip', 'remove'),
  fate: fc.constantFrom({}, { before: 'cut' }, { after: 'cut' }, { before: LATE }, { after: LATE }),
  isAwaited: fc.boolean(),
} as const);

type Step = typeof step extends fc.Arbitrary<infer Value> ? Value : never;

it('leaves a day as the trainer left it, however the responses come', async () => {
  // Gives each history a day of its own, the first 2101-01-01, then 2102-01-01, so that no run
  // sees the rows of an earlier one, even while a failing history is being shrunk.
  let month = 0;
  const history = async (hasOther: boolean, steps: readonly Step[]) => {
    month += 1;
    const day = `${2100 + month}-01-01`;
    // From another device, and not pulled yet.
    const other = { ...skip(day), user_id: app.contract.clientId, note: 'other' };
    if (hasOther) app.server.database.write('day_overrides', other);
    let wanted = hasOther ? ['other'] : [];
    const running: Promise<unknown>[] = [];
    for (const [index, { act, fate, isAwaited }] of steps.entries()) {
      const shown = (await mirrored(day)).toSorted(byLatest)[0];
      if (act === 'remove' && !shown) continue;
      app.server.faults.next(act === 'remove' ? DELETE : UPSERT, fate);
      const note = `${act} ${index}`;
      // 'save' edits the row on show, while 'skip' comes with a new id even if the day is taken.
      const id = act === 'save' && shown ? String(shown.id) : randomUUID();
      running.push(
        act === 'remove'
          ? app.call('deleteDayOverride', String(shown?.id))
          : app.call('upsertDayOverride', skip(day, { id, note })),
      );
      // Follows the order of the calls, not of the responses. For save, remove, skip it goes from
      // 'save 0' to nothing to 'skip 2'.
      wanted = act === 'remove' ? [] : [note];
      if (isAwaited) await running.at(-1);
    }
    await Promise.all(running);
    // Faults that no request has used up would otherwise hit the final drain.
    app.server.faults.clear();
    await app.drain();
    const notes = (rows: UnknownRecord[]) => rows.map(({ note }) => note);
    // What was removed before it had been sent has replaced nothing.
    if (wanted.length === 0 && notes(onServer(day)).includes('other')) wanted = ['other'];
    expect(notes(onServer(day))).toEqual(wanted);
    const { mainSdkService } = await app.modules();
    // Brings the mirror up to date with the server, so that a row still missing or left over
    // counts as an error.
    await mainSdkService.getOfflineRepo('day_overrides').pullFromServer();
    expect(notes(await mirrored(day))).toEqual(wanted);
    expect(await pendingWork()).toBe(0);
  };
  await fc.assert(
    fc.asyncProperty(fc.boolean(), fc.array(step, { minLength: 2, maxLength: 6 }), history),
    { numRuns: 60 },
  );
});

it('hands back an exception that never reached a client who was lost meanwhile', async () => {
  app.server.faults.always(UPSERT, { before: 'cut' });
  await app.call('upsertDayOverride', skip('2027-07-01', { mode: 'note', note: 'Hotel gym' }));
  const { purgeClientScope } = await import('../../persistence/scope/scope-purge');
  const { userId } = app.server.account('trainer');
  // `Array.from` runs through the purge to its end before the letters are read.
  Array.from(purgeClientScope(app.contract.clientId, userId, [], () => {}));
  const { name } = app.server.account('client');
  // The text of the note comes back to its author, since the server never had it, and the write
  // leaves the queue.
  expect((await app.received('sync:dead-letter')).at(-1)).toMatchObject({
    ...{ permissionReason: 'client_lost', about: name, text: '01.07.2027 · Hotel gym' },
  });
  expect(await pendingWork()).toBe(0);
});
