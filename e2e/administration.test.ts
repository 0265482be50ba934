/*
 * Takes the owner through the administration pages and compares the screen with the rows in the
 * demo server's database. The tests share one signed-in workstation and a few helpers for the tab
 * in front, the confirming dialog and the server's tables. Where a colleague or a client has to
 * act meanwhile, a test writes to the server directly and then waits for the open page to follow.
 * Changes travel between screen and server with a delay, so results are polled or waited for
 * before the next step relies on them.
 */
import { expect, it, onTestFinished } from 'vitest';
import { TestClient } from '../demo/testing/client';
import { button, choose, press } from './support/controls';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

/**
 * Looks inside the dialog because its button often has the same name as the one that opened it,
 * such as Archive or Revoke.
 */
const confirm = (name: string) => press(owner.page.getByRole('alertdialog'), name);
/**
 * Panels of other tabs can stay in the document, so the visible one is picked. The locator is
 * resolved at each use and therefore follows a change of tab.
 */
const shownPage = () => owner.page.locator('[role="tabpanel"]:visible');
/**
 * Reads the server's own rows, which shows that a change has left the screen and arrived.
 */
const onServer = (...query: Parameters<typeof owner.server.database.find>) =>
  owner.server.database.find(...query);

it('leads from a tile to the contracts without a trainer, and follows a new assignment', async () => {
  const overview = await owner.openTab({ type: 'admin-overview', title: 'Overview' });
  const tile = overview.getByRole('button', { name: /Clients without a trainer/ });
  await overview.getByRole('button', { name: /Open invitations 3/ }).waitFor();
  // Without the exact match, a 1 inside some longer text of the tile would do as well.
  await tile.getByText('1', { exact: true }).waitFor();
  await owner.pictures('admin-overview');

  await tile.click();
  // Two rows are the heading and the one contract the tile counted, so the last row is that
  // contract.
  await expect.poll(() => shownPage().getByRole('row').count()).toBe(2);
  await shownPage().getByRole('row').last().getByRole('button').click();
  await choose(shownPage().getByLabel('Add trainer'), 'Ruben Ostermann');
  await owner.page.locator('[data-tab-id="admin-overview"]').click();
  // The overview was open the whole time, so its count has to drop from 1 to 0 without being
  // loaded again by hand.
  await tile.getByText('0', { exact: true }).waitFor();

  await press(overview, /Contracts ending soon/);
  await press(shownPage(), 'Take on a client');
  const form = shownPage().getByRole('form');
  await choose(form.getByLabel('Client'), /Wiebke/);
  await form.getByLabel('Ruben Ostermann').check();
  await form.getByLabel('Title').fill('Neustart');
  await owner.pictures('admin-take-on');
  // Another filter arrives from the tile, and what was typed is still there.
  await owner.page.locator('[data-tab-id="admin-overview"]').click();
  await press(overview, /Clients without a trainer/);
  expect(await form.getByLabel('Title').inputValue()).toBe('Neustart');
  await press(form, 'Create contract');
  await owner.page.getByRole('tab', { name: 'Neustart' }).waitFor();

  await owner.page.locator('[data-tab-id="admin-overview"]').click();
  await press(overview, /Contracts ending soon/);
  // The list is reused with a new filter, and the pressed state shows that the tile's filter has
  // replaced the one from before.
  await shownPage()
    .getByRole('button', { name: /Ending soon/, pressed: true })
    .waitFor();
  // The index starts at zero, so this waits for a third row: the heading and at least two
  // contracts.
  await shownPage().getByRole('row').nth(2).waitFor();
});

it('counts nobody as invited who has joined meanwhile', async () => {
  const { server } = owner;
  const overview = await owner.openTab({ type: 'admin-overview', title: 'Overview' });
  await overview.getByRole('button', { name: /Open invitations 3/ }).waitFor();
  // Takes the first pending invitation. The guest below must use its address, because that is the
  // person who accepts it.
  const [invitation] = onServer('invitation_tokens', ({ status }) => status === 'pending');
  const guest = { email: String(invitation?.invited_email), password: 'a long password' };
  const { userId } = await server.people.create(guest);
  server.database.write('profiles', { id: userId, email: guest.email, full_name: 'Nele Arndt' });
  // The guest accepts through a session of their own. The owner's workstation takes no part, so
  // its count can go from 3 to 2 only by news from the server.
  const client = await TestClient.signIn(server, guest);
  await client.send('POST', '/api/v2/invitations/accept', { invitation_id: invitation?.id });
  await overview.getByRole('button', { name: /Open invitations 2/ }).waitFor();
});

