/*
 * Two end-to-end tests pass one stored state between them, and a run executes just one of the two.
 * With recording switched on, the application is driven through sign-in, a first sync and several
 * changes made offline, until work of the kinds in `WORK` is waiting; then it quits and its user
 * data is recorded together with the credentials. An ordinary run puts that record in place before
 * the application starts, keeps the server offline and expects the same texts, settings and
 * waiting work. A change to what is recorded therefore needs the matching change in the
 * expectations.
 */
import { randomUUID } from 'node:crypto';
import { PROGRAM_EXERCISE_IDS } from '@shared/programs/catalog/program-exercises';
import { sampleSource } from '@shared/programs/testing/sample-source';
import type { Page } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { startDemoServer } from '../demo/server';
import { ask, dataOf } from './support/bridge-calls';
import { provideDisplay } from './support/display';
import { setDateAhead } from './support/machine-clock';
import { openApplication } from './support/running-application';
import { signInAs } from './support/sign-in';
import { placeState, ReadableCredentials, recordedAt, recordState } from './support/stored-state';

/**
 * Any non-empty value switches recording on, so `RECORD_STORED_STATE=0` records as well.
 */
const isRecording = Boolean(process.env.RECORD_STORED_STATE);

/**
 * Both tests open the application after this returns, so the time zone and the server's address
 * are already set by then. Vitest runs these hooks in reverse: the application, registered later,
 * is released first, then the server closes, and the display goes last.
 */
async function startServer() {
  process.env.TZ = 'Europe/Berlin';
  onTestFinished(await provideDisplay());
  const server = await startDemoServer();
  onTestFinished(() => server.close());
  process.env.QUORVANDEL_API_URL = server.url;
  return server;
}

const waiting = async (page: Page) => (await dataOf(page, 'getMutationQueueCount')).bySource;

/** Of each kind of work that can wait here, something does. */
const WORK = {
  outbox: 1,
  unsent: 1,
  chat: 1,
  day_overrides: 7,
  program_adoptions: 1,
  program_drafts: 1,
  program_studio: 1,
};

it.skipIf(isRecording)('starts with what an installed version has stored', async () => {
  // By the real date, some of its work would have waited too long.
  setDateAhead(recordedAt() - Date.now());
  const server = await startServer();
  // Offline before the application opens, so that the waiting work cannot be sent and what the
  // window shows has to come from the stored state.
  await server.goOffline();
  const credentials = new ReadableCredentials();
  const prepare = (appData: string) => placeState(appData, credentials);
  const app = await openApplication(server, { credentials, prepare });
  onTestFinished(app.release);
  const page = await app.window('window');
  const client = page.getByRole('tabpanel');
  // The last text is the server's version of the knee note. The client's own version, "Knee:
  // squats again", waits unsent and shows up in the review dialog below.
  for (const text of ['Felix Seidel', 'Written offline', 'Knee: operation in May'])
    await client.getByText(text).first().waitFor();
  await page.locator('html[lang="en"].light').waitFor();
  expect(await waiting(page)).toMatchObject(WORK);
  await page.getByRole('button', { name: 'Review' }).click();
  await page.getByRole('dialog').getByText('Knee: squats again').first().waitFor();
});

/** For a release whose stored forms differ: `RECORD_STORED_STATE=1 npm test -- e2e/stored-state`. */
it.runIf(isRecording)('records what this version stores', async () => {
  setDateAhead(0);
  const server = await startServer();
  const { database } = server;
  // Written before anyone signs in, so that the first sync can already bring the exercises along.
  for (const [name, id] of Object.entries(PROGRAM_EXERCISE_IDS))
    database.write('exercises', { id, name });
  const credentials = new ReadableCredentials();
  const app = await openApplication(server, { credentials });
  onTestFinished(app.release);
  const page = await signInAs(app, 'trainer');
  await page.getByRole('main').waitFor();
  const isSynced = async () => (await dataOf(page, 'getSyncStatus')).initialSyncComplete;
  await expect.poll(isSynced).toBe(true);

  const { userId: clientId, name: title } = server.account('client');
  const tab = { id: `client-${clientId}`, type: 'client-detail', title, params: { clientId } };
  app.tellWindows('tab:open', tab);
  await page.getByRole('heading', { name: title }).waitFor();
  await page.evaluate("desktopApi.setLanguage('en')");
  await page.keyboard.press('Control+K');
  await page.keyboard.type('light theme');
  await page.keyboard.press('Enter');
  await page.locator('html[lang="en"].light').waitFor();

  const note = (content: string) => ({ id: randomUUID(), user_id: clientId, content });
  // The arguments travel as JSON inside the script's text: `write('create', knee)` runs
  // `create(...[{"id": …}])` in the page. They must survive JSON, which drops `undefined`.
  const write = (call: 'create' | 'update', ...args: unknown[]) =>
    page.evaluate(`api.entity('clientNotes').${call}(...${JSON.stringify(args)})`);
  const knee = note('Knee: no squats');
  await write('create', knee);
  // The note has to reach the server before the connection goes. Otherwise the edit below would
  // not meet a row that was changed on both sides.
  await expect.poll(async () => (await waiting(page)).outbox).toBe(0);
  await server.goOffline();
  await write('update', knee.id, { content: 'Knee: squats again' });
  database.write('client_notes', { id: knee.id, content: 'Knee: operation in May' });
  // Back online, the offline edit meets different content on the server and ends up as the one
  // `unsent` entry.
  await server.goOnline();
  await expect.poll(async () => (await waiting(page)).unsent, { timeout: 60_000 }).toBe(1);
  // Fetched while the server still answers, because the message sent offline below needs the
  // conversation's id.
  const conversation = await dataOf(page, 'chatCreateOrGetDirect', clientId, true);

  await server.goOffline();
  await write('create', note('Written offline'));
  await dataOf(page, 'chatSendMessage', conversation.id, 'Sent offline');
  const [contract] = database.find('client_contracts', (row) => row.client_id === clientId);
  const clientContractId = String(contract?.id);
  // Both ends count: 7 to 13 July are seven days, hence the 7 under `day_overrides`. The program
  // adopted below starts on the 14th, the day after.
  const week = { startDate: '2031-07-07', endDate: '2031-07-13', clientContractId };
  await ask(page, 'bulkSkipDays', { features: ['workout'], ...week });
  await dataOf(page, 'adoptProgram', clientContractId, {
    operation_id: randomUUID(),
    template_id: 'strength-foundation',
    content_version: 1,
    locale: 'de',
    adopted_at: new Date().toISOString(),
    start_date: '2031-07-14',
  });
  const editor = { actorId: server.account('trainer').userId, companyId: server.companyId };
  // Two sources with ids of their own: one is saved locally as a draft, the other is sent as a
  // save that has to wait for the server.
  const [draft, sent] = [sampleSource(randomUUID()), sampleSource(randomUUID())];
  await ask(page, 'programStudioSaveLocal', 'company', { source: draft, revision: 0 }, editor);
  const save = { operation_id: randomUUID(), source: sent, expected_revision: 0 };
  await ask(page, 'programStudioSave', 'company', save);
  expect(await waiting(page)).toMatchObject(WORK);
  // Quits before the folder is recorded, so that the application no longer writes to it meanwhile.
  await app.desktop.app.quit();
  recordState(app.desktop.app.userData, credentials);
});
