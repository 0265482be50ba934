/*
 * Drives the programme studio through a signed-in owner's workstation, from writing a programme to
 * what reaches the client's plan. The tests share one workstation and its server, so programmes
 * and language left by one test are what the next one starts from. Changes by a colleague go to
 * the same server through a separate `TestClient`, which leaves the open window holding an older
 * revision. Each test then checks what the studio does with its own unsaved or outdated state:
 * merge, keep both versions, or offer a proposal again.
 */
import { randomUUID } from 'node:crypto';
import { studioInstanceSchema, studioTemplateSchema } from '@shared/programs/studio-protocol';
import { expect, it } from 'vitest';
import { z } from 'zod';
import { TestClient } from '../demo/testing/client';
import { button, choose, combobox } from './support/controls';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

/**
 * The locator is resolved anew at each use, so one helper serves every dialog that the tests open
 * in turn.
 */
const dialog = () => owner.page.getByRole('dialog');

it("writes, publishes and assigns a program, which then shows the client's own loads", async () => {
  const studio = await owner.openTab({ type: 'program-studio' });
  await button(owner.page, 'New programme').click();
  await studio.getByLabel('Programme name').fill('Squat wave');
  await studio.getByRole('tab', { name: 'References and rules' }).click();
  await button(owner.page, 'Add reference').click();
  await studio.getByLabel('Reference', { exact: true }).fill('1RM');
  await studio.getByRole('tab', { name: 'Weeks' }).click();
  await button(owner.page, 'Add entry').click();
  await dialog().getByLabel('Search the catalogue').fill('Back squat');
  await choose(combobox(dialog(), 'Catalogue entry'), 'Back squat');
  await dialog().getByRole('button', { name: 'Add entry' }).click();
  await choose(combobox(dialog(), 'Add target'), 'Weight');
  await choose(combobox(dialog(), 'Weight'), '1RM');
  // The text is selected first so that the typed range replaces it. The `button` parameter hides
  // the imported helper of that name, which is why the role lookup is written out here. A refusal
  // leaves the dialog open, and callers go on to fill the same field with a valid number.
  const refuses = async (label: string, button: string) => {
    await dialog().getByLabel(label).selectText();
    await owner.page.keyboard.type('60-65');
    await dialog().getByRole('button', { name: button, exact: true }).click();
    await dialog().getByText('Enter a number').waitFor();
  };
  await refuses('Percent', 'Apply');
  await dialog().getByLabel('Percent').fill('70');
  await owner.pictures('studio-entry');
  await button(owner.page, 'Apply').click();

  // No client is known yet: 70 percent reads as 70 kg and 50 percent as 50 kg, which fits a
  // reference of 100.
  await button(owner.page, 'Week 3').click();
  await button(owner.page, /70 kg/).click();
  await dialog().getByText('This week').click();
  await dialog().getByLabel('Percent').fill('50');
  await button(owner.page, 'Apply').click();
  await button(owner.page, /Exception.*50 kg/).waitFor();
  // Without the undo, week 3 would stay at 50 percent, and the preview further down would not find
  // the same weight four times.
  await button(owner.page, 'Undo').click();
  await button(owner.page, /70 kg/).waitFor();

  await button(owner.page, 'Publish').click();
  await button(owner.page, 'Assign').click();
  await dialog().getByRole('combobox', { name: 'Client' }).fill('Aylin');
  await owner.page.getByRole('option').first().click();
  await choose(combobox(dialog(), 'Contract'), /./);
  await refuses('1RM (kg)', 'Assign');
  await dialog().getByLabel('1RM (kg)').fill('60');
  await owner.pictures('studio-assign');
  await dialog().getByRole('button', { name: 'Assign' }).click();
  // 70 percent of the client's 60 kg is 42 kg, which replaces the 70 kg shown before the
  // assignment.
  await button(owner.page, /42 kg/).waitFor();
  await studio.getByRole('tab', { name: 'Preview' }).click();
  await button(owner.page, 'Simulate on the server').click();
  // `count()` below reads the page once without waiting, so the simulated result has to be there
  // first.
  await studio
    .getByText(/Provisional/)
    .first()
    .waitFor();
  expect(await studio.getByText('Weight: 42 kg').count()).toBe(4);
  await owner.pictures('studio-preview');
  await button(owner.page, 'Publish to the calendar').click();
  // The number of new workouts has to appear before the next click confirms the publication.
  await owner.page.getByText('Workouts: 4 new').waitFor();
  await button(owner.page, 'Publish').click();
  await studio.getByText('Squat wave · Published').waitFor();

  const plans = await owner.openClientPanel('Aylin', 'workoutPlan');
  const plan = plans.getByRole('region', { name: 'Block', exact: true });
  await plan.getByText('4 workouts').waitFor();
  await owner.pictures('studio-client-plan');
  await button(plan, 'Delete plan').click();
  await button(owner.page.getByRole('alertdialog'), 'Delete').click();
  await plan.waitFor({ state: 'detached' });
});

