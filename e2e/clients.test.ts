/*
 * Runs one application against one server of its own and follows a trainer, later the owner,
 * through the notes of a single client. The tests build on each other and need their order: the
 * note that arrives in the first is deleted offline in the second, and the trainer's sign-out
 * makes way for the owner. `main` is the window in use and `clientId` the client whose notes are
 * compared on the server.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { type RunningApplication, runApplication } from './support/running-application';
import { signInAs } from './support/sign-in';

let app: RunningApplication;
let main: Page;
let clientId: string;

beforeAll(async () => {
  app = await runApplication({ size: 'company' });
  main = await signInAs(app, 'trainer');
  const [client] = app.server.database.find('profiles', ({ first_name }) => first_name === 'Aylin');
  clientId = String(client?.id);
  await main.locator('[data-coach-tour="nav-clients"]').click();
  await main.getByRole('button', { name: /^Aylin Krämer/ }).click();
});
// `app` is still undefined if starting it failed, and the optional call keeps that first error
// from being joined by a second.
afterAll(() => app?.release());

const note = (text: string) => main.getByRole('article').filter({ hasText: text });
/**
 * Deleted notes may stay in the table with `deleted_at` set, so they are filtered out here. A
 * deletion then shows as a text missing from the list.
 */
const notesOnServer = () =>
  app.server.database
    .find('client_notes', (row) => row.user_id === clientId && !row.deleted_at)
    .map(({ content }) => content);

/**
 * Serves new and existing notes alike, since `fill` replaces whatever the box holds. The form has
 * to be open already.
 */
async function writeNote(text: string): Promise<void> {
  await main.getByRole('textbox', { name: 'Note' }).fill(text);
  await main.getByRole('button', { name: 'Save' }).click();
}

describe('a trainer with her clients', () => {
  it('sees what others write', async () => {
    await note('Klimmzüge').waitFor();
    const row = { id: crypto.randomUUID(), user_id: clientId, content: 'Written on the phone' };
    // Goes straight into the server's database, so the window has to learn of it without any
    // action on its side.
    app.server.database.write('client_notes', row);
    await note(row.content).waitFor();

    // Only the last name changes. Both the heading and the entry in the list have to follow.
    app.server.database.write('profiles', { id: clientId, last_name: 'Krämer-Nowak' });
    await main.getByRole('heading', { name: 'Aylin Krämer-Nowak' }).waitFor();
    await main.getByRole('button', { name: /^Aylin Krämer-Nowak/ }).waitFor();
  });

  it('works on without the server, which receives everything afterwards', async () => {
    await app.server.goOffline();
    await main.getByRole('button', { name: 'Add note' }).click();
    await writeNote('Added offline');
    await note('Added offline').waitFor();
    await note('Klimmzüge').getByRole('button', { name: 'Edit note' }).click();
    await writeNote('Schafft jetzt elf');
    await note('Schafft jetzt elf').waitFor();
    await note('Written on the phone').getByRole('button', { name: 'Delete note' }).click();
    await main.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
    await note('Written on the phone').waitFor({ state: 'detached' });
    // One note added, one edited and one deleted make three.
    await main.getByText('3 changes pending').waitFor();
    await main.evaluate("dispatchEvent(new Event('focus'))");
    await main.getByText('Offline', { exact: true }).waitFor();
    await app.picture(main, 'client-notes-offline');

    await app.server.goOnline();
    // Compares without regard to order or to other notes. The deletion needs a check of its own,
    // because this one would pass with the deleted note still there.
    await expect
      .poll(notesOnServer)
      .toEqual(expect.arrayContaining(['Added offline', 'Schafft jetzt elf']));
    await expect.poll(notesOnServer).not.toContain('Written on the phone');
    await main.getByText('pending').waitFor({ state: 'detached' });
  });

  it('needs no pointer, also where the list overlays the page of a narrow window', async () => {
    const { keyboard } = main;
    await main.setViewportSize({ width: 800, height: 600 });
    await main.getByRole('button', { name: 'Show or hide the list' }).press('Enter');
    await main.getByRole('switch', { name: 'Only mine' }).press('Space');
    // Filtering for visible matches lets the wait end once none is left on screen, even if a
    // hidden copy of the text remains.
    await main.getByText('Other clients').filter({ visible: true }).waitFor({ state: 'hidden' });
    // From the search box into the list, to its last entry, and open it. Choosing a client also
    // has to close the overlay.
    await main.getByRole('textbox', { name: 'Search' }).press('ArrowDown');
    await keyboard.press('End');
    await keyboard.press('Enter');
    await main.getByRole('complementary', { name: 'Clients' }).waitFor({ state: 'hidden' });
    // A person's way there. At once, Enter would count as the second press of the last.
    await keyboard.press('Tab');
    await main.getByRole('button', { name: 'Add note' }).press('Enter');
    await keyboard.type('Written by keyboard');
    await keyboard.press('Control+Enter');
    await note('Written by keyboard').waitFor();
    // Saving removes the form, and the focus has to land on the button that opened it.
    await expect.poll(() => main.evaluate('document.activeElement.textContent')).toBe('Add note');

    await main.setViewportSize({ width: 1280, height: 800 });
    // The keyboard steps opened the last client in the list. The next test compares notes by
    // `clientId`, so Aylin has to be open again.
    await main.getByRole('button', { name: /^Aylin/ }).click();
  });

  it('signs out with what she was writing saved', async () => {
    await main.getByRole('button', { name: 'Add note' }).click();
    await main.getByRole('textbox', { name: 'Note' }).fill('Still being typed');
    await app.picture(main, 'client-note-form-light');
    await main.getByRole('button', { name: /^Your account/ }).click();
    await main.getByRole('button', { name: 'Sign out' }).click();
    await app.window('sign-in');
    // Read once, without polling: the text has to be on the server by the time the sign-in window
    // is there.
    expect(notesOnServer()).toContain('Still being typed');
  });
});

it('saves what is being written before the window closes', async () => {
  main = await signInAs(app, 'owner');
  await main.locator('[data-coach-tour="nav-clients"]').click();
  // In capitals, so the search has to ignore case.
  await main.getByRole('textbox', { name: 'Search' }).fill('AYLIN');
  await main.getByRole('button', { name: /^Aylin/ }).click();
  await main.getByRole('button', { name: 'Add note' }).click();
  await main.getByRole('textbox', { name: 'Note' }).fill('Written at the last moment');
  // Set up before the window is closed, so that the event can't pass unheard.
  const closed = main.waitForEvent('close');
  const [window] = app.desktop.windows.all();
  await window?.close();
  await closed;
  // Polled, as the note may still be on its way after the window has gone.
  await expect.poll(notesOnServer).toContain('Written at the last moment');
});
