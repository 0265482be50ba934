/*
 * Fills in the password form of the sign-in page by its German labels, then waits for the main
 * window to show.
 */
import type { Page } from 'playwright-core';
import type { RunningApplication } from './running-application';

/** Signs in with a password, as a person would; returns the main window. */
export async function signInAs(app: RunningApplication, role: string): Promise<Page> {
  await enterPassword(await app.window('sign-in'), app.server.account(role));
  return app.window('window');
}

/**
 * Returns after the click without waiting for an outcome, so what follows is the caller's to
 * await.
 */
export async function enterPassword(
  page: Page,
  { email, password }: { readonly email: string; readonly password: string },
): Promise<void> {
  await page.getByRole('tab', { name: 'Passwort' }).click();
  const form = page.getByRole('tabpanel', { name: 'Passwort' });
  await form.getByLabel('E-Mail').fill(email);
  await form.getByRole('textbox', { name: 'Passwort' }).fill(password);
  await form.getByRole('button', { name: 'Anmelden' }).click();
}