/** Saves the first program whose name starts like this under a new name, as a colleague. */
async function renameElsewhere(start: string, name: string) {
  // A fresh sign-in stands for the other device, so the owner's window takes no part in this
  // write.
  const device = await TestClient.signIn(owner.server, owner.server.account('trainer'));
  const path = '/api/v2/staff/program-templates';
  const templates = z
    .array(studioTemplateSchema)
    .parse((await device.send('GET', path)).body.templates);
  const theirs = templates.find(({ source }) => source.name.startsWith(start));
  // The revision comes from the read just above, so this write is the current one, and any window
  // that loaded the programme earlier now holds an outdated revision.
  await device.send('PUT', `${path}/${theirs?.id}`, {
    operation_id: randomUUID(),
    expected_revision: theirs?.revision,
    source: { ...theirs?.source, name },
  });
}

it("keeps what is typed in an entry's dialog while a colleague saves the program", async () => {
  const studio = await owner.openTab({ type: 'program-studio' });
  await studio.getByText('Templates', { exact: true }).click();
  await button(owner.page, /^Zehn Kilometer/).click();
  await studio.getByRole('button', { name: /^Laufen/ }).click();
  // The value stays in the open dialog, not yet applied, while the programme changes underneath
  // it.
  await dialog().getByLabel('Sets').fill('9');
  await renameElsewhere('Zehn Kilometer', 'Ten, faster');
  // The change event is passed to the windows by hand, which makes the studio load the colleague's
  // version.
  owner.app.tellWindows('sync:program-studio:changed', undefined);
  // The new name proves that the reload happened while the dialog was open. Pressing Enter earlier
  // could apply the sets before the two changes ever met.
  await studio.getByText('Ten, faster').waitFor();
  await dialog().getByLabel('Sets').press('Enter');
  await studio.getByText(/^9 ×/).waitFor();
  // Both edits must survive: the nine sets from the dialog and the name from the colleague.
  expect(await studio.getByLabel('Programme name').first().inputValue()).toBe('Ten, faster');
});

it('keeps both versions when another device saved first', async () => {
  const studio = await owner.openTab({ type: 'program-studio' });
  await studio.getByText('Templates', { exact: true }).click();
  await button(owner.page, /^Kraftzyklus/).click();
  await button(owner.page, 'Week 4').click();
  await owner.pictures('studio');
  await studio.getByLabel('Programme name').first().fill('Mine');
  await button(owner.page, /^Mine/).waitFor();

  // This time the windows are told nothing, so the save below still carries the old revision and
  // runs into the conflict.
  await renameElsewhere('Kraftzyklus', 'Theirs');
  await button(owner.page, 'Save').click();
  await button(owner.page, 'Keep my version').waitFor();
  await owner.pictures('studio-conflict');
  await button(owner.page, 'Keep my version').click();
  // Keeping one's own version overwrites nothing: the colleague's stays under its name, and the
  // local one becomes a copy.
  await button(owner.page, /^Theirs/).waitFor();
  await button(owner.page, /^Mine \(copy\)/).waitFor();

  await owner.server.goOffline();
  await button(owner.page, 'Save').click();
  await studio.getByText('1 change is waiting for the server.').waitFor();
  await owner.server.goOnline();
  // The waiting change may go out by itself once the server is back, and the button may vanish
  // before it is clicked. A missed click is therefore tolerated after one second, and the wait
  // below decides whether the change arrived.
  await button(owner.page, 'Send now')
    .dispatchEvent('click', {}, { timeout: 1000 })
    .catch(() => {});
  await button(owner.page, 'Mine (copy) Draft').waitFor();
  await studio.getByRole('tab', { name: 'References and rules' }).click();
  await owner.setLanguage('de');
  await owner.pictures('studio-rules');
  // Later tests look for English labels in the same workstation, so the language has to go back.
  await owner.setLanguage('en');
});

