/*
 * Lets a manager and a trainer work on one server in two windows, and checks what each sees of the
 * other's changes to notes, planned and logged sets, and intake answers. A change comes either
 * from a person's window or straight from the server's database, where it takes the place of a
 * colleague or the client. The tests share both windows and what is left in them, so their order
 * matters: one leaves the manager's window in German until a later one sets it back, and the last
 * goes on in the inbox that the one before it opened.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { asRecord } from '@shared/core/guards';
import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import { dataOf } from './support/bridge-calls';
import { button, press, shownTab } from './support/controls';
import { signedInAs, signedInBeside } from './support/workstation';

const manager = signedInAs('manager');
const trainer = signedInBeside(manager, 'trainer');

const CLIENT = 'Aylin';

it("shows the colleague's version of a note before it is replaced", async () => {
  // Promise.all keeps the order of its input: theirs is the manager's panel, own is the trainer's.
  const [theirs, own] = await Promise.all(
    [manager, trainer].map(async (person) => {
      const notes = await person.openClientPanel(CLIENT, 'notes');
      await button(notes, 'Edit note').first().click();
      return notes;
    }),
  );
  if (!theirs || !own) throw new Error('Two people');
  const text = own.getByRole('textbox');
  const stored = await text.inputValue();
  // Both drafts start from the same stored text and add a different sentence. The manager saves
  // first, so the trainer's draft then rests on an outdated version.
  await text.fill(`${stored} Ab Januar nur noch abends.`);
  await theirs.getByRole('textbox').fill(`${stored} Hat ein neues Knie!`);
  await button(theirs, 'Save').click();
  // Nothing has been saved on the trainer's side yet: the colleague's sentence has to turn up
  // while her draft is still open.
  await own.getByText('Hat ein neues Knie!').waitFor();
  await trainer.pictures('note-changed-meanwhile');
  // One Save isn't enough once the note has changed underneath. The trainer has to choose her own
  // version and save again before the manager's list shows her sentence.
  await button(own, 'Save').click();
  await button(own, 'Replace it with mine').click();
  await button(own, 'Save').click();
  await theirs.getByRole('article').filter({ hasText: 'nur noch abends' }).waitFor();
});

it('keeps both weights when two people change different sets of one exercise at a time', async () => {
  const weights = await Promise.all(
    [manager, trainer].map(async (person) => {
      const panel = await person.openClientPanel(CLIENT, 'workoutPlan');
      await button(panel, 'Drei Tage Kraft').click();
      const squat = panel.getByRole('article', { name: 'Back squat' });
      return squat.getByRole('textbox', { name: /Weight$/ });
    }),
  );
  // Each person fills another set at the same moment: index 0 is the manager with 71 in the first
  // set, index 1 the trainer with 72 in the second. Both windows must then show 71 and 72; a write
  // that sent the whole exercise as one person last saw it could undo the other's.
  await Promise.all(weights.map((cells, set) => cells.nth(set).fill(`${71 + set}`)));
  for (const cells of weights) {
    await expect.poll(() => cells.nth(0).inputValue()).toBe('71');
    await expect.poll(() => cells.nth(1).inputValue()).toBe('72');
  }

  const { database } = trainer.server;
  // The reversed copy begins with the trainer's cells, whose window is the one that shows the
  // notice later on.
  const [own] = weights.toReversed();
  // The id is read from the article around the cell, so that the row looked up in the database is
  // the one on the screen.
  const entryId = await own?.first().evaluate((cell) => cell.closest('article')?.dataset.entry);
  await own?.first().fill('75');
  const stored = () =>
    JSON.stringify(database.find('workout_exercises', ({ id }) => id === entryId));
  // The row may only be deleted once 75 has arrived; otherwise the write could still be on its way
  // when its row disappears.
  await expect.poll(stored).toContain('"weight_kg":75');
  database.delete('workout_exercises', String(entryId));
  const notice = trainer.page.getByRole('status').filter({ hasText: 'can no longer be edited' });
  await notice.waitFor();
  await trainer.pictures('exercise-removed-meanwhile');
  await button(notice, 'Close').click();
});

it('shows both versions of a set that a colleague has changed as well, in English and German', async () => {
  const { page, server } = manager;
  const [entry] = server.database.find(
    'workout_exercises',
    ({ user_id, kind }) => user_id === manager.idOf('Felix') && kind !== 'activity',
  );
  const id = String(entry?.id);
  const { sets } = asRecord(entry?.prescription) as { readonly sets: readonly object[] };
  // Repeats all sets with only the second one changed. The method with() returns a copy, so the
  // sets as first read remain the base of both versions, 61 and 62.5.
  const withWeight = (weight_kg: number) => ({
    prescription: { sets: sets.with(1, { ...sets[1], weight_kg }) },
  });
  // Before the hint of this write has brought it here.
  server.database.write('workout_exercises', { id, ...withWeight(61) });
  // The window writes from the state before 61. Both sides have now changed the same value of the
  // same set, which cannot be merged as two different sets can.
  await page.evaluate(
    ([row, fields]) => window.api?.entity('workoutExercises').update(row, fields),
    [id, withWeight(62.5)] as const,
  );
  // Matches the English and the German text, so the same locator still finds the banner after the
  // change of language.
  const banner = page.getByRole('status').filter({ hasText: /could not be sent|konnten nicht/ });
  await button(banner, 'Review').click();
  const dialog = page.getByRole('dialog');
  // The row names the window's own value first, 62,5, and then the server's, 61.
  await dialog.getByRole('row', { name: 'Set 2 · Weight 62,5 61' }).waitFor();
  await manager.pictures('both-versions');
  // Closing the dialog decides nothing, so the conflict stays open and can be looked at again in
  // German.
  await page.keyboard.press('Escape');
  await manager.setLanguage('de');
  await button(banner, 'Ansehen').click();
  await dialog.getByRole('row', { name: 'Satz 2 · Gewicht 62,5 61' }).waitFor();
  await manager.pictures('both-versions-de');
  await button(dialog, 'Meine Fassung übernehmen').click();
  await expect
    .poll(() => server.database.get('workout_exercises', id))
    .toMatchObject(withWeight(62.5));
});

it('asks about a set that was removed offline while the client logged it, and keeps the totals right', async () => {
  const { page, server } = trainer;
  const { database } = server;
  const [session] = database.find(
    'workout_sessions',
    ({ pause_periods }) => Array.isArray(pause_periods) && pause_periods.length > 0,
  );
  const sessionId = String(session?.id);
  const tab = await trainer.openTab({
    type: 'workout-session',
    params: { sessionId, clientId: trainer.idOf(CLIENT) },
  });
  const set = tab.getByRole('listitem', { name: 'Set 4' });
  await set.waitFor();
  const volume = () => Number(database.get('workout_sessions', sessionId)?.total_volume_kg);
  const before = volume();
  // Leads from the session to its first exercise, and from there to that exercise's set 4, the row
  // behind the list item on the screen.
  const entries = database.find(
    'workout_session_exercises',
    ({ workout_session_id, order_index }) => workout_session_id === sessionId && order_index === 0,
  );
  const [row] = database.find(
    'workout_session_sets',
    ({ workout_session_exercise_id, set_number }) =>
      workout_session_exercise_id === entries[0]?.id && set_number === 4,
  );
  const id = String(row?.id);
  // From here the two sides drift apart: the window removes the set without knowing that the
  // client logs it on the server in the meantime.
  await server.goOffline();
  await button(set, 'Remove').click();
  await set.waitFor({ state: 'detached' });
  // What is sent sooner isn't compared with the server's version.
  await sleep(5000);
  const completed_at = new Date().toISOString();
  const logged = { status: 'completed', completed_at, actual_reps: 8, actual_weight_kg: 60 };
  database.write('workout_session_sets', { id, ...logged });
  await server.goOnline();
  await set.getByText('Completed').waitFor();
  // The logged set is back and counts: 8 repetitions of 60 kg add 480 to the total, as long as the
  // removal hasn't been confirmed.
  await expect.poll(volume).toBe(before + 480);

  // With the tab closed, the question can only be reached through the notice, and has to say by
  // itself which exercise and set it is about.
  await page.keyboard.press('Control+w');
  await tab.waitFor({ state: 'detached' });
  await button(page.getByRole('status').filter({ hasText: 'could not be sent' }), 'Review').click();
  const question = page.getByRole('dialog').getByRole('listitem');
  await question.getByText('Back squat · Set 4').waitFor();
  await trainer.pictures('removed-set-was-logged');
  await button(question, 'Delete anyway').click();
  // The row remains and only gets a time in deleted_at. After that the 480 must be gone from the
  // total again.
  await expect.poll(() => database.get('workout_session_sets', id)?.deleted_at).toBeTruthy();
  await expect.poll(volume).toBe(before);
});

it('makes nobody a client twice who answered twice, when two work in the inbox', async () => {
  // The labels below are English, and an earlier test left this window in German.
  await manager.setLanguage('en');
  const answersIn = (inbox: Locator) => inbox.getByRole('button', { name: /^Henrik Sauer/ });
  const [own, theirs] = await Promise.all(
    [manager, trainer].map(async (person) => {
      await person.openTab({ type: 'intake-inbox' });
      const inbox = shownTab(person.page);
      // Counted from 0, so this waits for the second answer under the same name.
      await answersIn(inbox).nth(1).waitFor();
      return inbox;
    }),
  );
  if (!own || !theirs) throw new Error('Two people');
  // The two take different answers of the same person. The manager's sheet already says that a
  // contract will be new when the trainer adopts the other answer, so it has to change to the
  // existing client while it is open. Otherwise confirming it would add a second contract.
  await answersIn(own).first().click();
  await press(own, 'Adopt');
  const sheet = manager.page.getByRole('dialog');
  await sheet.getByText('New contract', { exact: true }).waitFor();
  await answersIn(theirs).last().click();
  await press(theirs, 'Adopt');
  await press(trainer.page.getByRole('dialog'), 'Take on client');
  await sheet.getByText('Existing client').waitFor();
  // The trainer's answer has left the manager's list too; the one in the open sheet is still to be
  // adopted.
  await expect.poll(() => answersIn(own).count()).toBe(1);
  await press(sheet, 'Add to client');
  await sheet.getByText('Submission adopted').waitFor();
  const clientId = manager.idOf('Henrik Sauer');
  const { database } = manager.server;
  const contracts = database.find('client_contracts', ({ client_id }) => client_id === clientId);
  expect(contracts).toHaveLength(1);
  expect(await dataOf(trainer.page, 'intakeUnreadCount')).toEqual({ count: 3 });
});

it('says whose address it is when a couple shares one', async () => {
  const { page, server } = manager;
  const links = await dataOf(page, 'intakeListLinks');
  const link = links.find(({ label }) => label === 'Plakat im Studio');
  // The new answers carry the address of somebody who is already a client, but another name, so
  // the address alone would lead to the wrong person.
  const email = server.database.get('profiles', manager.idOf('Felix'))?.email;
  await fetch(`${server.url}/api/v2/public/intake/${link?.id}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({
      first_name: 'Frauke',
      last_name: 'Seidel',
      email,
      phone: '+49 151 555 0170',
      answers: {},
    }),
  });
  await page.keyboard.press('Escape');
  await button(shownTab(page), /^Frauke Seidel/).click();
  await press(shownTab(page), 'Adopt');
  await page.getByText('The e-mail address is that of Felix Seidel.').waitFor();
  // What else would change for Felix, although its fields are folded away.
  await page.getByText('Miriam Vogt then coaches the client.').waitFor();
  await page.getByText('The phone number in the profile becomes +49 151 555 0170.').waitFor();
  await manager.pictures('couple-with-one-address');
});
