/*
 * Takes the German sign-in window through passwords, e-mail codes and their refusals, against a
 * test server that reveals the codes it has sent. One application and one page serve all the
 * tests, in order: each leaves the window on the sign-in form for the next, and the last signs in
 * for real, which replaces that window with the main one. Nothing can follow it on the same page.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type RunningApplication, runApplication } from './support/running-application';

let app: RunningApplication;
let page: Page;

beforeAll(async () => {
  app = await runApplication();
  page = await app.window('sign-in');
});
// The application is undefined when its start has failed; the optional call keeps that first error
// visible.
afterAll(() => app?.release());

/**
 * Filters by text, so an alert left from an earlier step doesn't end the wait.
 */
const says = (text: RegExp) => page.getByRole('alert').filter({ hasText: text }).waitFor();

it('matches the design, and refuses a wrong password with a helpful message', async () => {
  // Waits for the version to be shown, so that it is in the picture.
  await page.getByText(/^v\d/).waitFor();
  await app.picture(page, 'sign-in');
  await page.getByRole('tab', { name: 'Passwort' }).click();
  const form = page.getByRole('tabpanel', { name: 'Passwort' });
  await form.getByLabel('E-Mail').fill(app.server.account('trainer').email);
  await form.getByRole('textbox', { name: 'Passwort' }).fill('falsch');
  await form.getByRole('button', { name: 'Anmelden' }).click();
  await says(/E-Mail oder Passwort stimmt nicht/);
  await app.picture(page, 'sign-in-refused');

  // Uses the address still in the form from the refused attempt.
  await form.getByRole('button', { name: 'Passwort vergessen?' }).click();
  await page.getByRole('dialog').getByText('E-Mail zum Zurücksetzen gesendet!').waitFor();
  await app.picture(page, 'sign-in-reset');
  await page.getByRole('button', { name: 'OK' }).click();
});

it('leads to every control at a zoom of 200 %, which it shares with the other windows', async () => {
  // Half of 500 by 650, the size restored below: a zoom of 200 % leaves a page just this many CSS
  // pixels.
  const [width, height] = [250, 325];
  await page.setViewportSize({ width, height });
  for (const name of ['E-Mail-Code', 'Passwort']) {
    await page.getByRole('tab', { name }).click();
    await app.picture(page, `sign-in-zoomed-${name}`);
    const panel = page.getByRole('tabpanel', { name });
    for (const control of await panel.locator('input:visible, button:visible').all()) {
      await control.scrollIntoViewIfNeeded();
      // A control without a box gets -1, which fails the first check, so it can't pass unseen.
      const box = (await control.boundingBox()) ?? { x: -1, y: -1, width: 0, height: 0 };
      expect(Math.min(box.x, box.y)).toBeGreaterThanOrEqual(0);
      // For example, a button at x 20 that is 210 wide ends at 230 and fits into 250; at x 50 it
      // would end at 260 and fail.
      expect(box.x + box.width).toBeLessThanOrEqual(width);
      expect(box.y + box.height).toBeLessThanOrEqual(height);
    }
  }
  await page.setViewportSize({ width: 500, height: 650 });
  // The content is no taller than the window, so nothing scrolls at normal size.
  expect(await page.evaluate('document.documentElement.scrollHeight')).toBe(650);
});

it("shows its own message for a bad address, and starts over when the account isn't staff", async () => {
  const { email } = app.server.account('client');
  await page.getByRole('tab', { name: 'E-Mail-Code' }).click();
  const form = page.getByRole('tabpanel', { name: 'E-Mail-Code' });
  const send = form.getByRole('button', { name: 'Code senden' });
  await form.getByLabel('E-Mail').fill('nobody');
  await send.click();
  await says(/Bitte gib eine gültige E-Mail-Adresse ein/);

  await form.getByLabel('E-Mail').fill(email);
  await send.click();
  await form.getByRole('button', { name: 'Bestätigen' }).waitFor();
  // The code is the right one: the refusal comes from the kind of account, not from the code.
  await form.getByRole('textbox', { name: 'Code' }).fill(app.server.codes.sentTo(email) ?? '');
  await form.getByRole('button', { name: 'Bestätigen' }).click();
  await says(/App/);
  // A visible and enabled send button means that the form is back at its first step.
  expect(await send.isEnabled()).toBe(true);
  expect(await send.isVisible()).toBe(true);
  await app.picture(page, 'sign-in-no-staff');
});

it('sends a code once a person has passed the check, and signs in with it', async () => {
  const { email } = app.server.account('trainer');
  await page.getByRole('tab', { name: 'E-Mail-Code' }).click();
  const form = page.getByRole('tabpanel', { name: 'E-Mail-Code' });
  const send = page.getByRole('button', { name: 'Code senden' });
  const code = page.getByRole('textbox', { name: 'Code' });
  await form.getByLabel('E-Mail').fill(`mistyped-${email}`);
  await send.click();
  await code.waitFor();
  // The button carries the address that the code went to, and leads back to the field to correct
  // it.
  await form.getByRole('button', { name: `mistyped-${email} ändern` }).click();
  await form.getByLabel('E-Mail').fill(email);

  // The check is cancelled first, which must leave the form usable, and solved on the second try.
  Object.assign(app.server.captcha, { demand: 'next', page: 'cancel' });
  await send.click();
  await says(/Sicherheitsprüfung abgebrochen/);
  app.server.captcha.page = 'solve';
  await send.click();
  await code.waitFor();
  await app.picture(page, 'sign-in-code');

  // Asking again for the same address is now held back, yet the code field has to open, because
  // the code already sent still works further down.
  app.server.codes.resend.limit = 1;
  await form.getByRole('button', { name: `${email} ändern` }).click();
  await send.click();
  await says(/Dein Code ist schon unterwegs/);
  await code.fill('12');
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await says(/Bitte gib den 6-stelligen Code ein/);
  // The text also holds a date and a time, whose digits must not be taken for the code, and a
  // space inside the code itself. A dispatched paste event inserts nothing by itself, so '123456'
  // can come just from the page's own handling.
  await code.evaluate((field) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text', '31.12.2026 17:45\nDein Code: 123 456');
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData }));
  });
  expect(await code.inputValue()).toBe('123456');
  await code.fill('000000');
  await code.press('Enter');
  await says(/Der Code stimmt nicht/);
  // As a person does: without deleting the wrong one first.
  await page.keyboard.type(app.server.codes.sentTo(email) ?? '');
  await page.keyboard.press('Enter');
  const main = await app.window('window');
  await main.getByRole('main').waitFor();
  // The sign-in window has to be gone once the main one is there.
  expect(app.desktop.windows.all()).toHaveLength(1);
});
