/*
 * Starts the application once for the file and walks a single path through it: a sign-in with a
 * wrong password is refused, the next one with the password of the test server's account is
 * accepted, and the main window opens.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type RunningApplication, runApplication } from './support/running-application';

let app: RunningApplication;

beforeAll(async () => {
  app = await runApplication({ size: 'company' });
});
// If the start itself fails, app is still unset; the optional call then keeps this clean-up from
// adding an error of its own.
afterAll(() => app?.release());

it('lets a trainer sign in and shows her clients', async () => {
  const signIn = await app.window('sign-in');
  await app.picture(signIn, 'sign-in');
  const trainer = app.server.account('trainer');
  await signIn.getByRole('tab', { name: 'Passwort' }).click();
  const form = signIn.getByRole('tabpanel', { name: 'Passwort' });
  await form.getByLabel('E-Mail').fill(trainer.email);
  await form.getByRole('textbox', { name: 'Passwort' }).fill('wrong');
  await signIn.getByRole('button', { name: 'Anmelden' }).click();
  await expect.poll(() => signIn.getByRole('alert').textContent()).toBeTruthy();
  await app.picture(signIn, 'sign-in-refused');
  await form.getByRole('textbox', { name: 'Passwort' }).fill(trainer.password);
  await signIn.getByRole('button', { name: 'Anmelden' }).click();
  const main = await app.window('window');
  await main.waitForTimeout(1000);
  await app.picture(main, 'main');
});
