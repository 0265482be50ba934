/*
 * Follows changes that were refused or lost a conflict from the moment they are parked in the
 * device's ledger to what the user decides about them. A test typically edits through a repo, sets
 * the network or the server's judge so that the change can't simply succeed, and lets simulated
 * time pass until it is parked. It then resends, discards or edits again, and compares the local
 * rows, the ledger and the server's rows. The order matters: a colleague's change has to be pushed
 * while the device is offline or hasn't fetched it, or there would be no conflict. Expected arrays
 * are matched in length too, so an extra row or entry fails the test.
 */
import { DAY_MS } from '@shared/days/civil-day';
import { pastRowId } from '@shared/days/past-rows';
import { expect, it, vi } from 'vitest';
import { FAIR } from './simulation/network';
import { COMPANY, eachDevice, USER } from './testing/each-device';

/**
 * Called at the top level so that its hooks apply to every test below; the tests read the device
 * from it only while they run.
 */
const test = eachDevice();

/** An edit that was made here while somebody else changed the row on the server. */
async function lostConflict(
  mine: Readonly<Record<string, unknown>>,
  theirs: Readonly<Record<string, string>> = { reason: 'theirs' },
) {
  const repo = test.repo('trainer_substitutions');
  const id = String((await repo.create({ reason: 'first' })).id);
  // The new row has to be on the server before the connection goes. Otherwise the edit below would
  // belong to an unsent insert, and there would be no common version to conflict about.
  await test.time.finish(repo.sync());
  test.device.network.online = false;
  await repo.update(id, { ...mine });
  await test.time.pass(60_000);
  // Goes straight to the server while the device is offline, so the device learns of it only after
  // reconnecting, with its own edit already waiting.
  test.server.push(
    [
      {
        id: `${id}-other`,
        table: 'trainer_substitutions',
        operation: 'update',
        payload: { id, ...theirs },
      },
    ],
    'Ben',
  );
  test.device.network.online = true;
  // Leaves time to reconnect, send the edit and get the answer: callers count on the entry being
  // parked when this returns.
  await test.time.pass(400_000);
  return id;
}

it('keeps the loser of a conflict aside, and puts it on top when the user says so', async () => {
  const id = await lostConflict({ reason: 'mine', notes: 'mine' });
  const repo = test.repo('trainer_substitutions');
  // The other user changed only the reason, so the notes are merged without dispute and only the
  // reason is parked as a conflict.
  expect(await repo.getById(id)).toMatchObject({ reason: 'theirs', notes: 'mine' });
  expect(test.device.ledger).toMatchObject([{ kind: 'conflict', conflict_fields: ['reason'] }]);
  const server = test.server.rows('trainer_substitutions').get(id);
  await repo.resendUnsent(id);
  const row = await repo.getById(id);
  expect(row).toMatchObject({ reason: 'mine', notes: 'mine' });
  // The resent edit needs a stamp later than the version it goes on top of, which is why
  // reapplyStamp is given the server's stamp and the row's as well as the current time.
  expect(Date.parse(String(row?.updated_at))).toBeGreaterThan(
    Date.parse(String(server?.updated_at)),
  );
  await test.time.pass(10_000);
  expect(test.server.rows('trainer_substitutions').get(id)).toMatchObject({ reason: 'mine' });
  expect(test.device.ledger).toEqual([]);
});

it.each([
  ['has never left', 'nutrition_templates', { data: { kcal: 3000 } }, { data: { kcal: 1800 } }],
  ['has no answer yet', 'nutrition_templates', { data: { kcal: 3000 } }, { data: { kcal: 1800 } }],
  ['has never left', 'client_notes', { content: 'Hip' }, { content: 'Knee' }],
  ['has no answer yet', 'client_notes', { content: 'Hip' }, { content: 'Knee' }],
  ['has never left', 'habits', { metric_key: 'steps' }, { metric_key: 'water' }],
  ['has no answer yet', 'habits', { metric_key: 'steps' }, { metric_key: 'water' }],
])('puts the version that had given way on top of a row that %s: %s', async (...names) => {
  const [state, table, created, wanted] = names;
  const { network } = test.device;
  // Either way the insert is still unconfirmed when the conflict is resolved: offline it stays in
  // the queue, and in the other case it goes out without an answer coming back.
  if (state === 'has never left') network.online = false;
  else network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
  const repo = test.repo(table);
  const id = String((await repo.create(created)).id);
  await test.time.pass(200);
  // The edit itself changes nothing. Its lost option carries the version that had given way, which
  // is parked for the row without the server taking part.
  await repo.update(id, {}, undefined, { lost: wanted });
  await repo.resendUnsent(id);
  // The wanted version shows at once, before the server has confirmed even the insert.
  expect(await repo.getById(id)).toMatchObject(wanted);
  network.weather = FAIR;
  network.online = true;
  await test.time.pass(400_000);
  // One row with the original id: the insert and the version put on top of it must not end up as
  // two rows.
  expect(test.server.liveRows(table)).toMatchObject([{ id, ...wanted }]);
});

