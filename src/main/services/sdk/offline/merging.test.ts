/*
 * Plays two parties against one simulated server: a device that edits rows through its repository,
 * mostly while offline, and a colleague whose writes go straight to the server. The usual course
 * is to create a row, let time pass so that both sides know it, cut the connection, write on both
 * sides, then reconnect and let the device join the two. What counts is then read from the
 * server's live rows, the device's own rows and the ledger, which holds the edits that gave way
 * and wait for a decision. Time moves only by calls on the shared `test` object, so the order of
 * writes and waits decides who was earlier and what each side had seen.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { expect, it } from 'vitest';
import { FAIR } from './simulation/network';
import { COMPANY, eachDevice } from './testing/each-device';

const test = eachDevice();
const TABLE = 'workout_exercises';

/**
 * Builds a prescription in which the weights alone differ: sets(60, 70) gives two items, both with
 * 8 repetitions, at 60 and 70 kg. Expected results below can so be read position by position.
 */
const sets = (...weights: number[]) => ({
  sets: weights.map((weight_kg) => ({ reps: 8, weight_kg })),
});

/** An exercise that both know, edited here while the connection is lost. */
async function editedOffline(...weights: number[]) {
  const repo = test.repo(TABLE);
  const row = await repo.create({ notes: 'Slowly', prescription: sets(60, 60, 60, 60) });
  const id = String(row.id);
  // The five seconds are spent online so that the new row reaches the server before the connection
  // goes. Without them the colleague's update would meet a row that the server doesn't have yet.
  await test.time.pass(5000);
  test.device.network.online = false;
  await repo.update(id, { prescription: sets(...weights) });
  return { repo, id };
}

/**
 * Puts an update directly on the server, so that the device learns of it only by talking to the
 * server. The payload carries just the fields given, which lets a test change one column and leave
 * the others alone.
 */
function colleagueWrites(id: string, fields: object, table = TABLE): void {
  const payload = { id, ...fields };
  // The random id keeps two writes within one test from counting as the same operation.
  test.server.push([{ id: `${Math.random()}`, table, operation: 'update', payload }], 'Ben');
}

async function reconnect() {
  test.device.network.online = true;
  // The sync is asked of the repository of TABLE, also when a test about another table calls this
  // helper. The tests on tasks and on trainer assignments let two more minutes pass before they
  // look.
  await test.time.finish(test.repo(TABLE).sync());
  await test.time.pass(10_000);
}

it('joins an edit made offline with what a colleague has stored meanwhile', async () => {
  const { repo, id } = await editedOffline(60, 60, 60, 70);
  await test.time.pass(60_000);
  colleagueWrites(id, { prescription: sets(60, 65, 60, 60), notes: 'Fast' });
  await reconnect();
  // From 60, 60, 60, 60 the user changed the fourth item and the colleague the second, so both
  // changes fit into one list: 60, 65, 60, 70. Nothing was contested, hence the empty ledger.
  const joined = { id, notes: 'Fast', prescription: sets(60, 65, 60, 70) };
  expect(test.server.liveRows(TABLE)).toMatchObject([joined]);
  expect(await repo.getAll()).toMatchObject([joined]);
  expect(test.device.ledger).toEqual([]);
});

it('remembers when an edit was made that gives way much later', async () => {
  const { repo, id } = await editedOffline(60, 60, 60, 70);
  // Read before any time passes, so `updated_at` is still the moment of the edit itself.
  const [edited] = await repo.getAll();
  await test.time.pass(60_000);
  colleagueWrites(id, { prescription: sets(60, 60, 60, 80) });
  await reconnect();
  // Both changed the fourth item, 70 here and 80 there. The entry must bear the time of typing,
  // although the clash came to light a minute later on reconnecting.
  expect(test.device.ledger).toMatchObject([{ change: { timestamp: edited?.updated_at } }]);
});

it('joins a prescription that is stored as its text, and replaces none that is damaged', async () => {
  const { repo, id } = await editedOffline(60, 60, 60, 70);
  await test.time.pass(60_000);
  // The same list as JSON text has to be split into items like the real one. Taken as one opaque
  // value, it would clash as a whole instead of giving 60, 65, 60, 70.
  colleagueWrites(id, { prescription: JSON.stringify(sets(60, 65, 60, 60)) });
  await reconnect();
  expect(await repo.getAll()).toMatchObject([{ prescription: sets(60, 65, 60, 70) }]);

  // Text that breaks off in the middle of an item and can't be parsed.
  const damaged = { prescription: '{"sets":[{"re' };
  colleagueWrites(id, damaged);
  await test.time.finish(repo.sync());
  // An edit of the list would overwrite content that can't be compared with it, so it's rejected.
  // An edit of another field of the same row still goes through and must leave the damaged text
  // exactly as it is.
  await expect(repo.update(id, { prescription: sets(70) })).rejects.toThrow("can't be read");
  await repo.update(id, { notes: 'Fast' });
  await test.time.pass(10_000);
  expect(test.server.liveRows(TABLE)).toMatchObject([{ notes: 'Fast', ...damaged }]);
});

it('keeps an edited list although a colleague has since stored its old state as text', async () => {
  const repo = test.repo('surveys');
  const { id } = await repo.create({ name: 'Check-in', scheduled_times: ['08:00'] });
  await test.time.pass(5000);
  test.device.network.online = false;
  await repo.update(String(id), { scheduled_times: ['09:00'] });
  await test.time.pass(60_000);
  // The text is the list both started from, so as far as the times go the colleague has changed
  // nothing, and 09:00 stands although this write is a minute later. The name is a real change and
  // is taken over.
  colleagueWrites(String(id), { name: 'Weekly', scheduled_times: '["08:00"]' }, 'surveys');
  test.device.network.online = true;
  await test.time.finish(repo.sync());
  expect(await repo.getAll()).toMatchObject([{ name: 'Weekly', scheduled_times: ['09:00'] }]);
});

