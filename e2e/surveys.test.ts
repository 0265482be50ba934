/*
 * Drives the survey screens of the running application as an owner: building forms, taking on a
 * new client through an intake link, reading responses, and copying and archiving templates. Steps
 * go through the pages, while results are often read from the demo server's own database, which
 * gets them later and is therefore polled. Some tests write rows there themselves, to play a
 * client. All tests share one session, so tabs and surveys that one leaves behind are still there
 * for the next, and the server has to be online again when a test ends.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { elementsOf, parseFormSchema } from '@shared/surveys/form-schema';
import { expect, it, vi } from 'vitest';
import { dataOf } from './support/bridge-calls';
import { choose, press, shownTab } from './support/controls';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

/**
 * The tab's id defaults to its type, so each call leads back to the same tab. A `list` taken from
 * an earlier call stays usable, because a locator looks its element up anew at each use.
 */
const openList = () => owner.openTab({ type: 'survey-list', title: 'Surveys' });
/**
 * A client's copy bears the name of its template, so this can return both. Callers tell them apart
 * by `client_contract_id`.
 */
const onServer = (name: string) =>
  owner.server.database.find('surveys', (row) => row.name === name);

it('keeps a branching form that was built offline and closed at once', async () => {
  const list = await openList();
  await list.getByText('Bewegungscheck').waitFor();
  await owner.pictures('surveys-list');
  // From here until `goOnline` the form can be kept only on this machine.
  await owner.server.goOffline();
  await press(list, 'New survey');
  await list.getByLabel('Name', { exact: true }).fill('Knee check');
  await press(list, 'Create');

  const builder = shownTab(owner.page);
  for (const [type, title] of [
    ['Number', 'Age?'],
    ['Yes or no', 'Any pain?'],
    ['Long text', 'Where?'],
  ] as const) {
    // `fill` refuses to choose between several matches, so each round relies on one question
    // alone, the one just added, having its text box open.
    await press(builder, type);
    await builder.getByRole('textbox', { name: 'Question' }).fill(title);
  }
  // Applies to "Where?", the question added last: it is asked only after a yes to "Any pain?". The
  // preview at the end of this test checks both cases.
  await choose(builder.getByLabel('Pick an earlier answer'), 'Any pain? · Yes');
  // Handles follow the order of the cards, so `nth(1)` is "Any pain?". Dragged to the top, it
  // turns Age, Pain, Where into Pain, Age, Where.
  const handles = builder.getByRole('button', { name: 'Drag to reorder' });
  await handles.nth(1).hover();
  await owner.page.mouse.down();
  const top = await handles.first().boundingBox();
  // Moving in steps sends ten mouse events on the way, as a hand would, instead of a single jump.
  await owner.page.mouse.move(top?.x ?? 0, top?.y ?? 0, { steps: 10 });
  // The first card has made room.
  await expect
    .poll(() => builder.getByRole('listitem').first().getAttribute('style'))
    .toMatch(/translateY\([1-9]/);
  await owner.page.mouse.up();
  await builder.getByRole('listitem').first().getByText('Any pain?').waitFor();
  await owner.pictures('surveys-builder');
  await press(builder, 'Add page');
  await press(builder, 'Rating');
  await builder.getByRole('textbox', { name: 'Question' }).fill('How fit?');
  // The middle button closes the tab right after the last text was filled in, with no wait for it
  // to be saved. "How fit?" must reach the server all the same.
  await owner.page.getByRole('tab', { name: 'Knee check' }).click({ button: 'middle' });
  await list.getByText('Knee check').waitFor();

  await owner.server.goOnline();
  // One inner list for each page of the form. While the server has no such row there are no titles
  // to compare, and the poll goes on.
  const titles = () =>
    parseFormSchema(onServer('Knee check')[0]?.configuration)?.pages.map(({ elements }) =>
      elements.map(({ title }) => title),
    );
  await expect.poll(titles).toEqual([['Any pain?', 'Age?', 'Where?'], ['How fit?']]);

  await press(list, 'Knee check');
  await builder.getByText('Preview').click();
  await builder.getByRole('spinbutton', { name: 'Age?' }).waitFor();
  // A count does not wait. It means something only because "Age?" has appeared before, which shows
  // that the preview is drawn.
  expect(await builder.getByText('Where?').count()).toBe(0);
  await builder.getByRole('switch', { name: 'Any pain?' }).click();
  await builder.getByRole('textbox', { name: 'Where?' }).waitFor();
});

it('leads from the starter over a link and its submission to a new client', async () => {
  const { page, server } = owner;
  const dialog = page.getByRole('dialog');
  await dataOf(page, 'intakeUpdateSettings', { privacy_url: '' });
  const list = await openList();
  await press(list, 'Create intake link');
  await press(dialog, 'New intake form');
  await dialog.getByText('It is a draft').waitFor();
  await page.keyboard.press('Escape');
  await shownTab(owner.page).getByText('Publish this template').waitFor();
  await openList();
  await press(list.getByRole('row', { name: 'Intake form' }), 'Publish');
  // The list shows what this machine knows; the link needs a form that is active on the server.
  await expect.poll(() => onServer('Intake form')[0]?.is_active).toBe(true);

  await press(list, 'Create intake link');
  await press(dialog, /^Intake form/);
  await dialog.getByLabel('Name of the link').fill('Poster');
  await dialog.getByLabel('Limit of submissions').fill('1');
  await press(dialog, 'Create link');
  await dialog.getByText('needs the address of your company’s privacy policy').waitFor();
  await owner.pictures('surveys-link-refused');
  await press(dialog, 'Open company settings');
  await shownTab(owner.page)
    .getByLabel(/privacy policy/i)
    .fill('https://coaching.example/privacy');
  await press(shownTab(owner.page), 'Save changes');
  // Going back before this would try the link again while the settings may still be on their way.
  await shownTab(owner.page).getByText('Saved', { exact: true }).waitFor();
  await openList();
  // The dialog has outlived the visit to the settings with its entries: name and limit are not
  // filled in again.
  await press(dialog, 'Create link');

  const path = join(temporaryFolder(), 'poster.png');
  // Answers in place of the system's save dialog, so it must be set before the button is pressed.
  vi.spyOn(owner.app.desktop.dialogs, 'save').mockResolvedValue(path);
  await press(dialog, 'Save QR code');
  // A PNG holds its width as a big-endian number at byte 16, after the signature and the length
  // and type of its first chunk. While the file is missing the read throws, and the poll tries
  // again.
  await expect.poll(() => readFileSync(path).readUInt32BE(16)).toBe(1024);
  await owner.pictures('surveys-link');
  const linkId = (await dialog.getByText(/^https:/).innerText()).split('/').at(-1);
  await press(dialog, 'Done');

  await list.getByRole('button', { name: /^Intake inbox\s*5$/ }).waitFor();
  const answers = {
    anamnese_goals: '<b>Run</b> a marathon',
    anamnese_complaints: 'no',
    anamnese_height_cm: 183,
    anamnese_weight_kg: 81,
  };
  const person = {
    first_name: 'Jost',
    last_name: 'Wendt',
    email: 'jost@post.example',
    phone: '+49 151 2345678',
  };
  // Sent from the test itself and without any sign-in, as by a stranger who has only the link.
  const submit = () =>
    fetch(`${server.url}/api/v2/public/intake/${linkId}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ...person, answers }),
    });
  // The second request starts only when the first is answered. With a limit of 1, the first takes
  // the only place and the second finds no link, so the inbox grows from 5 to 6 and not to 7.
  expect([(await submit()).status, (await submit()).status]).toEqual([201, 404]);
  await press(list, /^Intake inbox\s*6$/);

  const inbox = shownTab(owner.page);
  await press(inbox, /^Jost Wendt/);
  // Found only if the tags are shown as text. Had they been taken as markup, they would be missing
  // from it.
  await inbox.getByText('<b>Run</b> a marathon').waitFor();
  expect(await inbox.getByText('Not asked').count()).toBe(1);
  await owner.pictures('surveys-inbox');
  await press(inbox, 'Adopt');
  await dialog.getByText('Trainers, contract and message').click();
  // In the language of the form, whatever the trainer's is.
  expect(await dialog.getByLabel('First message').inputValue()).toMatch(/^Hallo Jost/);
  await owner.pictures('surveys-adopt');
  await press(dialog, 'Take on client');
  // The two numbers among the answers, 183 cm and 81 kg, which the profile shows further down.
  await dialog.getByText('2 measurements were recorded.').waitFor();
  await press(dialog, 'Open client');
  await shownTab(owner.page).getByRole('heading', { name: 'Jost Wendt' }).waitFor();
  const profile = await owner.openClientPanel('Jost', 'information');
  await profile.getByText(/183/).waitFor();
  await profile.getByText(/81(,0)? kg/).waitFor();
  await press(await owner.openClientPanel('Jost', 'surveys'), 'View responses');
  await shownTab(owner.page).getByText('183', { exact: true }).waitFor();

  await server.goOffline();
  await owner.openTab({ type: 'intake-inbox', title: 'Intake inbox' });
  await press(inbox, 'Rejected');
  await inbox.getByText('The server cannot be reached').first().waitFor();
  // An inbox that could not be loaded must not pass for an empty one.
  expect(await inbox.getByText('No submissions').count()).toBe(0);
  await server.goOnline();
});

it('assigns a template, and steps back through what a client changed', async () => {
  const user_id = owner.idOf('Aylin');
  const { database } = owner.server;
  // Supplies survey, company and metadata for the new rows, so that they count as answers to the
  // same form.
  const [known] = database.find(
    'survey_responses',
    (row) => row.user_id === user_id && JSON.stringify(row.metadata).includes('wish'),
  );
  if (!known) throw new Error('The demo has no response to the current check-in');
  const { survey_id, company_id, metadata } = known;
  for (const [index, wish] of ['More time for mobility', 'More time for technique'].entries()) {
    // Two days ahead for index 0 and nine for index 1, so the second is the newer one.
    const submitted_at = new Date(Date.now() + (index * 7 + 2) * 86_400_000).toISOString();
    const { id } = database.write('survey_responses', {
      survey_id,
      company_id,
      user_id,
      metadata,
      submitted_at,
      answers: { mood: 'good', weight: 64 - index, wish },
    });
    // The newest that is here when the answers are opened is the one that is unfolded.
    await expect
      .poll(() => owner.page.evaluate(`api.entity('surveyResponses').get('${id}')`))
      .toMatchObject({ data: { id } });
  }
  const panel = await owner.openClientPanel('Aylin', 'surveys');
  await press(panel, 'Assign survey');
  await press(panel, /^Startfragebogen/);
  await owner.pictures('surveys-assign');
  await press(panel, 'Assign');
  const copy = () => onServer('Startfragebogen').find((row) => row.client_contract_id);
  await expect.poll(copy).toMatchObject({ is_active: true, survey_type: 'onboarding' });

  const weekly = panel.getByRole('listitem').filter({ hasText: 'Wochenrückblick' });
  await press(weekly, 'Edit survey');
  await owner.page.getByRole('tab', { name: 'Aylin Krämer · Wochenrückblick' }).waitFor();
  await owner.openClientPanel('Aylin', 'surveys');
  await press(weekly, 'View responses');
  const responses = shownTab(owner.page);
  // From the first response to the second, weight goes from 64 to 63 and the wish changes, while
  // the mood stays: 2 of 3.
  await responses
    .getByRole('listitem')
    .first()
    .getByRole('button', { name: /3 answers 2 of 3 changed/, expanded: true })
    .waitFor();
  await responses.getByText('2 of 3 answers changed').waitFor();
  // Only the words that differ are marked; "More time for" is common to both wishes.
  expect(await responses.locator('del, ins').allInnerTexts()).toEqual(['mobility', 'technique']);
  await owner.pictures('surveys-responses');
  await press(responses, 'Previous submission');
  await responses
    .getByRole('listitem')
    .nth(1)
    .getByRole('button', { name: 'Next submission' })
    .waitFor();
});

it('opens the file of an answer as what it is', async () => {
  const { database } = owner.server;
  const [survey] = onServer('Bewegungscheck').filter((row) => row.client_contract_id);
  const [response] = database.find('survey_responses', (row) => row.survey_id === survey?.id);
  const guide = elementsOf(parseFormSchema(survey?.configuration)).find(
    ({ name }) => name === 'guide',
  );
  // The media item of the form's own guide lends its address, which has no file extension.
  const url = `${owner.server.url}/api/v1/media/${guide?.metadata?.content?.mediaItemId}`;
  database.write('survey_responses', {
    ...response,
    answers: { video: [{ url, filename: 'Findings.PDF' }] },
  });
  // Keeps the file from really being opened, and records the path that was passed.
  const opened = vi.spyOn(owner.app.desktop.outside, 'openFile').mockResolvedValue(null);
  const params = { surveyId: String(survey?.id), responseId: String(response?.id) };
  const responses = await owner.openTab({ type: 'survey-responses', params });
  await press(responses.getByText('Findings.PDF').locator('..'), /^Open/);
  // The ending comes from the name "Findings.PDF", in lower case.
  await expect.poll(() => opened.mock.lastCall?.[0]).toMatch(/\.pdf$/);
});

it('copies a template with what was typed last in another window', async () => {
  const { page } = owner;
  const [survey] = onServer('Wochenrückblick');
  const params = { surveyId: String(survey?.id) };
  await owner.openTab({ id: 'popped-out', type: 'survey-builder', title: 'Weekly', params });
  // Without `exact`, the tab "Aylin Krämer · Wochenrückblick" of an earlier test would match too.
  await page.getByRole('tab', { name: 'Wochenrückblick', exact: true }).click({ button: 'right' });
  // Waits from before the click, since a window that opens at once would otherwise be missed.
  const opened = page.context().waitForEvent('page');
  await page.getByRole('menuitem', { name: 'Open in a new window' }).click();
  const builder = await opened;
  const row = (await openList()).getByRole('row', { name: 'Wochenrückblick' });
  await builder.getByRole('textbox', { name: 'Introduction' }).fill('Typed last');
  // Which the user's turn to the other window causes.
  await builder.evaluate(() => window.dispatchEvent(new Event('blur')));
  await press(row, 'Duplicate');
  await expect
    .poll(() => onServer('Wochenrückblick (Copy)').map((copy) => copy.configuration))
    .toMatchObject([{ description: 'Typed last' }]);
});

it('archives a template, which can then only be duplicated', async () => {
  const list = await openList();
  const row = list.getByRole('row', { name: 'Zufriedenheit nach drei Monaten' });
  await press(row, 'Delete');
  await press(owner.page.getByRole('alertdialog'), 'Delete');
  await row.waitFor({ state: 'detached' });
  // The same `row` now finds the template again, among the archived ones.
  await choose(list.getByLabel('Status'), 'Archived');
  await list.getByText('Startfragebogen (alt)').waitFor();
  expect(await row.getByRole('button', { name: 'Publish' }).isDisabled()).toBe(true);
  await press(row, 'View responses');
  await shownTab(owner.page)
    .getByRole('heading', { name: 'Zufriedenheit nach drei Monaten' })
    .waitFor();
  await openList();
  await press(row, 'Duplicate');
  // A copy starts as a draft, even that of an archived template.
  await choose(list.getByLabel('Status'), 'Draft');
  await list.getByText('Zufriedenheit nach drei Monaten (Copy)').waitFor();
});