it('leaves a new row deleted, whatever is put on top of it afterwards', async () => {
  const { network } = test.device;
  network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
  const repo = test.repo('nutrition_templates');
  const id = String((await repo.create({ name: 'Bulk', data: { kcal: 3000 } })).id);
  await test.time.pass(200);
  await repo.update(id, {}, undefined, { lost: { name: 'Cut', data: { kcal: 1800 } } });
  // From here on the user wants the row gone. An edit queued after this would bring it back, so
  // updateAgain writes nothing while the outbox holds a deletion for the row.
  await repo.delete(id);
  await repo.resendUnsent(id);
  network.weather = FAIR;
  await test.time.pass(400_000);
  expect(test.server.liveRows('nutrition_templates')).toEqual([]);
  expect(await repo.getAll()).toEqual([]);
});

it('leaves a plan on that is applied again, although it was replaced when it was new', async () => {
  const repo = test.repo('nutrition_plans');
  // The company's id merely serves as a contract id here. What counts is that both plans have the
  // same one, so that the second replaces the first.
  const plan = { client_contract_id: COMPANY, is_active: true };
  test.device.network.online = false;
  const { id } = await repo.create({ ...plan, name: 'Bulk' });
  // Switches the first plan off on this device while neither of the two has been sent.
  await repo.create(plan);
  await test.time.pass(60_000);
  // As after a request whose response was lost.
  const payload = { ...plan, id: String(id), name: 'Cut' };
  test.server.push(
    [{ id: 'first', table: 'nutrition_plans', operation: 'create', payload }],
    'Anna',
  );
  test.device.network.online = true;
  await test.time.pass(400_000);
  // The server already has a plan with this id under another name, so the queued insert can't go
  // through as it is and is parked as a conflict.
  expect(test.device.ledger).toMatchObject([{ operation: 'insert', kind: 'conflict' }]);
  // The user's latest word on the first plan. Resending must bring back its name without also
  // bringing back the state it had when it was replaced.
  await repo.update(String(id), { is_active: true });
  await repo.resendUnsent(String(id));
  await test.time.pass(10_000);
  const stored = test.server.rows('nutrition_plans').get(String(id));
  expect(stored).toMatchObject({ name: 'Bulk', is_active: true });
});

it('shows what is parked again after a forced sign-out, so that the next edit is made on top of it', async () => {
  const table = 'client_notes';
  const { id } = await test.repo(table).create({ content: 'Knee' });
  await test.time.pass(5000);
  // Set only after the first note has been accepted, so that one parked change is an edit of a row
  // the server has and the other is a new row it has never taken.
  test.server.judge = () => ({ code: 'permission_denied', permission_reason: 'consent_missing' });
  await test.repo(table).update(String(id), { content: 'Hip' });
  const added = await test.repo(table).create({ content: 'Back' });
  await test.time.pass(5000);
  test.device.forceSignOut();
  await test.time.finish(test.device.start());
  // The accepted note is fetched first, so that the kept edit is restored on top of a row that is
  // there.
  await test.time.finish(test.repo(table).sync());
  await test.device.restoreKeptWork();
  const shown = [expect.objectContaining({ id, content: 'Hip' }), expect.objectContaining(added)];
  // The refused edit shows 'Hip' although the server still has 'Knee', and the refused new note
  // shows although the server has no such row.
  expect(await test.repo(table).getAll()).toEqual(shown);
  expect(test.device.ledger).toHaveLength(2);
});