it('keeps what a colleague stores while an edit is on its way to the server', async () => {
  // The same four weights as before: this brings the row to a settled state, and the edit that
  // matters follows online.
  const { repo, id } = await editedOffline(60, 60, 60, 60);
  await reconnect();
  await repo.update(id, { prescription: sets(60, 60, 60, 70) });
  // No time passes between the two writes, so the colleague's arrives before the device has had an
  // answer to its own. The fourth item from here and the second from there must both survive.
  colleagueWrites(id, { prescription: sets(60, 65, 60, 60) });
  await test.time.pass(10_000);
  expect(test.server.liveRows(TABLE)).toMatchObject([{ prescription: sets(60, 65, 60, 70) }]);
});

it('shows what a colleague has put on top of an edit whose answer was lost', async () => {
  const { repo, id } = await editedOffline(60, 60, 60, 70);
  // The edit is sent, but its answer gets lost, so the device can't tell whether 70 was stored.
  test.device.network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
  test.device.network.online = true;
  await test.time.finish(repo.flushPendingChanges());
  colleagueWrites(id, { prescription: sets(60, 60, 60, 65) });
  // Fair weather has to return before the pull, or its answer would be lost as well.
  test.device.network.weather = FAIR;
  await test.time.finish(repo.pullFromServer());
  // Five minutes leave room for a repeated sending. If the device still took its 70 for unsent and
  // laid it over the pulled row, the colleague's 65 would vanish.
  await test.time.pass(300_000);
  expect(await repo.getAll()).toMatchObject([{ prescription: sets(60, 60, 60, 65) }]);
});

it('asks only about the item that both have changed, and puts only that one back', async () => {
  const { repo, id } = await editedOffline(60, 70, 60, 70);
  colleagueWrites(id, { prescription: sets(50, 65, 60, 60) });
  await reconnect();
  // Starting from four times 60, item 1 was changed there alone (50), item 4 here alone (70), and
  // item 2 by both (70 here, 65 there). Only item 2 is contested, and there the colleague's 65
  // stands.
  expect(test.server.liveRows(TABLE)).toMatchObject([{ prescription: sets(50, 65, 60, 70) }]);
  // `data` and `base` differ in item 2 alone, 70 against 65, because the uncontested changes are
  // already in both. That difference is what a later resend applies. The other three fields are
  // listed with the prescription although nobody wrote to them here.
  expect(test.device.ledger).toMatchObject([
    {
      kind: 'conflict',
      conflict_fields: ['prescription', 'equipment_variant_id', 'exercise_id', 'activity_type'],
      change: {
        data: { prescription: sets(50, 70, 60, 70) },
        base: { prescription: sets(50, 65, 60, 70) },
      },
    },
  ]);
  // Both sides move on before the user decides: item 3 becomes 80 here, item 1 becomes 40 there.
  // The resend must therefore put back item 2 alone and give 40, 70, 80, 70. Sending the stored
  // list as a whole would undo both later changes.
  await repo.update(id, { prescription: sets(50, 65, 80, 70) });
  await test.time.pass(5000);
  colleagueWrites(id, { prescription: sets(40, 65, 80, 70) });
  await repo.resendUnsent(id);
  await test.time.pass(10_000);
  expect(test.server.liveRows(TABLE)).toMatchObject([{ prescription: sets(40, 70, 80, 70) }]);
  expect(test.device.ledger).toEqual([]);
});

// Each case names a table, the text field that clashes and, for notes, a category that is changed
// on this side alone and must come through.
it.each([
  ['client_notes', 'content', { category: 'Goal' }, { category: 'Health' }],
  ['custom_field_values', 'value', {}, {}],
  ['workout_session_sets', 'video_media_id', {}, {}],
])(
  'replaces nothing in %s that a colleague wrote earlier without its author having seen it',
  async (table, text, before, after) => {
    const repo = test.repo(table);
    const id = String((await repo.create({ [text]: 'In the morning', ...before })).id);
    await test.time.pass(5000);
    test.device.network.online = false;
    // The colleague writes first, while the device is offline. The user's text is a minute later
    // but was typed without sight of this one, so being later isn't enough to replace it.
    colleagueWrites(id, { [text]: 'In the morning. New knee!' }, table);
    await test.time.pass(60_000);
    await repo.update(id, { [text]: 'In the evening', ...after });
    test.device.network.online = true;
    await test.time.finish(repo.sync());
    await test.time.pass(10_000);
    const joined = { [text]: 'In the morning. New knee!', ...after };
    expect(test.server.liveRows(table)).toMatchObject([joined]);
    expect(test.device.ledger).toMatchObject([
      { conflict_fields: [text], change: { data: { [text]: 'In the evening' } } },
    ]);
    // Sending it again is a decision made with the colleague's text at hand, so now the user's own
    // text does replace it.
    await repo.resendUnsent(id);
    await test.time.pass(10_000);
    expect(test.server.liveRows(table)).toMatchObject([{ [text]: 'In the evening' }]);
  },
);

// The edit of the description is made either before the deletion or after the restore. Both orders
// must end the same way, so a deletion in between may neither drop the edit nor let it pass as
// newer.
it.each(['before', 'after'])(
  'replaces no text of a colleague by one written %s its row was deleted and restored offline',
  async (moment) => {
    const repo = test.repo('workout_templates');
    const id = String((await repo.create({ name: 'Legs', description: 'Heavy' })).id);
    await test.time.pass(5000);
    test.device.network.online = false;
    const write = () => repo.update(id, { description: 'Light' });
    if (moment === 'before') await write();
    await repo.delete(id);
    // Clearing `deleted_at` is how a row is restored.
    await repo.update(id, { deleted_at: null });
    if (moment === 'after') await write();
    colleagueWrites(id, { name: 'Legs and back', description: 'Slow' }, 'workout_templates');
    test.device.network.online = true;
    await test.time.finish(repo.sync());
    await test.time.pass(10_000);
    // The name was changed by the colleague alone and is simply taken over. The description was
    // changed by both, so 'Slow' stands and 'Light' goes to the ledger.
    const joined = { name: 'Legs and back', description: 'Slow', deleted_at: null };
    expect(test.server.liveRows('workout_templates')).toMatchObject([joined]);
    expect(await repo.getAll()).toMatchObject([joined]);
    expect(test.device.ledger).toMatchObject([{ change: { data: { description: 'Light' } } }]);
  },
);

