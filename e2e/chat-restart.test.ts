/*
 * Checks that messages written offline survive a restart of the application and are sent
 * afterwards. It starts an application of its own, since it has to restart it, and calls the
 * bridge rather than the views. The same expectation is held against the restarted window and then
 * against the server.
 */
import { asRecord } from '@shared/core/guards';
import type { Page } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { restart } from './support/restart';
import { runApplication } from './support/running-application';
import { signInAs } from './support/sign-in';

const call = async (page: Page, member: string, ...args: unknown[]) =>
  asRecord(await page.evaluate(`desktopApi.${member}(...${JSON.stringify(args)})`)).data;

it('sends what was written offline after a restart, in order and as last edited', async () => {
  const app = await runApplication();
  onTestFinished(app.release);
  const { server, desktop } = app;
  const before = await signInAs(app, 'trainer');
  await before.getByRole('main').waitFor();
  // Going offline before the first sync is complete would test a half-filled store.
  await expect
    .poll(async () => asRecord(await call(before, 'getSyncStatus')).initialSyncComplete)
    .toBe(true);
  const { userId } = server.account('client');
  const { id } = asRecord(await call(before, 'chatCreateOrGetDirect', userId, true));
  const send = async (text: string) => asRecord(await call(before, 'chatSendMessage', id, text)).id;

  await server.goOffline();
  const ids = [await send('eins'), await send('zwei'), await send('drei')];
  await call(before, 'chatUpdateMessage', ids[0], 'Eins');
  await call(before, 'chatDeleteMessage', ids[1]);

  // The old page ends with the restart, so later calls need the new one.
  const after = await restart(desktop);
  const shown = () => call(after, 'chatGetMessages', id, { limit: 2 });
  // "eins" was edited to "Eins" and "zwei" deleted, which leaves two messages in the order of
  // writing.
  const both = (status: string) => ['Eins', 'drei'].map((content) => ({ content, status }));
  expect(await shown()).toMatchObject(both('sending'));

  await server.goOnline();
  await expect.poll(shown).toMatchObject(both('sent'));
  await expect
    .poll(() => server.database.find('chat_messages', (row) => ids.includes(row.id)))
    .toMatchObject(both('sent'));
});