it("asks again, where a new sign-in hasn't fetched yet what a colleague has written since", async () => {
  const table = 'client_notes';
  const notes = test.repo(table);
  const id = String((await notes.create({ content: 'Knee' })).id);
  await test.time.pass(5000);
  await notes.update(id, {}, undefined, { lost: { content: 'Hip' } });
  await test.time.pass(5000);
  // The default runs only if the ledger is empty: it fails the test there, and it spares the lines
  // below a check for undefined.
  const [entry = expect.unreachable()] = test.device.ledger;
  test.device.forceSignOut();
  const payload = { id, content: 'No maximal tests!' };
  // Written after the sign-out, so the entry taken from the ledger above knows nothing of it.
  test.server.push([{ id: 'later', table, operation: 'update', payload }], 'Ben');
  await test.time.finish(test.device.start());
  // Puts the entry back by hand, while the mirror doesn't have the colleague's text yet.
  test.repo(table).adoptKeptEntry(entry);
  await test.repo(table).resendUnsent(id);
  await test.time.pass(60_000);
  // The colleague's text stands and the user's wish is parked again: a decision made without
  // seeing the newer version must not overwrite it.
  expect(test.server.liveRows(table)).toMatchObject([payload]);
  expect(test.device.ledger).toMatchObject([{ row_id: id, change: { data: { content: 'Hip' } } }]);
});

it('loses nothing of an earlier conflict to the next one', async () => {
  const id = await lostConflict({ reason: 'mine' });
  test.device.network.online = false;
  // Touches another field than the parked one, so that the second conflict is about the notes
  // while the reason is still undecided.
  await test.repo('trainer_substitutions').update(id, { notes: 'mine too' });
  await test.time.pass(60_000);
  test.server.push(
    [
      {
        id: 'again',
        table: 'trainer_substitutions',
        operation: 'update',
        payload: { id, notes: 'theirs too' },
      },
    ],
    'Ben',
  );
  test.device.network.online = true;
  await test.time.pass(400_000);
  // A row has one entry, so the second conflict joins the first. It names both fields and still
  // holds the reason from the earlier one.
  expect(test.device.ledger).toMatchObject([
    { conflict_fields: ['reason', 'notes'], change: { data: { reason: 'mine' } } },
  ]);
});

it('puts later edits on top too that joined a conflict without a clear response', async () => {
  const id = await lostConflict({ reason: 'mine' });
  const repo = test.repo('trainer_substitutions');
  test.server.judge = () => ({ code: 'unknown_error' });
  await repo.update(id, { notes: 'mine too' });
  // For 25 hours the server gives no clear answer. After that the edit is no longer retried but
  // added to the conflict already parked for the row.
  await test.time.pass(25 * 3_600_000);
  expect(test.device.ledger).toMatchObject([{ conflict_fields: ['reason', 'notes'] }]);
  test.server.judge = () => null;
  await repo.resendUnsent(id);
  await test.time.pass(10_000);
  // Both fields go out, the one that had lost to a colleague and the one that was merely never
  // answered.
  expect(test.server.rows('trainer_substitutions').get(id)).toMatchObject({
    reason: 'mine',
    notes: 'mine too',
  });
});

it('hands back what was to go on top of a row that is no longer here', async () => {
  // Both sides change the notes, but only the colleague changes the reason, so it is the notes
  // that are parked.
  const id = await lostConflict({ notes: 'mine' }, { reason: 'theirs', notes: 'theirs' });
  test.server.push(
    [{ id: 'gone', table: 'trainer_substitutions', operation: 'delete', payload: { id } }],
    'Ben',
  );
  // As after a forced sign-out, since which the mirror was filled without it.
  test.store.deleteRows('trainer_substitutions', [id], false);
  // With no stored row to build on, reapplyConflict takes one that counts as deleted since the
  // entry was parked. The edit is then refused like one of any deleted row.
  await test.repo('trainer_substitutions').resendUnsent(id);
  await test.time.pass(10_000);
  // The user gets the text back through the event, and nothing stays parked, as there is no row
  // left to decide about.
  expect(test.heard('sync:dead-letter')).toMatchObject([{ text: 'mine' }]);
  expect(test.device.ledger).toEqual([]);
  expect(test.store.getRowById('trainer_substitutions', id)).toBeNull();
});