it('replaces no text of a colleague by an edit of a new row that was deleted and restored at once', async () => {
  test.server.heldBackMs = 15_000;
  const repo = test.repo('workout_templates');
  const id = String((await repo.create({ name: 'Legs', description: 'Heavy' })).id);
  // No time is passed between creation, edit and deletion, and the restore follows a second later
  // without a connection. 'Light' must still be recognised as an edit of its own: it gives way to
  // 'Slow' and turns up in the ledger, instead of being merged into the new row and forgotten.
  await repo.update(id, { description: 'Light' });
  await repo.delete(id);
  await test.time.pass(1000);
  test.device.network.online = false;
  await repo.update(id, { deleted_at: null });
  colleagueWrites(id, { description: 'Slow' }, 'workout_templates');
  test.device.network.online = true;
  await test.time.pass(300_000);
  expect(test.server.liveRows('workout_templates')).toMatchObject([{ description: 'Slow' }]);
  expect(test.device.ledger).toMatchObject([{ change: { data: { description: 'Light' } } }]);
});

it('joins what was edited of a list before a sign-out and after it', async () => {
  const { id } = await editedOffline(70, 60, 60, 60);
  // The queue is read before the sign-out, because these changes are handed back by
  // `adoptKeptChanges` below.
  const kept = test.queued(TABLE);
  test.device.forceSignOut();
  test.device.network.online = true;
  await test.device.signIn();
  await test.time.finish(test.repo(TABLE).sync());
  // Offline again, so that the second edit is still unsent when the kept one joins it.
  test.device.network.online = false;
  await test.repo(TABLE).update(id, { prescription: sets(60, 60, 60, 80) });
  // The kept edit changed item 1 from 60 to 70, the new one item 4 from 60 to 80. Joined against
  // the common start they give 70, 60, 60, 80. Replacing one queued list by the other would lose a
  // change.
  test.repo(TABLE).adoptKeptChanges(kept);
  await reconnect();
  expect(test.server.liveRows(TABLE)).toMatchObject([{ prescription: sets(70, 60, 60, 80) }]);
});

it('lets an edit kept over a sign-out give way to what was written here since, field by field', async () => {
  const { device } = test;
  const row = await test.repo('client_notes').create({ content: 'Old', category: 'Old' });
  const id = String(row.id);
  await test.time.pass(5000);
  device.network.online = false;
  await test.repo('client_notes').update(id, { content: 'Kept', category: 'Kept' });
  device.forceSignOut();
  device.network.online = true;
  await test.time.finish(device.start());
  await test.time.finish(test.repo('client_notes').sync());
  // Only the content is written anew after the sign-out. On restoring, the older 'Kept' must yield
  // there but still apply to the category, which nobody has touched since.
  await test.repo('client_notes').update(id, { content: 'Since' });
  await test.time.pass(5000);
  await device.restoreKeptWork();
  await test.time.pass(10_000);
  expect(test.server.liveRows('client_notes')).toMatchObject([
    { content: 'Since', category: 'Kept' },
  ]);
  // Both versions come from the same user and the newer one was typed on purpose, so there is
  // nothing to ask.
  expect(device.ledger).toEqual([]);
});

it.each([
  ['done', []],
  ['blocked', [{ conflict_fields: ['status', 'completed_at'] }]],
])(
  'joins a task that is finished here with one that is %s elsewhere, and asks %j',
  async (status, asked) => {
    const repo = test.repo('tasks');
    const id = String((await repo.create({ title: 'Call Aylin', status: 'todo' })).id);
    const moment = () => new Date(test.time.now()).toISOString();
    await test.time.pass(5000);
    test.device.network.online = false;
    await repo.update(id, { status: 'done', completed_at: moment() });
    await test.time.pass(60_000);
    // Status and completion time belong together. With 'done' on both sides just the times differ,
    // by a minute, and the colleague's is taken without a question. With 'blocked' the null must
    // come along, since a blocked task with the user's completion time would contradict itself.
    const theirs = { status, completed_at: status === 'done' ? moment() : null };
    colleagueWrites(id, theirs, 'tasks');
    await reconnect();
    await test.time.pass(120_000);
    expect(await repo.getAll()).toMatchObject([theirs]);
    expect(test.device.ledger).toMatchObject(asked);
    expect(test.device.ledger).toHaveLength(asked.length);
  },
);

