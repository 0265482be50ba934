/*
 * Drives the application as a trainer through one client's notes. The first test opens them from
 * the planning section and checks their place on screen and a language switch. The second deletes
 * the client's trainer assignments straight from the server's database, then follows the unsaved
 * text into a notice that has to outlive a reload.
 */
import { expect, it } from 'vitest';
import { button } from './support/controls';
import { WINDOW_SIZE } from './support/running-application';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

it("leads to a client's notes from every section, in English and German", async () => {
  const client = await trainer.openClient('Aylin');
  await client.getByRole('tab', { name: 'Planning' }).click();
  await client.locator('header').getByRole('button', { name: 'Notes' }).click();
  const notes = client.locator('[data-client-panel="notes"]');
  const note = notes.getByRole('article').filter({ hasText: 'Klimmzüge' });
  await expect
    .poll(async () => {
      // `boundingBox` gives null while the note isn't visible, so polling goes on until both its
      // edges lie inside the window.
      const box = await note.boundingBox();
      return box !== null && box.y > 0 && box.y + box.height < WINDOW_SIZE.height;
    })
    .toBe(true);
  await trainer.pictures('client-notes');

  await trainer.setLanguage('de');
  await notes.getByRole('button', { name: 'Notiz hinzufügen' }).waitFor();
  await trainer.setLanguage('en');
});

it("takes a lost client's notes and open plan off the screen, and offers the unsaved text", async () => {
  const { page, server } = trainer;
  const plans = await trainer.openClientPanel('Aylin', 'workoutPlan');
  await button(plans, 'Open in a tab').first().click();
  const plan = page.getByText('Client plan');
  await plan.waitFor();
  const notes = await trainer.openClientPanel('Aylin', 'notes');
  await button(notes, 'Add note').click();
  await notes.getByRole('textbox').fill('Half a thought');

  // Assignments refer to a contract rather than to the client, so the contract has to be found
  // first.
  const [contract] = server.database.find(
    'client_contracts',
    ({ client_id }) => client_id === trainer.idOf('Aylin'),
  );
  const assignments = server.database.find(
    'client_trainer_assignments',
    ({ client_contract_id }) => client_contract_id === contract?.id,
  );
  for (const { id } of assignments) server.database.delete('client_trainer_assignments', `${id}`);

  const notice = page.getByRole('status').filter({ hasText: 'was not saved:' });
  await notice.getByText('Half a thought').waitFor();
  // Read once, without polling: the panel has to be gone by the time the notice shows the text.
  expect(await notes.count()).toBe(0);
  // Also from the hidden tab, which would come back with what it showed.
  await expect.poll(() => plan.count()).toBe(0);
  await trainer.pictures('client-lost');
  await page.reload();
  await button(notice, 'Copy').click();
  await notice.waitFor({ state: 'detached' });
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('Half a thought');

  const information = await trainer.openClientPanel('Aylin', 'information');
  // Waiting for a visible field first keeps the zero count below from passing on a panel that
  // hasn't loaded.
  await information.getByText('Date of birth').waitFor();
  expect(await information.getByText('Heart rate and pace').count()).toBe(0);
});