it('brings a row back that was deleted elsewhere, when the user insists on restoring it', async () => {
  const repo = test.repo('tasks');
  const id = String((await repo.create({ title: 'Call' })).id);
  await test.time.finish(repo.flushPendingChanges());
  await repo.delete(id);
  await test.time.finish(repo.flushPendingChanges());
  test.device.network.online = false;
  // Restores the task on the basis of the user's own deletion, the only one this device knows of.
  await repo.update(id, { deleted_at: null });
  await test.time.pass(60_000);
  const theirs = (operation: 'update' | 'delete', payload: object) =>
    test.server.push(
      [{ id: `${operation} by Ben`, table: 'tasks', operation, payload: { id, ...payload } }],
      'Ben',
    );
  // The colleague restores the task first and then deletes it again. That makes it a newer
  // deletion than the one the user's restoration was based on, so the restoration loses.
  theirs('update', { deleted_at: null });
  theirs('delete', {});
  test.device.network.online = true;
  await test.time.pass(400_000);
  expect(test.device.ledger).toMatchObject([{ kind: 'conflict' }]);
  expect(await repo.getById(id)).toBeNull();
  await repo.resendUnsent(id);
  await test.time.pass(10_000);
  // On resending, fieldsAgain sets deleted_at to null again, because the user had asked for that
  // and the row is deleted now.
  expect(test.server.liveRows('tasks')).toMatchObject([{ id, title: 'Call' }]);
});

it('sends a change again that was refused for a reason that is gone', async () => {
  test.server.judge = () => ({ code: 'permission_denied', permission_reason: 'consent_missing' });
  const repo = test.repo('epics');
  const id = String((await repo.create({ title: 'Call' })).id);
  await test.time.pass(5000);
  // The reason for the refusal is gone, but the parked change doesn't go out by itself: the user
  // has to resend it.
  test.server.judge = () => null;
  expect(await repo.resendUnsent(id)).toBe(true);
  await test.time.pass(5000);
  expect(test.server.liveRows('epics')).toMatchObject([{ id }]);
  // The entry left the ledger with the first call, so a second one finds nothing and sends nothing
  // twice.
  expect(await repo.resendUnsent(id)).toBe(false);
});

it('takes a parked change back when its row is edited again', async () => {
  const repo = test.repo('epics');
  const id = String((await repo.create({ title: 'Call' })).id);
  await test.time.finish(repo.flushPendingChanges());
  test.server.judge = () => ({ code: 'permission_denied', permission_reason: 'consent_missing' });
  await repo.update(id, { title: 'a', status: 'open' });
  await test.time.pass(5000);
  // Offline, the combined change stays in the queue, where it can be read below.
  test.device.network.online = false;
  await repo.update(id, { title: 'b' });
  expect(test.device.ledger).toEqual([]);
  // The new title 'b' replaces the parked 'a', while the status 'open', which the second edit
  // didn't mention, is taken over from the parked change.
  expect(test.queued('epics')).toMatchObject([{ data: { title: 'b', status: 'open' } }]);
});

it('discards a parked new row with its parts, and reports those that come later', async () => {
  test.server.judge = () => ({ code: 'permission_denied', permission_reason: 'consent_missing' });
  const id = String((await test.repo('client_goals').create({ title: 'Run' })).id);
  await test.repo('goal_milestones').create({ goal_id: id, description: 'Slowly' });
  await test.time.pass(5000);
  // Lifted before discarding, so that the later milestone can't fail for lack of consent but only
  // because its goal is missing.
  test.server.judge = () => null;
  expect(await test.repo('client_goals').discardUnsent(id)).toBe(true);
  expect(await test.repo('client_goals').getAll()).toEqual([]);
  // The milestone was never discarded itself. It goes along with its goal, without which it would
  // have nothing to belong to.
  expect(await test.repo('goal_milestones').getAll()).toEqual([]);
  await test.repo('goal_milestones').create({ goal_id: id, description: 'Faster' });
  await test.time.pass(5000);
  // Only the milestone added after the discard is reported. 'Slowly' went with the goal by the
  // user's own decision and needs no report.
  expect(test.heard('sync:dead-letter')).toMatchObject([{ text: 'Faster' }]);
  expect(test.device.ledger).toEqual([]);
});