it('lets no task begin after it is due, and asks about the day that gave way', async () => {
  const repo = test.repo('tasks');
  const due_date = '2026-02-26';
  const id = String((await repo.create({ start_date: '2026-02-11', due_date })).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  // Each change is valid alone: due on the 15th with a start on the 11th, or a start on the 22nd
  // with a due date on the 26th. Joined field by field they would give a task that starts on the
  // 22nd and was due on the 15th. So the due date falls back to the 26th and the user's 15th goes
  // to the ledger.
  await repo.update(id, { due_date: '2026-02-15' });
  await test.time.pass(60_000);
  colleagueWrites(id, { start_date: '2026-02-22' }, 'tasks');
  await reconnect();
  await test.time.pass(120_000);
  expect(await repo.getAll()).toMatchObject([{ start_date: '2026-02-22', due_date }]);
  expect(test.device.ledger).toMatchObject([{ change: { data: { due_date: '2026-02-15' } } }]);
});

it('lets no contract that is paused here end on the day on which a colleague has closed it', async () => {
  const repo = test.repo('client_contracts');
  const id = String((await repo.create({ status: 'active', start_date: '2026-01-01' })).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  const ended_at = new Date(test.time.now()).toISOString();
  // Written a minute before the user pauses the contract, and unseen by the device. The pause
  // wins, and the end date must go with the status it came with, or a paused contract would still
  // carry an end.
  colleagueWrites(id, { status: 'terminated', ended_at }, 'client_contracts');
  await test.time.pass(60_000);
  await repo.update(id, { status: 'paused' });
  await reconnect();
  const paused = [{ status: 'paused', ended_at: null }];
  expect(test.server.liveRows('client_contracts')).toMatchObject(paused);
  expect(await repo.getAll()).toMatchObject(paused);
});

it('hands a client over from the day on which the user had done so, once that counts after all', async () => {
  const table = 'client_trainer_assignments';
  const repo = test.repo(table);
  const id = String((await repo.create({ trainer_id: 'anna' })).id);
  // The date is taken at the moment of the call, so `own` and the colleague's handover lie a
  // minute apart.
  const handover = (trainer_id: string) => ({
    trainer_id,
    assigned_at: new Date(test.time.now()).toISOString(),
  });
  await test.time.pass(5000);
  test.device.network.online = false;
  const own = handover('cem');
  await repo.update(id, own);
  await test.time.pass(60_000);
  colleagueWrites(id, handover('dora'), table);
  await reconnect();
  await test.time.pass(120_000);
  expect(await repo.getAll()).toMatchObject([{ trainer_id: 'dora' }]);
  await repo.resendUnsent(id);
  await test.time.pass(10_000);
  // `own` still holds the date of the first attempt. The resend must restore that date with the
  // trainer and not use the moment at which it was pressed.
  expect(test.server.liveRows(table)).toMatchObject([own]);
});

it('offers no set as it was before the user typed it anew', async () => {
  const { repo, id } = await editedOffline(70, 70, 60, 60);
  await test.time.pass(60_000);
  colleagueWrites(id, { prescription: sets(50, 50, 60, 60) });
  await reconnect();
  // After the clash the row shows 50, 50 and the ledger offers 70, 70. Typing 72 settles item 1,
  // so the offer becomes 72, 70: just item 2 is still open.
  await repo.update(id, { prescription: sets(72, 50, 60, 60) });
  await test.time.pass(10_000);
  expect(test.device.ledger).toMatchObject([
    { change: { data: { prescription: sets(72, 70, 60, 60) } } },
  ]);
  // With 74 item 2 is settled too. Nothing is left to offer, and the entry disappears at once,
  // without waiting for the server.
  await repo.update(id, { prescription: sets(72, 74, 60, 60) });
  expect(test.device.ledger).toEqual([]);
});

it('puts an edit that gave way back on top, but not over what the user has changed since', async () => {
  const { repo, id } = await editedOffline(70, 70, 60, 60);
  await test.time.pass(60_000);
  colleagueWrites(id, { prescription: sets(50, 50, 60, 60) });
  await reconnect();
  expect(test.device.ledger).toHaveLength(1);
  test.device.network.online = false;
  // Item 1 is left at the colleague's 50, item 2 is typed anew as 80. The resend may therefore
  // restore 70 in item 1 but not in item 2, which gives 70, 80, 60, 60.
  await repo.update(id, { prescription: sets(50, 80, 60, 60) });
  await repo.resendUnsent(id);
  await reconnect();
  expect(test.server.liveRows(TABLE)).toMatchObject([{ prescription: sets(70, 80, 60, 60) }]);
});

/** A note whose new category the server has refused for a day, so that it waits for a decision. */
async function refusedForADay() {
  const repo = test.repo('client_notes');
  const id = String((await repo.create({ content: 'Knee', category: 'Goal' })).id);
  await test.time.pass(5000);
  // No time passes after this edit, so it is still waiting when the refusals begin.
  await repo.update(id, { category: 'Health' });
  await refuseForADay();
  return id;
}

/**
 * Lets the server refuse whatever arrives for 25 hours, an hour more than a day, and then accept
 * again. The callers rely on an unsent edit being parked in the ledger by then. Setting `judge`
 * back to null results is part of the job, since the steps that follow need a server that accepts.
 */
async function refuseForADay() {
  test.server.judge = () => ({ code: 'unknown_error' });
  await test.time.pass(25 * 3_600_000);
  test.server.judge = () => null;
}

it("sends a parked edit again when the next edit of its row gives way to a colleague's", async () => {
  const id = await refusedForADay();
  expect(test.device.ledger).toMatchObject([{ change: { data: { category: 'Health' } } }]);
  colleagueWrites(id, { content: 'Hip' }, 'client_notes');
  const repo = test.repo('client_notes');
  await test.time.finish(repo.sync());
  // Changes no field; it only reports through `lost` that the text 'Shoulder' has given way. This
  // new entry must not push out the parked category of the same row.
  await repo.update(id, {}, undefined, { lost: { content: 'Shoulder' } });
  await test.time.pass(10_000);
  const both = [{ content: 'Hip', category: 'Health' }];
  expect(test.server.liveRows('client_notes')).toMatchObject(both);
  expect(await repo.getAll()).toMatchObject(both);
  // 'Health' has been sent again and is stored, so the remaining entry is about the content alone.
  expect(test.device.ledger).toMatchObject([
    { kind: 'conflict', conflict_fields: ['content'], change: { data: { content: 'Shoulder' } } },
  ]);
});

// Two questions are crossed: whether the kept work is restored before or after the newer edit
// fails, and whether that edit fails by a clash or by a day of refusals. A null in the third
// column selects the refusals; the second column just serves the title.
it.each([
  ['restored', 'clashes', { content: 'Hip' }],
  ['restored', 'is refused', null],
  ['kept', 'clashes', { content: 'Hip' }],
  ['kept', 'is refused', null],
])(
  'loses no parked edit that is still %s after a sign-out when a newer one %s',
  async (state, _, theirs) => {
    const { device } = test;
    // A function, so that each call after the restart asks the device for its repository again
    // instead of holding the one from before the sign-out.
    const repo = () => test.repo('client_notes');
    const id = await refusedForADay();
    device.forceSignOut();
    await test.time.finish(device.start());
    await test.time.finish(repo().sync());
    device.network.online = false;
    // Made offline, so that it's still unsent when the colleague's write or the refusals come.
    await repo().update(id, { content: 'Shoulder' });
    if (state === 'restored') await device.restoreKeptWork();
    await test.time.pass(60_000);
    device.network.online = true;
    if (theirs) colleagueWrites(id, theirs, 'client_notes');
    else await refuseForADay();
    await test.time.finish(repo().sync());
    await test.time.pass(10_000);
    expect(device.ledger).toHaveLength(1);
    if (state === 'kept') await device.restoreKeptWork();
    await repo().resendUnsent(id);
    await test.time.pass(10_000);
    // Both the older category and the newer content must arrive. If the newer failure had replaced
    // the parked edit, 'Health' would be missing here.
    expect(test.server.liveRows('client_notes')).toMatchObject([
      { content: 'Shoulder', category: 'Health' },
    ]);
    expect(device.ledger).toEqual([]);
  },
);

it('saves the copy of a missing template with the text that had given way', async () => {
  const repo = test.repo('workout_templates');
  const id = String((await repo.create({ name: 'Legs', description: 'Heavy' })).id);
  await test.time.pass(5000);
  // The server now answers as if the template were gone, so 'Light' stays an edit that exists on
  // the device alone.
  test.server.judge = () => ({ code: 'conflict_not_found' });
  await repo.update(id, { description: 'Light' });
  await test.time.pass(5000);
  // Records 'Back' as a name that gave way. The row itself goes on showing 'Legs', as the next
  // check confirms.
  await repo.update(id, {}, undefined, { lost: { name: 'Back' } });
  await test.time.pass(5000);
  const edited = { name: 'Legs', description: 'Light' };
  expect(await repo.getAll()).toMatchObject([edited]);
  test.server.judge = () => null;
  repo.saveMissingTemplateAsCopy(id);
  // The single row expected here is the copy. It takes the unsent description and also the name
  // from the ledger, so saving it loses neither.
  expect(await repo.getAll()).toMatchObject([{ ...edited, name: 'Back' }]);
});

it.each([
  ['supplement_plan_items', 'amount', 'unit', 'mg', 'ml'],
  ['supplement_plan_items', 'amount', 'scheduled_times', ['08:00'], ['08:00', '20:00']],
  ['supplement_plan_items', 'amount', 'rrule_string', 'FREQ=WEEKLY', 'FREQ=DAILY'],
  ['supplement_template_items', 'amount', 'unit', 'mg', 'ml'],
  ['habits', 'metric_target_value', 'metric_key', 'daily_steps', 'daily_water_ml'],
  ['habits', 'metric_target_value', 'measurable', 'true', 'false'],
  ['client_goals', 'target_value', 'unit', 'kg', 'cm', 'title'],
  ['client_goals', 'start_value', 'unit', 'kg', 'cm', 'title'],
  ['client_goals', 'target_value', 'title', 'Lose weight', 'Bench press', 'category'],
  ['client_goals', 'race_distance_m', 'title', 'Marathon', 'Half marathon', 'category'],
  ['habits', 'metric_target_value', 'name', 'Walk', 'Drink', 'description'],
])('takes no figure of %s from one version and its meaning from another', async (...names) => {
  // `label` is a field that neither side changes, used to check that the rest of the row is left
  // alone. Where the name or title itself is the meaning under test, the case has to name another
  // field.
  const [table, figure, meaning, mine, other, label = 'name'] = names;
  const repo = test.repo(table);
  const id = String((await repo.create({ [label]: 'Iron', [figure]: 5, [meaning]: mine })).id);
  // The colleague keeps the figure at 5 and changes its meaning. A join field by field would see
  // two separate changes and could turn 10 mg into 10 ml.
  const theirs = { [figure]: 5, [meaning]: other };
  async function settle(shown: object) {
    test.device.network.online = true;
    await test.time.finish(repo.sync());
    await test.time.pass(10_000);
    expect(test.server.liveRows(table)).toMatchObject([{ [label]: 'Iron', ...shown }]);
    expect(await repo.getAll()).toMatchObject([{ [label]: 'Iron', ...shown }]);
  }
  // Whoever was later: nobody replaces a dose or a target that they haven't seen.
  for (const isEarlier of [false, true]) {
    await test.time.pass(5000);
    test.device.network.online = false;
    const write = () => colleagueWrites(id, theirs, table);
    if (isEarlier) write();
    await test.time.pass(60_000);
    // The first round leaves 10 on the row, so the second needs another number for its edit to be
    // a change at all.
    const own = isEarlier ? 20 : 10;
    await repo.update(id, { [figure]: own });
    await test.time.pass(60_000);
    if (!isEarlier) write();
    // In both rounds the colleague's pair wins as a whole, for example 5 ml, even when the user's
    // figure is the later one.
    await settle(theirs);
    await repo.resendUnsent(id);
    // The resend brings the figure back with the meaning it was typed for: 10 mg, then 20 mg.
    await settle({ [figure]: own, [meaning]: mine });
  }
});

const ended = { end_date: '2026-03-02' };

it.each([
  ['workout_plans', ended],
  ['nutrition_plans', ended],
  ['supplement_plans', { ...ended, status: 'completed' }],
])('asks before one of the %s goes on that a colleague has ended', async (table, theirs) => {
  const repo = test.repo(table);
  const id = String((await repo.create({ end_date: '2026-03-20' })).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  colleagueWrites(id, theirs, table);
  await test.time.pass(60_000);
  // The prolongation is a minute later than the colleague's ending, but made by someone who still
  // saw the 20th of March. Applied silently it would revive an ended plan, so it goes to the
  // ledger and the earlier end date stays.
  await repo.update(id, { end_date: '2026-04-20' });
  test.device.network.online = true;
  await test.time.finish(repo.sync());
  await test.time.pass(10_000);
  expect(test.server.liveRows(table)).toMatchObject([theirs]);
  expect(test.device.ledger).toMatchObject([{ conflict_fields: ['end_date'] }]);
});

it('ends a supplement plan with its closing, also if a colleague has just prolonged it', async () => {
  const repo = test.repo('supplement_plans');
  const id = String((await repo.create({ end_date: '2026-03-20' })).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  colleagueWrites(id, { end_date: '2026-04-20' }, 'supplement_plans');
  await test.time.pass(60_000);
  // Nobody in this test writes the end date that is expected below: closing the plan supplies it.
  // It must then also beat the colleague's prolongation, or a completed plan would run on until
  // the 20th of April.
  await repo.update(id, { status: 'completed' });
  test.device.network.online = true;
  await test.time.finish(repo.sync());
  await test.time.pass(10_000);
  expect(test.server.liveRows('supplement_plans')).toMatchObject([
    { ...ended, status: 'completed' },
  ]);
});

/**
 * Gives settings with the named features switched off: off('habits', 'chat') yields both as false
 * within the one field `feature_settings`.
 */
const off = (...features: string[]) => ({
  feature_settings: Object.fromEntries(features.map((name) => [name, false])),
});
type Fields = Readonly<Record<string, unknown>>;

it.each<[string, Fields, Fields, Fields?]>([
  ['supplement_plan_items', { comment: 'After a meal' }, { amount: 10 }],
  ['profiles', { first_name: 'Mina', phone: '030 1234' }, { last_name: 'Roth' }],
  ['companies', { phone: '030 1234' }, { website: 'example.org' }],
  ['client_metric_settings', { client_can_view: true }, { client_can_log: true }],
  ['client_groups', off('habits'), off('chat'), off('habits', 'chat')],
])('joins what two people have changed of one row of %s', async (table, own, theirs, joined) => {
  const repo = test.repo(table);
  const id = String((await repo.create({})).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  await repo.update(id, own);
  await test.time.pass(60_000);
  colleagueWrites(id, theirs, table);
  test.device.network.online = true;
  await test.time.finish(repo.sync());
  await test.time.pass(10_000);
  // The spreads alone would expect just the colleague's `feature_settings`, as the later object
  // replaces the whole field. `joined` therefore names both switches for that case.
  expect(test.server.liveRows(table)).toMatchObject([{ ...own, ...theirs, ...joined }]);
  expect(test.device.ledger).toEqual([]);
});

// Start and target don't give each other their meaning, unlike a figure and its unit. Each side's
// change is kept whichever came first, and nobody is asked.
it.each(['earlier', 'later'])(
  'keeps the start of a goal that a colleague changed %s than its target changed here',
  async (moment) => {
    const repo = test.repo('client_goals');
    const goal = { title: 'Lighter', start_value: 90, target_value: 80, unit: 'kg' };
    const id = String((await repo.create(goal)).id);
    await test.time.pass(5000);
    test.device.network.online = false;
    if (moment === 'earlier') colleagueWrites(id, { start_value: 92 }, 'client_goals');
    await test.time.pass(60_000);
    await repo.update(id, { target_value: 75 });
    await test.time.pass(60_000);
    if (moment === 'later') colleagueWrites(id, { start_value: 92 }, 'client_goals');
    test.device.network.online = true;
    await test.time.finish(repo.sync());
    await test.time.pass(10_000);
    const joined = { start_value: 92, target_value: 75 };
    expect(test.server.liveRows('client_goals')).toMatchObject([joined]);
    expect(test.device.ledger).toEqual([]);
  },
);

it.each([
  ['the target alone', 92],
  ['the start as well', 91],
])('puts of a goal back what had given way: %s', async (_, start_value) => {
  const repo = test.repo('client_goals');
  const goal = { title: 'Lighter', start_value: 90, target_value: 80, unit: 'kg' };
  const id = String((await repo.create(goal)).id);
  await test.time.pass(5000);
  async function clash(mine: UnknownRecord, theirs: object) {
    test.device.network.online = false;
    await repo.update(id, mine);
    await test.time.pass(60_000);
    colleagueWrites(id, theirs, 'client_goals');
    test.device.network.online = true;
    await test.time.finish(repo.sync());
    await test.time.pass(10_000);
  }
  await clash({ target_value: 75 }, { target_value: 78 });
  // The expected start decides what happens in the second round. With 91 the user changed the
  // start too and it gives way to 92, so the resend must restore both figures. With 92 the user
  // touched only the category, and the colleague's start has to stay when the target returns.
  await clash(start_value === 91 ? { start_value } : { category: 'body' }, { start_value: 92 });
  await repo.resendUnsent(id);
  await test.time.pass(10_000);
  expect(test.server.liveRows('client_goals')).toMatchObject([{ start_value, target_value: 75 }]);
});

const lifted = (actual_reps: number, actual_weight_kg: number) => ({
  actual_reps,
  actual_weight_kg,
});
/**
 * The volume is a product, logged(5, 80) giving 400. The ledger expectations use `lifted` instead,
 * because the two typed figures are what a user can decide about.
 */
const logged = (actual_reps: number, actual_weight_kg: number) => ({
  ...lifted(actual_reps, actual_weight_kg),
  volume_kg: actual_reps * actual_weight_kg,
});

it.each([
  ['logs the same', logged(5, 80), logged(5, 80), []],
  ['only rates it', {}, logged(5, 80), []],
  ['corrects the repetitions', logged(6, 75), logged(6, 75), [lifted(5, 80)]],
])('joins a set logged offline with that of the client, who %s', async (_, theirs, kept, asked) => {
  const table = 'workout_session_sets';
  const repo = test.repo(table);
  const planned = { set_number: 1, status: 'pending' };
  const id = String((await repo.create(planned)).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  // Takes a single digit: at(1) is one second past ten. The two sides finish the set a second
  // apart, which on its own must not raise a question.
  const at = (second: number) => `2026-03-02T10:00:0${second}.000Z`;
  await repo.update(id, { status: 'completed', completed_at: at(1), ...logged(5, 80) });
  await test.time.pass(60_000);
  const done = { status: 'completed', completed_at: at(2) };
  colleagueWrites(id, { actual_rpe: 9, ...done, ...theirs }, table);
  await test.time.pass(1000);
  test.device.network.online = true;
  await test.time.finish(repo.sync());
  await test.time.pass(10_000);
  // The rating and the later completion time come from the client in all three cases. In the last
  // one the client's 6 x 75 also replaces 5 x 80, together with its volume of 450.
  expect(test.server.liveRows(table)).toMatchObject([{ actual_rpe: 9, ...done, ...kept }]);
  expect(test.device.ledger).toMatchObject(asked.map((data) => ({ change: { data } })));
});

/**
 * Repeats the known weight beside the new rating, once as the text '80.00'. That has to count as
 * the same 80, or the client would seem to have changed the weight.
 */
const RATED = { actual_rpe: 9, actual_weight_kg: '80.00', effective_load_kg: 80 };

it.each([
  ['only rates the set', RATED, { actual_reps: null, actual_weight_kg: 85, volume_kg: 0 }, []],
  ['enters the repetitions', { actual_reps: 5 }, { ...logged(5, 85), volume_kg: null }, []],
  ['logs the same weight', logged(5, 85), logged(5, 85), []],
  ['logs another weight', logged(5, 75), logged(5, 75), [lifted(5, 85)]],
])('keeps a weight typed while the client, who %s, is online', async (_, theirs, kept, asked) => {
  const table = 'workout_session_sets';
  const repo = test.repo(table);
  const id = String((await repo.create({ set_number: 1, status: 'pending' })).id);
  await test.time.pass(5000);
  await repo.update(id, { actual_weight_kg: 80, volume_kg: 0 });
  await test.time.pass(5000);
  // Before the hint of this write has brought it here.
  colleagueWrites(id, theirs, table);
  // Typed before the device knows of the client's write, so the common start is still 80 kg. If
  // the client left that alone, 85 stands; if they logged 75, theirs does.
  await repo.update(id, { actual_weight_kg: 85, volume_kg: 0 });
  await test.time.pass(10_000);
  expect(test.server.liveRows(table)).toMatchObject([kept]);
  expect(test.device.ledger).toMatchObject(asked.map((data) => ({ change: { data } })));
  expect(test.device.ledger).toHaveLength(asked.length);
  await repo.resendUnsent(id);
  await test.time.pass(10_000);
  // Neither side worked out a volume for the joined figures: the user's 0 was without repetitions
  // and the client's belonged to another weight. So null is expected instead of a stale number.
  // Where nothing was asked, the resend has nothing to do and the row stays as it was.
  const applied = asked.map((data) => ({ ...data, volume_kg: null }));
  expect(test.server.liveRows(table)).toMatchObject([applied[0] ?? kept]);
});

it('asks no longer about a figure of a set that was typed again', async () => {
  const table = 'workout_session_sets';
  const repo = test.repo(table);
  const id = String((await repo.create({ set_number: 1, status: 'pending' })).id);
  await test.time.pass(5000);
  async function clash(own: UnknownRecord) {
    colleagueWrites(id, { ...logged(5, 75), reps_variance: 0 }, table);
    await repo.update(id, own);
    await test.time.pass(10_000);
    expect(test.device.ledger).toHaveLength(1);
    // Retypes just the weight; 400 is 5 x 80, with the client's repetitions. The ledger entry
    // should now offer the repetitions alone.
    await repo.update(id, { actual_weight_kg: 80, volume_kg: 400 });
  }
  await clash(lifted(6, 85));
  await repo.resendUnsent(id);
  await test.time.pass(10_000);
  // The 6 repetitions return while the newer 80 kg stays, not the 85 from the entry. The volume is
  // cleared, since 400 was worked out for 5 repetitions.
  expect(test.server.liveRows(table)).toMatchObject([{ ...lifted(6, 80), volume_kg: null }]);
  await clash(lifted(8, 85));
  // Weight and repetitions have now both been typed anew, 7 x 80 being 560, so nothing of the
  // entry is left to ask about.
  await repo.update(id, { actual_reps: 7, volume_kg: 560 });
  expect(test.device.ledger).toEqual([]);
});

it('asks nobody which total of an exercise counts', async () => {
  const table = 'workout_session_exercises';
  const repo = test.repo(table);
  const id = String((await repo.create({ order_index: 0, total_volume_kg: 400 })).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  await repo.update(id, { total_volume_kg: 800, status: 'completed' });
  await test.time.pass(60_000);
  // Both the total and the status differ between the two sides. A total follows from the sets, so
  // the check is that no question arises, not which of the two numbers remains.
  colleagueWrites(id, { total_volume_kg: 900, status: 'in_progress' }, table);
  test.device.network.online = true;
  await test.time.finish(repo.sync());
  await test.time.pass(10_000);
  expect(test.device.ledger).toEqual([]);
});

it.each([
  ['the start, which stays', { start_value: 92 }, { start_value: 92, target_value: 75 }],
  ['the target itself', { target_value: 70 }, { start_value: 90, target_value: 70 }],
  ['the unit', { unit: 'cm', target_value: 78 }, { start_value: 90, target_value: 75, unit: 'kg' }],
])('puts a target back on top while an edit is unsent of %s', async (_, edit, expected) => {
  const repo = test.repo('client_goals');
  const goal = { title: 'Lighter', start_value: 90, target_value: 80, unit: 'kg' };
  const id = String((await repo.create(goal)).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  await repo.update(id, { target_value: 75 });
  await test.time.pass(60_000);
  colleagueWrites(id, { target_value: 78 }, 'client_goals');
  test.device.network.online = true;
  await test.time.finish(repo.sync());
  await test.time.pass(10_000);
  test.device.network.online = false;
  // At this point 78 stands and 75 waits in the ledger. A new start is independent and stays
  // beside the restored 75. A newly typed target of 70 is later than 75 and must not be
  // overwritten. A new unit with an unchanged 78 gives way, because 75 was meant in kg and returns
  // with its unit.
  await repo.update(id, edit);
  await repo.resendUnsent(id);
  // The device must show the outcome before anything is sent, and the server must arrive at the
  // same one afterwards.
  expect(await repo.getAll()).toMatchObject([expected]);
  test.device.network.online = true;
  await test.time.finish(repo.sync());
  await test.time.pass(10_000);
  expect(test.server.liveRows('client_goals')).toMatchObject([expected]);
});

it.each([
  ['online', 'has filled in since the last pull'],
  ['offline', 'has filled in since the last pull'],
  ['online', 'had filled in'],
  ['two steps', 'has filled in since the last pull'],
])('asks whoever fills in %s what a colleague %s', async (connection, when) => {
  // Both sides create the row under the same id, so two creations meet instead of two updates.
  const [table, id] = ['custom_field_values', '8a1c2f3e-0b4d-5e6f-a7b8-c9d0e1f2a3b4'];
  const theirs = { id, value: 'Allergic to nuts', company_id: COMPANY };
  test.server.push([{ id: 'theirs', table, operation: 'create', payload: theirs }], 'Phone');
  const repo = test.repo(table);
  // In this case the device already has the colleague's row when it creates its own. In the others
  // it finds out when its creation reaches the server.
  if (when === 'had filled in') await test.time.finish(repo.sync());
  test.device.network.online = connection !== 'offline';
  await repo.create({ id, value: connection === 'two steps' ? 'Veg' : 'Vegetarian' });
  await test.time.pass(0);
  // The value is finished by an update right after the creation. The ledger must then hold the
  // final 'Vegetarian' and not the half-typed 'Veg'.
  if (connection === 'two steps') await repo.update(id, { value: 'Vegetarian' });
  await test.time.pass(60_000);
  test.device.network.online = true;
  await test.time.pass(300_000);
  expect(test.server.liveRows(table)).toMatchObject([{ value: 'Allergic to nuts' }]);
  expect(await repo.getAll()).toMatchObject([{ value: 'Allergic to nuts' }]);
  expect(test.device.ledger).toMatchObject([
    { row_id: id, change: { data: { value: 'Vegetarian' } } },
  ]);
  // Compared exactly, so no other field of the two creations may be reported as contested.
  expect(test.device.ledger[0]?.conflict_fields).toEqual(['value']);
  // Nothing from this device may have been applied so far, not even for a moment before the
  // colleague's value was put back.
  expect(test.server.applied.filter(({ from }) => from !== 'Phone')).toEqual([]);

  await repo.resendUnsent(id);
  await test.time.pass(60_000);
  expect(test.server.liveRows(table)).toMatchObject([{ value: 'Vegetarian' }]);
  await repo.delete(id);
  await test.time.pass(60_000);
  // The row was deleted by now, so the same id can be filled in anew without a question: a removed
  // value leaves nothing to clash with.
  await repo.create({ id, value: 'Vegan' });
  await test.time.pass(60_000);
  expect(test.server.liveRows(table)).toMatchObject([{ value: 'Vegan' }]);
  expect(test.device.ledger).toEqual([]);
});

it.each(['online', 'offline'])('fills in %s what a colleague has removed', async (connection) => {
  const [table, id] = ['custom_field_values', '8a1c2f3e-0b4d-5e6f-a7b8-c9d0e1f2a3b4'];
  const repo = test.repo(table);
  await test.time.finish(repo.sync());
  test.device.network.online = connection === 'online';
  await repo.create({ id, value: 'Vegetarian' });
  // The creation must precede the deletion, since their outcome, a removed row, is what the
  // device's own creation meets. It has no value that would be lost, so 'Vegetarian' is stored
  // without asking.
  for (const operation of ['create', 'delete'] as const) {
    const payload = { id, value: 'Allergic to nuts' };
    test.server.push([{ id: operation, table, operation, payload }], 'Phone');
  }
  await test.time.pass(60_000);
  test.device.network.online = true;
  await test.time.pass(300_000);
  expect(test.server.liveRows(table)).toMatchObject([{ value: 'Vegetarian' }]);
  expect(await repo.getAll()).toMatchObject([{ value: 'Vegetarian' }]);
  expect(test.device.ledger).toEqual([]);
});

// The last column says the same as the first in another notation: '{1,3}' for the list 1, 3, and
// `macros` with the same 2300 calories and 150 g of protein. It must count as no change, so that
// the user's edit wins although the respelling is a minute later.
it.each([
  ['habits', { weekdays: [1, 3] }, { weekdays: [1, 4] }, { weekdays: '{1,3}' }],
  [
    'nutrition_plans',
    { data: { type: 'single-day', calories: 2300, protein: 150 } },
    { data: { type: 'single-day', calories: 2450, protein: 150 } },
    { data: { macros: { calories: 2300, protein_g: 150 } } },
  ],
])(
  'lays an edit of %s over what another program has only written in its own form',
  async (...given) => {
    const [table, before, edited, respelt] = given;
    const repo = test.repo(table);
    const id = String((await repo.create(before)).id);
    await test.time.pass(5000);
    test.device.network.online = false;
    await repo.update(id, edited);
    await test.time.pass(60_000);
    colleagueWrites(id, respelt, table);
    test.device.network.online = true;
    await test.time.finish(repo.sync());
    await test.time.pass(60_000);
    expect(test.server.liveRows(table)).toMatchObject([edited]);
    // The old notation has to go when the edit is laid on top. Otherwise the plan would hold 2450
    // calories in one place and 2300 in the other.
    expect(test.server.liveRows(table)).not.toHaveProperty('0.data.macros');
    expect(test.device.ledger).toEqual([]);
  },
);