it('begins the next page of a list at its top', async () => {
  const audit = await owner.openTab({ type: 'admin-audit', title: 'Audit trail' });
  const next = button(audit, 'Next');
  // Playwright scrolls a button into view before clicking it, so a long list has been moved down
  // by the time its page changes.
  await next.click();
  // Waits for the second page, as the position would otherwise be read while the first is still
  // shown.
  await audit.getByText(/^51–100 of/).waitFor();
  // Looks up the nearest scrolling container. If there were none, the result would be undefined,
  // and the comparison with 0 would fail.
  expect(await next.evaluate((each) => each.closest('.overflow-y-auto')?.scrollTop)).toBe(0);
});

it('archives the ticked contracts, and shows that in the audit trail', async () => {
  const list = await owner.openTab({
    type: 'admin-contracts',
    title: 'Contracts',
    params: { status: 'all' },
  });
  // A function rather than a list, so that polling reads the rows afresh at each try.
  const archived = () => onServer('client_contracts', ({ status }) => status === 'archived');
  // Counted before the click and relative to what is there, so the test does not depend on how
  // many contracts the demo data has archived.
  const count = archived().length + 2;
  // One that was renewed ahead of time is archived too, and active until its renewal begins.
  const chip = await list.getByRole('button', { name: /^Archived \d+$/ }).textContent();
  // Strips everything but the digits: a chip reading 'Archived 12' gives 12, and 14 is expected
  // once two more are archived.
  const listed = Number(chip?.replace(/\D/g, '')) + 2;
  // Indexes start at zero, so these are the second and fourth boxes with that label.
  for (const row of [1, 3]) await list.getByLabel('Select row').nth(row).check();
  await owner.pictures('admin-contracts');
  await press(list, 'Archive');
  await confirm('Archive');
  await list.getByRole('button', { name: `Archived ${listed}` }).waitFor();
  // The chip shows what the screen believes; this checks that both contracts were archived on the
  // server too.
  await expect.poll(archived).toHaveLength(count);

  const audit = await owner.openTab({ type: 'admin-audit', title: 'Audit trail' });
  await choose(audit.getByLabel('Changed by'), 'Katharina Lindner');
  await audit
    .getByRole('button', { name: /Changed Contract/ })
    .first()
    .click();
  await audit.getByRole('row', { name: /^Status .* Archived$/ }).waitFor();
  await owner.pictures('admin-audit');
});

it('archives a renewal before it begins, and leaves the contract before it as agreed', async () => {
  const client_id = owner.idOf('Felix');
  const contracts = () => onServer('client_contracts', (row) => row.client_id === client_id);
  // Remembered before renewing, so that the older contract can be told from its renewal later,
  // whatever order the rows come in.
  const id = String(contracts()[0]?.id);
  const page = await owner.openContract(id);
  await press(page, 'Renew');
  await press(page, 'Renew contract');
  // It opens, and would push itself before the list.
  await button(shownPage(), /^Renewed from/).waitFor();

  const list = await owner.openTab({ type: 'admin-contracts', title: 'Contracts' });
  await list.getByPlaceholder('Client or title').fill('Felix');
  await press(list, 'Start');
  // The typed filter takes a moment. Ticking the last row before just two are left could hit
  // another client's contract.
  await expect.poll(() => list.getByLabel('Select row').count()).toBe(2);
  // Relies on the renewal being last after the press on Start. Were it the other one, the statuses
  // below would come out swapped and the test would fail.
  await list.getByLabel('Select row').last().check();
  await press(list, 'Archive');
  await confirm('Archive');
  // Pairs 'is this the older contract' with its status, so [true, 'active'] says that the agreed
  // contract goes on. The comparison ignores the order of the pairs.
  const statuses = () => contracts().map((row) => [row.id === id, row.status]);
  await expect.poll(statuses).toEqual(
    expect.arrayContaining([
      [true, 'active'],
      [false, 'archived'],
    ]),
  );
  await owner.pictures('admin-contracts-taken-back');
  // The older contract keeps a trace of the renewal that was called off.
  await (await owner.openContract(id))
    .getByRole('button', { name: /^Renewal called off/ })
    .waitFor();
});