/** Changes a reference value of the client's only program, as a colleague. */
async function setReferenceElsewhere(clientId: unknown, label: string, value: number) {
  const device = await TestClient.signIn(owner.server, owner.server.account('trainer'));
  const [contract] = owner.server.database.find(
    'client_contracts',
    ({ client_id, status }) => client_id === clientId && status === 'active',
  );
  const path = `/api/v2/staff/clients/${contract?.id}/program-instances`;
  const [instance] = z
    .array(studioInstanceSchema)
    .parse((await device.send('GET', path)).body.instances);
  if (!instance) throw new Error('The client has no program');
  const { id, revision, source, reference_values } = instance;
  // Reference values are stored by key, not by label, so the label shown to users is translated
  // first.
  const key = source.references.find((reference) => reference.label === label)?.key;
  // The source goes back unchanged and the other values are copied along, so only the one
  // reference differs.
  await device.send('PUT', `${path}/${id}`, {
    ...{ operation_id: randomUUID(), instance_id: id, expected_revision: revision, source },
    reference_values: { ...reference_values, [String(key)]: value },
  });
}

it("accepts a rule's proposal from the client's workspace as it was offered", async () => {
  const { database } = owner.server;
  // The phase leads to the client: its `user_id` finds the profile whose full name opens the
  // panel.
  const [phase] = database.find('phases', ({ name }) => name === 'Aufbau');
  await owner.openClientPanel(
    String(database.get('profiles', phase?.user_id)?.full_name),
    'phases',
  );
  await button(owner.page, 'Open programme studio').click();
  // Only the start of the tab's label id is matched, because the rest of it varies with the tab.
  const studio = owner.page.locator('[aria-labelledby^="tab:program-studio:"]');
  await choose(combobox(studio, 'Assigned programmes'), /./);
  await button(owner.page, 'Accept').waitFor();
  await owner.pictures('studio-instance');
  const reference = studio.getByLabel('1RM Kniebeuge (kg)');
  await studio.getByText('from 80 kg to 85 kg').waitFor();
  await button(studio, 'Week 3').click();
  // The offer on screen is from 80 to 85 kg. Typing 93 makes it outdated, so accepting must not
  // write 85 but show a new offer, from 93 to 98 kg, and leave the field at 93.
  await reference.fill('93');
  await button(owner.page, 'Accept').click();
  await studio.getByText('from 93 kg to 98 kg').waitFor();
  expect(await reference.inputValue()).toBe('93');
  // The same happens when the value changes on the server: the next click on Accept brings the
  // offer from 100 to 105 kg instead of raising 93. Only the third click meets an offer that still
  // holds, and the field becomes 105.
  await setReferenceElsewhere(phase?.user_id, '1RM Kniebeuge', 100);
  await button(owner.page, 'Accept').click();
  await studio.getByText('from 100 kg to 105 kg').waitFor();
  await expect.poll(() => reference.inputValue()).toBe('100');
  await button(owner.page, 'Accept').click();
  await expect.poll(() => reference.inputValue()).toBe('105');
  // The week chosen before all these updates must still be the one on display.
  await studio.getByText('Week 3', { exact: true }).waitFor();
});