it('takes a discarded new row off the screen that was edited on its way, before a free day', async () => {
  const repo = test.repo('client_notes');
  test.server.judge = () => ({ code: 'unknown_error' });
  const { id } = await repo.create({ content: 'Hip' });
  // Lets the insert set out before the edit, so that the edit meets a row that is already on its
  // way instead of just changing what is queued.
  await test.time.pass(0);
  await repo.update(String(id), { content: 'Hip and knee' });
  await test.time.pass(5000);
  await test.time.sleep(1.5 * DAY_MS);
  await test.time.pass(60_000);
  // After a day and a half without a clear answer the insert is parked as a whole; the edit made
  // on its way has no entry of its own.
  expect(test.device.ledger).toMatchObject([{ row_id: id, operation: 'insert' }]);
  await repo.discardUnsent(String(id));
  await test.time.pass(60_000);
  // A minute after discarding, neither the insert nor the later edit has put the note back on the
  // screen.
  expect(await repo.getAll()).toEqual([]);
});

it('saves a template that the server no longer has as a new one', async () => {
  const repo = test.repo('workout_templates');
  const id = String((await repo.create({ name: 'Legs', description: 'old' })).id);
  await test.time.finish(repo.flushPendingChanges());
  // The server forgets the template without a deletion that the device could fetch, so the next
  // edit names a row the server doesn't know.
  test.server.rows('workout_templates').clear();
  await repo.update(id, { description: 'new' });
  await test.time.pass(5000);
  // Joins the parked entry, so the copy below has to contain both this name and the earlier
  // description.
  await repo.update(id, { name: 'Legs and core' });
  expect(test.device.ledger).toMatchObject([{ change: { data: { name: 'Legs and core' } } }]);

  const copyId = await repo.saveMissingTemplateAsCopy(id);
  expect(copyId).not.toBe(id);
  const copy = { id: copyId, name: 'Legs and core', description: 'new' };
  // Only the copy is left locally. Its company and creator come from the signed-in user, not from
  // the old row.
  expect(await repo.getAll()).toMatchObject([{ ...copy, company_id: COMPANY, created_by: USER }]);
  await test.time.pass(5000);
  expect(test.server.liveRows('workout_templates')).toMatchObject([copy]);
  expect(test.device.ledger).toEqual([]);
});

/** A template that somebody else deleted after it had been edited here without a connection. */
async function deletedElsewhere() {
  const repo = test.repo('workout_templates');
  const id = String((await repo.create({ name: 'Legs', description: 'old' })).id);
  await test.time.finish(repo.sync());
  test.device.network.online = false;
  await repo.update(id, { description: 'new' });
  await test.time.pass(60_000);
  test.server.push(
    [{ id: 'deletion', table: 'workout_templates', operation: 'delete', payload: { id } }],
    'Ben',
  );
  test.device.network.online = true;
  await test.time.pass(10_000);
  // Fetches the deletion as well, so that the template is gone from the list while its edit stays
  // parked.
  await test.time.finish(repo.sync());
  expect(await repo.getAll()).toEqual([]);
  expect(test.device.ledger).toHaveLength(1);
  return { repo, id };
}

it('saves the whole of a template that was deleted elsewhere, with its last edit', async () => {
  const { repo, id } = await deletedElsewhere();
  await repo.resendUnsent(id);
  // The edit held only the description. The name comes from the deleted row, which the mirror
  // still has and saveMissingTemplateAsCopy reads as the base.
  expect(await repo.getAll()).toMatchObject([{ name: 'Legs', description: 'new' }]);
});

it('saves the whole of such a template when the mirror was wiped since', async () => {
  const { repo, id } = await deletedElsewhere();
  // Takes that base away too, which leaves the row kept in the ledger entry as the source of the
  // name.
  test.store.deleteRows('workout_templates', [id], false);
  await repo.resendUnsent(id);
  expect(await repo.getAll()).toMatchObject([{ name: 'Legs', description: 'new' }]);
});

it('restores such a template from the recycle bin for everybody', async () => {
  const { repo, id } = await deletedElsewhere();
  // Unlike resending, this restores the template under its own id, and the parked description goes
  // along with it.
  await repo.update(id, { deleted_at: null });
  expect(await repo.getAll()).toMatchObject([{ id, name: 'Legs', description: 'new' }]);
  await test.time.pass(5000);
  expect(test.server.liveRows('workout_templates')).toMatchObject([{ id, description: 'new' }]);
  expect(test.device.ledger).toEqual([]);
});