it('hides the logged values of a client who withdrew, in the open audit trail, until he shares them', async () => {
  const { database, companyId: company_id } = owner.server;
  const [id, user_id] = [owner.idOf('Katharina Lindner'), owner.idOf('Aylin')];
  // The entry holds a city beside a weight, so the test can see that just the health value is
  // hidden. The weights are odd enough not to turn up elsewhere on the page by chance.
  database.write('audit_log', {
    company_id,
    table_name: 'profiles',
    primary_key: { id: user_id },
    action: 'UPDATE',
    row_old: { city: 'Altona', weight_kg: 987.6 },
    row_new: { city: 'Ottensen', weight_kg: 986.5 },
    changed_by: id,
    changed_at: new Date().toISOString(),
  });
  // A date withdraws each of the client's consents, and null grants them again.
  const setConsents = (revoked_at: string | null) => {
    for (const consent of onServer('health_data_consent', (row) => row.user_id === user_id))
      database.write('health_data_consent', { id: consent.id, revoked_at });
  };
  const audit = await owner.openTab({ type: 'admin-audit', title: 'Audit trail' });
  await choose(audit.getByLabel('Kind of record'), 'Profile');
  await audit
    .getByRole('button', { name: /Changed Profile/ })
    .first()
    .click();
  // The weight is shown with a decimal comma, so 987.6 in the row reads 987,6 here.
  await audit.getByRole('row', { name: 'Weight 987,6 986,5' }).waitFor();

  setConsents(new Date().toISOString());
  // Nothing is reopened in between: the entry already on screen has to lose its values when the
  // consent goes.
  await audit.getByRole('row', { name: /^Weight Hidden: not shared at present/ }).waitFor();
  await owner.pictures('admin-audit-withheld');
  // The city's two values may stand on different lines, and [\s\S] matches line breaks where a dot
  // would not.
  expect(await audit.innerText()).toMatch(/Altona[\s\S]*Ottensen/);
  // Covers both weights, as the pattern fits 987, as well as 986, and looks at the text of the
  // whole page.
  expect(await audit.innerText()).not.toMatch(/98[67],/);

  // The values come back after consent, which shows that they were withheld and not removed from
  // the log.
  setConsents(null);
  await audit.getByRole('row', { name: 'Weight 987,6 986,5' }).waitFor();
});

it('invites a client with two trainers, warns of a similar address, and revokes', async () => {
  // Close to a known address without being the same, so the form asks a question and still lets
  // the invitation be created.
  const email = 'aylin.kraemer2@mail.exampel';
  const page = await owner.openTab({ type: 'admin-invitations', title: 'Invitations' });
  await press(page, 'Invite somebody');
  const form = page.getByRole('form');
  await form.getByLabel('E-mail address').fill(email);
  await form.getByText('Does this exist already?').waitFor();
  for (const name of ['Miriam Vogt', 'Emre Demir']) await form.getByLabel(name).check();
  await owner.pictures('admin-invitation-form');
  await press(form, 'Create invitation');
  const row = page.getByRole('row').filter({ hasText: email });
  await row.waitFor();
  // Read from the server for the trainers and for the numeric code, which the member list has to
  // show further down.
  const [invitation] = onServer(
    'invitation_tokens',
    ({ invited_email }) => invited_email === email,
  );
  // The comparison minds the order, so the trainers must be stored in the order in which they were
  // ticked.
  expect(invitation?.assigned_trainer_ids).toEqual([
    owner.idOf('Miriam Vogt'),
    owner.idOf('Emre Demir'),
  ]);
  await owner.pictures('admin-invitations');

  const members = await owner.openTab({ type: 'admin-members', title: 'Members' });
  await members.getByText(`Code ${invitation?.numeric_code}`).waitFor();
  await owner.page.getByRole('tab', { name: 'Invitations' }).click();
  await press(page, 'Invite somebody');
  // Capitals make no difference: the same address in upper case is recognised as invited.
  await form.getByLabel('E-mail address').fill(email.toUpperCase());
  await form.getByText('This address is invited already.').waitFor();
  // Leaves the form without a second invitation, so the row found by the address is still a single
  // one when it is revoked.
  await press(form, 'Cancel');
  await press(row, 'Revoke');
  await confirm('Revoke');
  await row.getByText('Revoked').waitFor();
});

