/*
 * Takes one signed-in app through the events that can end or disturb a session: a failed start, a
 * session ended by the server, a switch of accounts, a crashed or hanging page, a quit and a start
 * without a server. The tests build on each other and need their order. The search after the quit
 * looks for words typed in earlier tests, and the last test starts a second app on the folder that
 * the first one left behind.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import { expect, it, onTestFinished, vi } from 'vitest';
import { QUESTION_ADDRESS } from '../src/main/platform/chromium/pages/question-page';
import { connectToWindows } from './support/connect-to-windows';
import { button, pressToClose } from './support/controls';
import { filesContaining } from './support/files-containing';
import { signedInAs } from './support/workstation';

const PUSH = 'POST /api/v1/sync/batch';

const user = signedInAs('trainer');

const isOnServer = (content: string) =>
  user.server.database.find('client_notes', (row) => row.content === content).length > 0;

/**
 * The question is a page of its own, so it is sought by its exact address among the open pages
 * instead of inside the user's page.
 */
async function question(): Promise<Page> {
  const context = user.page.context();
  const page = await vi.waitUntil(
    () => context.pages().find((each) => each.url() === QUESTION_ADDRESS),
    40_000,
  );
  await page.getByRole('alertdialog').waitFor();
  return page;
}

/**
 * Leaves the editor open without saving; unsentNote presses Save itself.
 */
async function draftNote(text: string): Promise<void> {
  await button(user.page, 'Add note').click();
  await user.page.getByRole('textbox', { name: 'Note' }).fill(text);
}

/** Saves a note that the server won't take until the result is called. */
async function unsentNote(text: string): Promise<() => void> {
  // Each push is answered with 503 until release is called. The note can therefore show up in the
  // list below while the server doesn't have it.
  const release = user.server.faults.always(PUSH, { answer: { status: 503 } });
  await user.openClientPanel('Aylin', 'notes');
  await draftNote(text);
  await button(user.page, 'Save').click();
  await user.page.getByRole('article').filter({ hasText: text }).waitFor();
  return release;
}

it('opens the tab of a notification that is clicked', async () => {
  const { server, app } = user;
  // The system's banner is out of a test's reach; its click is not.
  const show = vi.spyOn(app.desktop.notifications, 'show');
  await user.openTab({ type: 'client-list' });
  await expect
    .poll(
      () => {
        // Each poll writes a further notification under a new id, as one written before the
        // connection is up may not be announced. At 1.5 seconds apart that makes about 20 tries in
        // 30 seconds.
        server.database.write('notifications', {
          id: randomUUID(),
          company_id: server.companyId,
          recipient_id: server.account('trainer').userId,
          title: 'Aylin needs attention',
          is_read: false,
          action_url: `tab:client-detail?clientId=${user.idOf('Aylin')}`,
        });
        return show.mock.calls.length;
      },
      // Repeated until the realtime connection is up.
      { interval: 1500, timeout: 30_000 },
    )
    .toBeGreaterThan(0);
  // Calls the handler that the app handed over with the first banner, which should open the tab
  // named in action_url.
  show.mock.calls[0]?.[0].onClick?.();
  await user.page.getByRole('heading', { name: 'Aylin' }).waitFor();
});

it('says why a start has failed, and begins again', async () => {
  const { page } = user;
  const { sdkAuthService } = await import('../src/main/services/sdk/auth/sdk-auth-service');
  // The app's main side runs in the test's own process, so a spy on the imported service reaches
  // it. Each call throws until the spy is restored.
  const reading = vi.spyOn(sdkAuthService, 'isAuthenticated').mockImplementation(() => {
    throw new Error('disk I/O error');
  });
  await page.reload();
  await page.getByText('Check the rights of the folder and the disk.').waitFor();
  // Has to come before the click, or the second start would fail like the first.
  reading.mockRestore();
  await button(page, 'Try again').click();
  await page.getByRole('tablist').first().waitFor();
});

it('returns to the sign-in over open editors, says why, and sends the unsent later', async () => {
  const release = await unsentNote('Kept over a lost session');
  await draftNote('Still being typed');
  const newGroup = await user.openTab({ type: 'chat-create-group' });
  await newGroup.getByRole('textbox').first().fill('Not a group yet');
  const former = user.page;
  user.server.sessions.endAllOf(user.server.account('trainer').userId);
  // The sessions are ended first. Released earlier, the note could still be pushed under the valid
  // session, and the check that it isn't on the server would fail.
  release();
  // With void the expression yields undefined, so evaluate doesn't wait for a sync whose page is
  // about to close.
  await former.evaluate('void desktopApi.forceReinitSync()');
  const signIn = await user.app.window('sign-in');
  await signIn.getByRole('alert').filter({ hasText: 'Sitzung ist abgelaufen' }).waitFor();
  await user.app.picture(signIn, 'session-ended');
  await expect.poll(() => former.isClosed()).toBe(true);
  expect(isOnServer('Kept over a lost session')).toBe(false);

  await user.signIn(user.app, 'trainer');
  // The second text was never saved by a click. It arrives as well, so an open draft has to
  // outlive the closed window and the new sign-in.
  for (const text of ['Kept over a lost session', 'Still being typed'])
    await expect.poll(() => isOnServer(text)).toBe(true);
  await user.page.getByText('Not a group yet').waitFor();
});