it('leaves the edit of such a template to the user when somebody else has restored it', async () => {
  const { repo, id } = await deletedElsewhere();
  const payload = { id, deleted_at: null };
  test.server.push(
    [{ id: 'restore', table: 'workout_templates', operation: 'update', payload }],
    'Ben',
  );
  await test.time.finish(repo.sync());
  await test.time.pass(5000);
  const restored = [{ id, description: 'old' }];
  // The restored template doesn't set the parked edit off: the server keeps 'old' until the user
  // decides.
  expect(test.server.liveRows('workout_templates')).toMatchObject(restored);
  expect(test.device.ledger).toHaveLength(1);
  // Removes the local row as well, so the sync after it has to fetch the colleague's version anew.
  repo.discardUnsent(id);
  await test.time.finish(repo.sync());
  expect(await repo.getAll()).toMatchObject(restored);
});

it('changes nothing when a decision cannot be stored', async () => {
  test.server.judge = () => ({ code: 'permission_denied', permission_reason: 'consent_missing' });
  const repo = test.repo('epics');
  const id = String((await repo.create({ title: 'Call' })).id);
  await test.time.pass(5000);
  const before = test.device.ledger;
  test.device.diskFaults = 1;
  // Both decisions take the entry out of the ledger within a commit. When storing fails, the entry
  // has to be back, with nothing left in the queue.
  await expect(repo.resendUnsent(id)).rejects.toThrow('The disk is full');
  await expect(repo.discardUnsent(id)).rejects.toThrow('The disk is full');
  expect(test.device.ledger).toEqual(before);
  expect(repo.getPendingCount()).toBe(0);
});

it('deletes nothing when the disk fills up while the user deletes it again, and then keeps it', async () => {
  const table = 'client_notes';
  const repo = test.repo(table);
  const id = String((await repo.create({ content: 'Knee' })).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  await repo.delete(id);
  const payload = { id, content: 'No maximal tests!' };
  test.server.push([{ id: 'later', table, operation: 'update', payload }], 'Ben');
  test.device.network.online = true;
  await test.time.pass(60_000);
  // Bound to the store before the spy replaces the method, so that the mock can still carry out
  // real deletions.
  const remove = test.store.deleteRows.bind(test.store);
  const disk = vi.spyOn(test.store, 'deleteRows').mockImplementation((from, ...rows) => {
    // The note itself can be deleted, but a delete from another table fails. The error thus leaves
    // a half-done decision, which the commit has to undo.
    if (from !== table) throw new Error('The disk is full');
    return remove(from, ...rows);
  });
  await expect(repo.resendUnsent(id)).rejects.toThrow('The disk is full');
  disk.mockRestore();
  await repo.discardUnsent(id);
  await test.time.pass(60_000);
  // A deletion left over from the failed attempt would have reached the server by now and taken
  // the colleague's text with it.
  expect(test.server.liveRows(table)).toMatchObject([payload]);
});

it.each(['edit', 'deletion'])(
  'keeps what somebody else has asked for until the user insists on their %s',
  async (kind) => {
    const repo = test.repo('workouts');
    const id = String((await repo.create({ rrule: 'FREQ=DAILY' })).id);
    await test.time.finish(repo.flushPendingChanges());
    // Days have to go by under the first rule, because a repeating workout has a past that later
    // changes must leave alone.
    await test.time.pass(3 * 24 * 3_600_000);
    test.device.network.online = false;
    await (kind === 'edit' ? repo.update(id, { rrule: 'FREQ=WEEKLY' }) : repo.delete(id));
    await test.time.pass(60_000);
    const payload = { id, rrule: 'FREQ=MONTHLY' };
    test.server.push([{ id: 'theirs', table: 'workouts', operation: 'update', payload }], 'Ben');
    test.device.network.online = true;
    // The colleague's rule now applies for some days as well before the user insists, so there are
    // days that belong to it.
    await test.time.pass(3 * 24 * 3_600_000);
    expect(await repo.getById(id)).toMatchObject(payload);
    await repo.resendUnsent(id);
    await test.time.pass(10_000);
    const past = pastRowId(id, '2026-03-07');
    // Whether the user insists on the edit or on the deletion, the past row for this day still has
    // the colleague's rule: the decision doesn't rewrite it.
    expect(test.store.getRawRowById('workouts', past)).toMatchObject({ rrule: 'FREQ=MONTHLY' });
  },
);