it('files a trainer under the owner, and makes him a manager', async () => {
  const members = await owner.openTab({ type: 'admin-members', title: 'Members' });
  const id = owner.idOf('Ruben Ostermann');
  await choose(members.getByLabel('Supervisor of Ruben Ostermann'), /Katharina/);
  // Exactly one assignment is expected, so choosing a supervisor must not leave a second row for
  // the same trainer.
  await expect
    .poll(() => onServer('manager_trainer_assignments', ({ trainer_id }) => trainer_id === id))
    .toHaveLength(1);
  await owner.pictures('admin-members');
  await press(members.getByRole('listitem').filter({ hasText: 'ruben.ostermann@' }), 'Change role');
  await confirm('Change role');
  await members.getByRole('button', { name: 'Managers 3' }).waitFor();
  // Matching against a list of one also checks its length: the manager's role replaces the
  // trainer's and is not added beside it.
  await expect
    .poll(() => onServer('user_company_roles', ({ user_id }) => user_id === id))
    .toMatchObject([{ role: 'manager' }]);
});

it('creates, edits and deletes a group', async () => {
  const page = await owner.openTab({ type: 'admin-client-groups', title: 'Client groups' });
  const strength = page.getByRole('article', { name: 'Kraftaufbau' });
  await press(strength, 'Members');
  await press(strength, '+2 more');
  await strength.getByText('Uwe Kessler').waitFor();
  await press(page, 'New group');
  // Pressed with an empty name first, to see that the form complains and stays open for the next
  // steps.
  await press(page, 'Create group');
  await page.getByText('Give the group a name.').waitFor();
  // The spaces around the name are deliberate. The lookup below compares the exact name, so it
  // finds the group only if they were trimmed before storing.
  await page.getByLabel('Name', { exact: true }).fill(' Frühaufsteher ');
  await page.getByLabel('Nutrition').uncheck();
  await owner.pictures('admin-groups');
  await press(page, 'Create group');
  const card = page.getByRole('article', { name: 'Frühaufsteher' });
  const stored = () => onServer('client_groups', ({ name }) => name === 'Frühaufsteher');
  await expect.poll(stored).toMatchObject([{ feature_settings: { nutrition: false } }]);
  await press(card, 'Edit');
  // A colleague describes the group meanwhile.
  owner.server.database.write('client_groups', { id: stored()[0]?.id, description: 'Ab sechs' });
  // Waits until the colleague's text has reached this screen while the form is open. Saving
  // earlier would not test the case of a form that is older than its group.
  await card.getByText('Ab sechs').waitFor();
  await page.getByLabel('Abbreviation').fill('FA');
  await press(page, 'Save changes');
  // After saving, the keyboard focus goes back to the button that opened the form.
  await card.locator('button:focus', { hasText: 'Edit' }).waitFor();
  // Saving sends the new abbreviation without undoing the description, which the form did not know
  // when it was opened.
  await expect.poll(stored).toMatchObject([{ abbreviation: 'FA', description: 'Ab sechs' }]);
  // Saving an unchanged form must close it as well, although there is nothing to send.
  await press(card, 'Edit');
  await press(page, 'Save changes');
  await page.getByRole('form').waitFor({ state: 'detached' });
  await press(card, 'Delete');
  await confirm('Delete');
  await expect.poll(stored).toEqual([]);
});

it("keeps what is typed when a colleague changes the company, and saves the intake's part too", async () => {
  const page = await owner.openTab({ type: 'admin-company', title: 'Company settings' });
  // Typed before the colleague's change, so that the change meets a field with unsaved text.
  await page.getByLabel('Tax number').fill('22/333/44444');
  const [company] = onServer('companies');
  // One change hits a field nobody is editing, the other the one just typed in. The city is taken
  // over at once, while the tax number keeps 22/333/44444 and needs a decision.
  owner.server.database.write('companies', {
    id: company?.id,
    address_city: 'Kiel',
    tax_number: '1',
  });
  await expect.poll(() => page.getByLabel('City').inputValue()).toBe('Kiel');
  // Settles the clash in favour of the typed number, which the stored row has to show after
  // saving.
  await press(page, 'Replace it with mine');
  // An address without its scheme is refused twice: beside the field, and in a message that names
  // the field to be corrected.
  await page.getByLabel('Address of the legal notice').fill('nordhang.example');
  await page.getByText('Enter a full address').waitFor();
  await page.getByText('Check “Address of the legal notice” before saving').waitFor();
  await page.getByLabel('Address of the legal notice').fill('https://nordhang.example/impressum');
  await press(page, 'Save changes');
  await page.getByText('Saved', { exact: true }).waitFor();
  await expect
    .poll(() => onServer('companies'))
    .toMatchObject([{ address_city: 'Kiel', tax_number: '22/333/44444' }]);

  // The intake template has its own button for saving and is stored apart from the form above.
  // Applying it to clients is a further step that asks first.
  await page.getByLabel('Lock Habits').click();
  await press(page, 'Save template');
  await press(page, 'Apply to all clients');
  await confirm('Apply');
  await owner.page.getByText(/Applied to \d+ clients/).waitFor();
  await owner.pictures('admin-company-cards');

  const privacy = await owner.openTab({ type: 'admin-privacy', title: 'Privacy' });
  await privacy.getByRole('switch', { name: 'Allow client contacts' }).click();
  await press(privacy, 'Save changes');
  // Privacy is another page, but its switch ends up in the same company row.
  await expect.poll(() => onServer('companies')).toMatchObject([{ allow_client_contacts: false }]);
  await owner.pictures('admin-privacy');
});

