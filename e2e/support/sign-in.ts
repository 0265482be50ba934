import type { Page } from 'playwright-core';
import type { RunningApplication } from './running-application';

/** Signs in with a password, as a person would; answers the main window. */
export async function signInAs(app: RunningApplication, role: string): Promise<Page> {
  const { email, password } = app.server.account(role);
  const page = await app.window('sign-in');
  await page.getByRole('tab', { name: 'Passwort' }).click();
  const form = page.getByRole('tabpanel', { name: 'Passwort' });
  await form.getByLabel('E-Mail').fill(email);
  await form.getByRole('textbox', { name: 'Passwort' }).fill(password);
  await form.getByRole('button', { name: 'Anmelden' }).click();
  return app.window('window');
}