it('warns of unsent work before a link switches accounts, and leaves nothing of the first', async () => {
  const { app, server } = user;
  const release = await unsentNote('Dropped by the switch');
  const former = user.page;
  // Somebody who can't see Aylin: an owner's own notifications may name her, and they are stored.
  const email = server.account('trainer').email.replace('@', '2@');
  server.codes.send(email);
  const query = new URLSearchParams({ email, code: server.codes.sentTo(email) ?? '' });
  const { handleAuthCallback } = await import('../src/main/session/sign-in-link');
  // Not awaited here: the switch waits for the answer to the question below, so awaiting it first
  // would block the test.
  const switched = handleAuthCallback(`quorvandel://auth/callback?${query}`);

  const box = await question();
  await box.getByText('1 noch nicht gesendete Änderung geht dabei verloren.').waitFor();
  await app.picture(box, 'session-switch');
  await pressToClose(box, 'Konto wechseln');
  await switched;
  // From here on the server would accept the note. That it still doesn't arrive shows that it was
  // dropped, not merely held back.
  release();
  await expect.poll(() => former.isClosed()).toBe(true);

  const next = await app.window('window');
  await next.getByRole('main').waitFor();
  // The second account must find neither the client's name nor the ids of the client and the
  // former user in the page's storage or title.
  const traces = ['Aylin', user.idOf('Aylin'), server.account('trainer').userId];
  const stored = await next.evaluate(
    'JSON.stringify([localStorage, sessionStorage, document.title])',
  );
  for (const trace of traces) expect(stored).not.toContain(trace);
  expect(await next.evaluate('desktopApi.getMutationQueueCount()')).toMatchObject({
    data: { total: 0 },
  });
  expect(isOnServer('Dropped by the switch')).toBe(false);
});

// Both commands go to the page through the DevTools protocol: one kills its renderer, the other
// keeps its thread busy with an endless loop.
it.each([
  ['crashes', 'Page.crash', undefined],
  ['hangs', 'Runtime.evaluate', { expression: 'for (;;);' }],
] as const)('offers to reload a page that %s', async (how, command, args) => {
  const { app } = user;
  const [window] = app.desktop.windows.all();
  // Listens before the page is brought down, so that the load after the click on reload can't be
  // missed.
  const reloaded = new Promise((resolve) => window?.page.on('loaded', resolve));
  const { browser, context } = await connectToWindows(app.desktop.app.userData);
  const [page] = context.pages();
  if (!page) throw new Error('No window is open');
  // Not awaited, because the endless loop never returns a result. The catch takes the rejection
  // that comes when the page or the connection goes away.
  void (await context.newCDPSession(page)).send(command, args).catch(() => undefined);

  const box = await question();
  await app.picture(box, `session-page-${how}`);
  await pressToClose(box, /^(Reload|Neu laden)$/);
  await reloaded;
  await browser.close();
  const showsShell = () => window?.page.evaluate(`document.querySelector('main') !== null`);
  await expect.poll(showsShell).toBe(true);
});

// The search runs after the quit, so it also covers what the app writes while closing.
it('leaves no name and no typed text in any file after the quit', async () => {
  const { app } = user.app.desktop;
  await app.quit();
  const traces = ['Aylin', 'Still being typed', 'Dropped by the switch'];
  const { email, password } = user.server.account('trainer');
  expect(filesContaining(app.userData, ...traces, email, password)).toEqual([]);
});

it('resumes the last session without a server', async () => {
  await user.server.goOffline();
  // Clears the module cache, so that the imports below create fresh module state instead of
  // reusing that of the app that has quit. They have to stay dynamic and below this line.
  vi.resetModules();
  const { createChromiumDesktop } = await import('../src/main/platform/chromium/chromium-desktop');
  const { startApplication } = await import('../src/main/application');
  const { setLogSink } = await import('../src/main/logger');
  setLogSink(() => {});
  const { appData } = user.app.desktop.app.paths;
  // The same appData folder as before, which is where the second app finds the stored session.
  const desktop = await createChromiumDesktop({ embedded: true, args: [], appData });
  onTestFinished(() => desktop.app.quit());
  await startApplication(desktop);
  const { browser, context } = await connectToWindows(desktop.app.userData);
  const page = await vi.waitUntil(() => context.pages()[0]);
  await page.getByRole('main').waitFor();
  await page.getByText('Offline').first().waitFor();
  // With the server offline, a first profile in the result can only come from data kept on this
  // machine.
  expect(await page.evaluate(`api.entity('profiles').getPage({})`)).toHaveProperty('data.items.0');
  await user.app.picture(page, 'session-resumed-offline');
  await browser.close();
});