it('lists the contract templates in the sidebar, and marks the one on screen', async () => {
  const templates = ['Jahresvertrag', 'Probemonat'].map((name) => ({
    id: crypto.randomUUID(),
    name,
  }));
  // What this call returns is run when the test ends, even if it fails.
  onTestFinished(
    owner.server.answers.set('GET /api/v2/staff/contract-templates', () => ({ templates })),
  );
  await owner.openTab({ type: 'admin-overview', title: 'Overview' });
  await press(owner.page, 'Contract templates');
  // The pattern covers both template names, so a mark left on the wrong one would show up as a
  // second text in the comparisons below.
  const marked = owner.page
    .locator('button[aria-current=true]', { hasText: /vertrag|monat/ })
    .filter({ visible: true });
  // A card has its name as a label only.
  await button(owner.page, 'Jahresvertrag').filter({ hasText: 'Jahresvertrag' }).click();
  await expect.poll(() => marked.allInnerTexts()).toEqual(['Jahresvertrag']);
  await owner.pictures('admin-contract-templates');

  await press(shownPage(), 'All templates');
  // The overview of templates shows no single one, so no mark may remain.
  await expect.poll(() => marked.count()).toBe(0);
  await press(shownPage(), 'Probemonat');
  await expect.poll(() => marked.allInnerTexts()).toEqual(['Probemonat']);
  expect(await shownPage().getByLabel('Name').inputValue()).toBe('Probemonat');
});

it('erases a deleted task for good', async () => {
  const { database } = owner.server;
  const [task] = onServer('tasks');
  const id = task?.id;
  const client_id = owner.idOf('Aylin');
  // Gives an existing task a known title and client, because the recycle bin's row is found by
  // both.
  database.write('tasks', { id, title: 'Call', client_id });
  const bin = await owner.openTab({ type: 'admin-recycle-bin', title: 'Recycle bin' });
  // Deleted while the bin is already open, so the row has to appear there by itself.
  database.delete('tasks', String(id));
  const row = bin.getByRole('row').filter({ hasText: 'Call · Aylin Krämer' });
  await press(row, 'Delete for good');
  await confirm('Delete for good');
  // A task in the bin still has its row, so this expects the row itself to be gone and not just
  // marked as deleted.
  await expect.poll(() => database.get('tasks', id)).toBeUndefined();
  await row.waitFor({ state: 'detached' });
});

