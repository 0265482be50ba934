/*
 * Checks the notices that the app's frame shows by itself or on a server change: a differing time
 * zone, a pending invitation and a refused change, along with the limit of an alert rule. Most
 * tests write a row or set a fault on the test server, answer the notice in the page and then look
 * at the result. They share one manager's session, so no step may end it.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { button } from './support/controls';
import { signedInAs } from './support/workstation';

const manager = signedInAs('manager');

const account = () => manager.server.account('manager');

it("asks before it replaces the profile's time zone", async () => {
  const { database } = manager.server;
  database.write('profiles', { id: account().userId, timezone: 'Asia/Tokyo' });
  const question = manager.page.getByRole('alertdialog').filter({ hasText: 'Asia/Tokyo' });
  await question.waitFor();
  await manager.pictures('shell-time-zone');
  await question.getByRole('button', { name: /^Update/ }).click();
  await question.waitFor({ state: 'detached' });
  // The new value is the zone the app itself runs in, so this expects the tests to run under
  // Europe/Berlin.
  await expect
    .poll(() => database.get('profiles', account().userId)?.timezone)
    .toBe('Europe/Berlin');
});

it('saves an alert rule within its limits', async () => {
  const rules = await manager.openTab({ type: 'settings', params: { section: 'alert-rules' } });
  const rule = rules.getByRole('form', { name: 'Focus metric not tracked' });
  await rule.getByRole('spinbutton').fill('30');
  await rule.getByRole('button', { name: 'Save' }).click();
  // 30 is above the limit, and the field is expected to fall back to 14 after saving.
  await expect.poll(() => rule.getByRole('spinbutton').inputValue()).toBe('14');
});

it('offers an open invitation until it is accepted', async () => {
  const { database } = manager.server;
  const [model] = database.find('invitation_tokens');
  // An existing invitation supplies the remaining columns. The new id makes this a separate row,
  // and the expiry lies 86,400,000 ms, or 24 hours, ahead.
  const { id } = database.write('invitation_tokens', {
    ...model,
    id: randomUUID(),
    invited_email: account().email,
    // A new role would end the session.
    invited_role: 'manager',
    invitation_message: 'Wir freuen uns auf dich.',
    status: 'sent',
    expires_at: new Date(Date.now() + 86_400_000).toISOString(),
  });
  // Loads the page anew, so that it asks for invitations with the new row in place.
  await manager.page.reload();
  const banner = manager.page.getByText('You have 1 pending invitation', { exact: true });
  await banner.waitFor();
  await manager.pictures('shell-invitation');
  await button(manager.page, 'Accept').click();
  await banner.waitFor({ state: 'detached' });
  expect(database.get('invitation_tokens', id)?.status).toBe('accepted');
});

it('offers the words that were refused in every window until they are put away, and names them to whoever signs out', async () => {
  const { faults, mutations } = manager.server;
  // The wait begins before the window is opened, otherwise its page event could pass unnoticed.
  const opening = manager.page.context().waitForEvent('page');
  await manager.page.evaluate("desktopApi.detachTab('own', 'settings', { section: 'profile' })");
  const second = await opening;
  await button(second, 'Sign out').waitFor();
  // While both are being driven, each believes that it has the focus.
  await second.evaluate("dispatchEvent(new Event('focus'))");
  // Both this fault and the refusal below apply to the next matching request, so they must be set
  // before the note is created.
  faults.next('POST /api/v1/sync/batch', { before: 1000 });
  mutations.next('client_notes', { code: 'validation_error', message: '' });
  const { mainSdkService } = await import('@main/services/sdk/main-sdk-service');
  const note = { user_id: manager.idOf('Aylin'), content: 'Knie' };
  // Created through the main side's own service, not through an editor, so the refusal belongs to
  // neither window.
  await mainSdkService.getOfflineRepo('client_notes').create(note);
  await button(second, 'Sign out').click();
  const refusal = /change could not be saved/;
  const question = second.getByRole('alertdialog');
  await question.getByText(refusal).waitFor();
  // Cancelling keeps the session, which the checks of the notice in both windows still need.
  await button(question, 'Cancel').click();
  const noticeIn = (page: Page) => page.getByRole('status').filter({ hasText: refusal });
  await noticeIn(manager.page).getByText('Knie').waitFor();
  // Closed in one window only; the next line expects it to vanish from the other as well.
  await button(noticeIn(second), 'Close').click();
  await noticeIn(manager.page).waitFor({ state: 'detached' });
  await second.close();
});