it('saves the company and restores a template offline, but keeps an invitation in its form', async () => {
  const [template] = onServer('workout_templates');
  const bin = await owner.openTab({ type: 'admin-recycle-bin', title: 'Recycle bin' });
  owner.server.database.delete('workout_templates', String(template?.id));
  // The deletion has to arrive before the connection is cut, or there would be nothing in the bin
  // to restore.
  await bin.getByText(String(template?.name)).waitFor();
  await owner.pictures('admin-recycle-bin');
  // The log is first downloaded when somebody looks at it.
  const audit = await owner.openTab({ type: 'admin-audit', title: 'Audit trail' });
  await audit.getByRole('listitem').first().waitFor();
  await owner.page.locator('[data-tab-id="admin-recycle-bin"]').click();

  await owner.server.goOffline();
  await press(bin, 'Restore all');
  await confirm('Restore');
  // The bin empties without the server, so the restoring takes effect on this workstation first
  // and is sent later.
  await bin.getByText('The recycle bin is empty').waitFor();
  const company = await owner.openTab({ type: 'admin-company', title: 'Company settings' });
  await company.getByLabel('Phone', { exact: true }).fill('+49 40 555 0199');
  await press(company, 'Save changes');
  await company.getByText('Saved', { exact: true }).waitFor();
  await owner.pictures('admin-company');

  await owner.openTab({ type: 'admin-audit', title: 'Audit trail' });
  // Both are expected together: a notice that news is lacking, and the entries downloaded before
  // the connection went.
  await audit.getByText('The newest entries could not be fetched').waitFor();
  await audit.getByRole('listitem').first().waitFor();

  const invitations = await owner.openTab({ type: 'admin-invitations', title: 'Invitations' });
  await press(invitations, 'Invite somebody');
  await invitations.getByLabel('E-mail address').fill('neu@mail.example');
  await press(invitations, 'Create invitation');
  await owner.page
    .locator('[data-sonner-toast]')
    .getByText('The server cannot be reached')
    .first()
    .waitFor();
  // Unlike the company's phone number, an invitation is not kept for later. The address stays in
  // the form so that it can be sent again.
  expect(await invitations.getByLabel('E-mail address').inputValue()).toBe('neu@mail.example');

  await owner.server.goOnline();
  // Puts both waiting changes side by side. The restored template must have null here; a template
  // that is missing would give undefined and fail.
  const arrived = () => [
    onServer('companies')[0]?.phone,
    owner.server.database.get('workout_templates', template?.id)?.deleted_at,
  ];
  await expect.poll(arrived).toEqual(['+49 40 555 0199', null]);
});

it('finds pages of the console among the settings and the commands, in German', async () => {
  await owner.setLanguage('de');
  // Registered right after the switch, so English returns even if the test fails; the other tests
  // look for English labels.
  onTestFinished(() => owner.setLanguage('en'));
  const home = await owner.openTab({
    id: 'settings-overview',
    type: 'settings',
    title: 'Optionen',
  });
  await home.getByRole('button', { name: /Darstellung/ }).waitFor();
  await owner.pictures('settings-home');
  // The German word for roles leads to the page of members, so the search knows more than the
  // titles of pages.
  await home.getByRole('textbox').fill('rollen');
  await press(home, /Mitglieder/);
  await shownPage().getByRole('button', { name: 'Klienten ansehen' }).first().waitFor();
  await owner.pictures('admin-members-german');

  await owner.page.keyboard.press('Control+k');
  await owner.page.getByRole('dialog').getByRole('combobox').fill('vertrag');
  await owner.page.getByRole('option', { name: /^Verträge/ }).click();
  await shownPage().getByRole('button', { name: 'Klient aufnehmen' }).waitFor();
});

it('accepts the company agreement in its newest edition, and withdraws a permission', async () => {
  const page = await owner.openTab({ type: 'admin-privacy', title: 'Privacy' });
  const sleep = page.getByRole('listitem', { name: 'Sleep' });
  await press(sleep, 'Withdraw');
  await confirm('Withdraw');
  await sleep.getByText('Withdrawn', { exact: true }).waitFor();
  await owner.pictures('legal-personal');

  await page.getByText('For the company').click();
  const agreement = page.getByRole('listitem', { name: 'Data processing agreement' });
  // Fills in the agreement but stops short of accepting it, so that a new edition can come between
  // reading and signing.
  async function sign(edition: string): Promise<void> {
    await press(agreement, 'Read');
    await agreement.getByText(edition).waitFor();
    await agreement.getByLabel('Your full name').fill(' Katharina Lindner ');
    await agreement.getByLabel('I conclude this agreement').check();
    // The name and the first box are not enough; the button stays locked until the authority to
    // sign is confirmed too.
    expect(await agreement.getByRole('button', { name: 'Accept' }).isDisabled()).toBe(true);
    await agreement.getByLabel('I am authorised').check();
  }
  await sign('Edition 1');
  // Replaced after Edition 1 was filled in. Accepting must then fail, and the owner has to read
  // and confirm Edition 2 from the start.
  owner.server.legal.supersede('avv');
  await press(agreement, 'Accept');
  await page.getByText('replaced by a newer version').waitFor();
  await sign('Edition 2');
  await owner.pictures('legal-company');
  await press(agreement, 'Accept');
  await agreement.getByText('Accepted', { exact: true }).waitFor();
  await press(page, 'Evidence');
  await page.getByText(/^Accepted .* · Katharina Lindner$/).waitFor();
});
