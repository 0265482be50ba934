/*
 * Drives the main window of one running application as a signed-in trainer, against a test server
 * whose database the tests read and write directly. The tests share that one session and run in
 * order: the tab bar one of them leaves behind is what the next expects, so a test run alone or
 * moved elsewhere meets other tabs. Input goes through the real keyboard and mouse, and results
 * are polled from the tab bar, the page or the server's rows. Tests that change the shared state,
 * such as the window size or an open draft, put it back before they end.
 */
import type { JSHandle, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { button, pressToClose } from './support/controls';
import { WINDOW_SIZE } from './support/running-application';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

/**
 * A string name matches any part of the accessible name, so 'Aylin' finds the tab both as 'Aylin
 * Krämer' and after the rename to 'Aylin Nowak'.
 */
const tab = (name: string) =>
  trainer.page.getByRole('tablist', { name: 'Open tabs' }).getByRole('tab', { name });
/**
 * Keys go to whatever has the focus in the main window; a popped-out window needs its own
 * keyboard.
 */
const press = (keys: string) => trainer.page.keyboard.press(keys);
/** The tab bar as text, with the active tab in brackets. */
const tabs = () =>
  trainer.page
    .locator('[data-tab-id]')
    .evaluateAll((all) =>
      all
        .map(({ ariaLabel, ariaSelected }) =>
          ariaSelected === 'true' ? `[${ariaLabel}]` : ariaLabel,
        )
        .join(', '),
    );
/**
 * Asks for exactly one row, so a draft that was saved twice fails as well as one that was lost.
 */
const isOnServer = (content: string) =>
  trainer.server.database.find('client_notes', (row) => row.content === content).length === 1;

/**
 * Leaves the text unsaved in the field. The default page is read at each call, and a popped-out
 * window is passed in instead.
 */
async function draftNote(text: string, page = trainer.page): Promise<void> {
  await button(page, 'Add note').click();
  await page.getByRole('textbox', { name: 'Note' }).fill(text);
}

/**
 * Grabs the tab 40 px right and 18 px down from its corner, and moves in 8 steps so that the page
 * sees a drag and not a single jump. beforeDrop runs while the button is still down, for checks of
 * what shows only during the drag.
 */
async function drag(name: string, right: number, down: number, beforeDrop = async () => {}) {
  const { mouse } = trainer.page;
  const { x = 0, y = 0 } = (await tab(name).boundingBox()) ?? {};
  await mouse.move(x + 40, y + 18);
  await mouse.down();
  await mouse.move(x + 40 + right, y + 18 + down, { steps: 8 });
  await beforeDrop();
  await mouse.up();
}

/**
 * Recognises the window by its address, since it is one more page in the same browser context. The
 * poll fails the test when none appears; the fallback at the end serves the return type.
 */
async function poppedOut(): Promise<Page> {
  const find = () =>
    trainer.page
      .context()
      .pages()
      .find((page) => page.url().includes('#/detached'));
  await expect.poll(find).toBeDefined();
  return find() ?? trainer.page;
}

it('is operated by keyboard', async () => {
  await trainer.pictures('shell-empty');
  await button(trainer.page, 'Messages').click();
  await button(trainer.page, 'Library').click();
  await trainer.openClient('Aylin');
  // Starts from the last tab being active, so the first step shows the wrap from the end to the
  // start, and the last one the wrap back from Messages to Aylin Krämer.
  for (const [keys, expected] of [
    ['Control+Tab', '[Messages], Library, Aylin Krämer'],
    ['Alt+ArrowRight', 'Messages, [Library], Aylin Krämer'],
    ['Alt+ArrowLeft', '[Messages], Library, Aylin Krämer'],
    ['Control+Shift+Tab', 'Messages, Library, [Aylin Krämer]'],
  ] as const) {
    await press(keys);
    await expect.poll(tabs).toBe(expected);
  }
  const panels = [
    ['Control+b', trainer.page.getByRole('complementary', { name: 'Clients' })],
    ['Control+j', trainer.page.getByRole('region', { name: 'Output' })],
    ['Control+Shift+b', trainer.page.getByRole('complementary', { name: 'AI' })],
  ] as const;
  for (const [keys, panel] of panels) {
    // Compares with the state before the key, so the loop holds whether a panel starts open or
    // closed.
    const wasVisible = await panel.isVisible();
    await press(keys);
    await expect.poll(() => panel.isVisible()).toBe(!wasVisible);
  }
  // Takes back the toggle of the client list for the picture; the other two follow after it, so
  // that the panels end as they began.
  await press('Control+b');
  await trainer.pictures('shell-panels');
  await press('Control+j');
  await press('Control+Shift+b');

  // The text is typed, not filled in, which gives the field keystrokes to undo.
  await draftNote('');
  await trainer.page.keyboard.type('Typed');
  const note = trainer.page.getByRole('textbox', { name: 'Note' });
  // Undo is pressed in whatever Control+k opens, then in the search of another tab, then in the
  // search of this one. None of these may reach the note, which has to read 'Typed' until undo is
  // pressed in the note itself.
  for (const keys of ['Control+k', 'Control+z', 'Escape', 'Control+Tab']) await press(keys);
  await trainer.page.getByLabel('Search messages').click();
  for (const keys of ['Control+z', 'Control+Shift+Tab']) await press(keys);
  // Without exact, 'Search' would match longer names too, such as 'Search messages'.
  await trainer.page.getByRole('textbox', { name: 'Search', exact: true }).click();
  await press('Control+z');
  expect(await note.inputValue()).toBe('Typed');
  await note.click();
  await press('Control+z');
  expect(await note.inputValue()).not.toBe('Typed');
  // Drops the draft, so that the next tests find no open note.
  await button(trainer.page, 'Cancel').click();
});

it('lets go of what closed tabs have shown', async () => {
  const types = ['help', 'client-list', 'exercise-library', 'settings'] as const;
  const pages: JSHandle<WeakRef<Element>>[] = [];
  for (const type of types) {
    const page = await trainer.openTab({ type });
    // The handle points at a WeakRef that lives in the page. A handle to the element itself would
    // keep it in memory and spoil the count.
    pages.push(await page.evaluateHandle((element) => new WeakRef<Element>(element)));
  }
  // Control+w closes the active tab, so the order is the reverse of opening; waiting for each tab
  // to go keeps the next key press from coming too early.
  for (const type of types.toReversed()) {
    await press('Control+w');
    await trainer.page.locator(`[data-tab-id="${type}"]`).waitFor({ state: 'detached' });
  }
  const devTools = await trainer.page.context().newCDPSession(trainer.page);
  const kept = async () => {
    // Forces a collection at each poll. Without it, elements that nothing holds could still be
    // there and count as kept.
    await devTools.send('HeapProfiler.collectGarbage');
    const isKept = pages.map((page) => page.evaluate((element) => Boolean(element.deref())));
    return (await Promise.all(isKept)).filter(Boolean).length;
  };
  // The browser remembers where the focus was last.
  await expect.poll(kept).toBeLessThanOrEqual(1);
});

it('types into the list that covers a narrow page, and then into the page again', async () => {
  const { page } = trainer;
  // At this width the client list lies over the page, so opening and leaving it has to move the
  // focus there and back.
  await page.setViewportSize({ width: 853, height: 600 });
  await draftNote('Before');
  const note = page.getByRole('textbox', { name: 'Note' });
  const clients = page.getByRole('complementary', { name: 'Clients' });
  // Each round leaves the list in another way and then types '!' without clicking anywhere. It
  // lands in the note only if the focus has returned, so three rounds turn 'Before' into
  // 'Before!!!'.
  for (const leave of ['Control+b', 'Escape', 'a press on the page']) {
    await press('Control+b');
    await page.keyboard.type('Clara');
    expect(await clients.getByRole('textbox').inputValue()).toBe('Clara');
    // Forty presses are meant to go round the list more than once; the focus must still be inside
    // it, not on the covered page.
    for (const _ of Array(40)) await press('Tab');
    expect(await clients.locator(':focus').count()).toBe(1);
    // The lower-case 'a' picks out the one entry that is no key. The point lies near the right
    // edge of the 853 px, beside the list.
    if (leave.startsWith('a')) await page.mouse.click(820, 400);
    else await press(leave);
    await clients.waitFor({ state: 'hidden' });
    await page.keyboard.type('!');
    // Opens the list once more to empty its search; otherwise the next round would add to 'Clara'
    // and its exact comparison would fail.
    await press('Control+b');
    await clients.getByRole('textbox').fill('');
    await press('Control+b');
  }
  expect(await note.inputValue()).toBe('Before!!!');
  await press('Control+Shift+b');
  expect(await page.getByRole('complementary', { name: 'AI' }).locator(':focus').count()).toBe(1);
  await press('Escape');
  await button(page, 'Cancel').click();
  // The page is shared, so later tests and their pictures depend on the usual size.
  await page.setViewportSize(WINDOW_SIZE);
});

it('keeps order, pins and the width of the sidebar over a reload', async () => {
  // Ten pixels down keeps the pointer near the bar, so this reorders the tabs and opens no window.
  // Dragging Library past Aylin leaves Aylin active.
  await drag('Library', 150, 10);
  await expect.poll(tabs).toBe('Messages, [Aylin Krämer], Library');
  await tab('Messages').click({ button: 'right' });
  await trainer.pictures('shell-tab-menu');
  await trainer.page.getByRole('menuitem', { name: 'Pin' }).click();
  await trainer.page.getByRole('separator', { name: 'Resize: Clients' }).hover();
  await trainer.page.mouse.down();
  await trainer.page.mouse.move(371, 400);
  await trainer.page.mouse.up();

  await trainer.page.reload();
  // The tab bar is read just once below, so this wait for the pin makes sure that it has been
  // restored.
  await tab('Messages').getByRole('img', { name: 'Pinned' }).waitFor();
  expect(await tabs()).toBe('Messages, [Aylin Krämer], Library');
  const sidebar = await trainer.page.getByRole('complementary', { name: 'Clients' }).boundingBox();
  // A precision of -1 allows a difference of less than 5 px, so 296 or 304 would pass and 306
  // would not.
  expect(sidebar?.width).toBeCloseTo(300, -1);
});

it('saves a draft when its tab closes, and keeps one that is refused', async () => {
  // With 5001 characters the server side of saving refuses the note, so closing the tab has to ask
  // instead of losing the text.
  await draftNote('x'.repeat(5001));
  await tab('Aylin').getByRole('img', { name: 'Unsaved changes' }).waitFor();
  await press('Control+w');
  const question = trainer.page.getByRole('alertdialog', { name: 'Unsaved changes' });
  await question.getByRole('button', { name: 'Copy' }).click();
  // The button changes its name once it has copied, hence a second lookup.
  await question.getByRole('button', { name: 'Copied' }).waitFor();
  await trainer.pictures('shell-unsaved-draft');
  // Leaves the question without an answer: the tab and its draft stay open for the sign-out below.
  await press('Escape');

  // It also stops a sign-out, which leads back to the field.
  await trainer.page.getByRole('button', { name: /^Your account/ }).click();
  await button(trainer.page, 'Sign out').click();
  // The focus inside the text area shows that the stopped sign-out has led back to the draft.
  await trainer.page.locator('textarea:focus').waitFor();
  await trainer.page.getByText('Not everything is saved yet.').waitFor();
  // A middle click closes the profile tab that the account button has opened, and the client comes
  // to the front again.
  await tab('Profile').click({ button: 'middle' });

  // Replaces the long text with one that can be saved, so the same key now closes the tab without
  // a question.
  await trainer.page.getByRole('textbox', { name: 'Note' }).fill('Saved by closing');
  await press('Control+w');
  await expect.poll(tabs).toBe('Messages, [Library]');
  await expect.poll(() => isOnServer('Saved by closing')).toBe(true);
});

it('takes a tab into a window of its own and back, and loses no draft either way', async () => {
  await trainer.openClient('Aylin');
  await draftNote('Saved by popping out');
  // Eighty pixels down takes the tab out of the bar. The hint appears before the button is
  // released, so it is awaited in between.
  await drag('Aylin', 0, 80, () => trainer.page.getByText('Release to open').waitFor());
  const window = await poppedOut();
  // The note appears as an article and no longer as a field, so popping out has saved it.
  await window.getByRole('article').filter({ hasText: 'Saved by popping out' }).waitFor();
  await expect.poll(tabs).toBe('Messages, [Library]');
  expect(await window.title()).toBe('Aylin Krämer - Quorvandel');
  await trainer.pictures('shell-popped-out', window);

  // Changes the name behind the application's back; the popped-out window has to follow by itself.
  // Later tests expect the new name in the tab bar.
  trainer.server.database.write('profiles', { id: trainer.idOf('Aylin'), last_name: 'Nowak' });
  await window.getByRole('heading', { name: 'Aylin Nowak' }).waitFor();
  await draftNote('Saved by closing the window', window);
  // The window may be gone before the keys are up again.
  await window.keyboard.press('Control+w').catch(() => {});
  // Closing the window returns its tab to the end of the bar and makes it active.
  await expect.poll(tabs).toBe('Messages, Library, [Aylin Nowak]');
  await expect.poll(() => isOnServer('Saved by closing the window')).toBe(true);
});

it('closes a popped-out window whose page is done, and shows the result in the main one', async () => {
  await trainer.openTab({ type: 'chat-create-group', title: 'New group' });
  const window = await trainer.popOut('New group');
  await window.getByRole('textbox').first().fill('Early birds');
  await window.getByText('Aylin').first().click();
  // Creating the group ends the page in the window, so the window closes and the group opens as a
  // tab in the main one.
  await pressToClose(window, /^Create/);
  await tab('Early birds').click({ button: 'middle' });
  await expect.poll(tabs).toBe('Messages, Library, [Aylin Nowak]');
  // No longer counted as popped out, so it can open again.
  await trainer.openTab({ type: 'chat-create-group', title: 'New group' });
  await tab('New group').click({ button: 'middle' });
});

it('shows refused edits in a banner, where they are resent or discarded', async () => {
  const banner = trainer.page.getByRole('status').filter({ hasText: 'could not be sent' });
  const count = trainer.page.locator('footer');
  for (const [text, notice] of [
    ['Resent', '1 change not sent'],
    ['Given up', '2 changes not sent'],
  ] as const) {
    // Set again in each round, as it refuses a single write. Both notes therefore stay unsent and
    // the footer counts up from 1 to 2.
    trainer.server.mutations.next('client_notes', {
      code: 'permission_denied',
      message: 'No consent',
      permission_reason: 'consent_missing',
    });
    await draftNote(text);
    await button(trainer.page, 'Save').click();
    await banner.waitFor();
    await count.getByText(notice).waitFor();
  }
  await button(trainer.page, 'Review').click();
  await trainer.pictures('shell-unsent-changes');
  // The last entry is 'Given up', the later of the two, which leaves 'Resent' as the change to
  // send again.
  await button(trainer.page, 'Discard').last().click();
  await count.getByText('1 change not sent').waitFor();
  // No refusal is set any more, so this attempt reaches the server.
  await button(trainer.page, 'Send again').click();
  await banner.waitFor({ state: 'detached' });
  await expect.poll(() => isOnServer('Resent')).toBe(true);
  // Discarding also takes the note out of the list, where it was shown before the server had
  // accepted it.
  await trainer.page
    .getByRole('article')
    .filter({ hasText: 'Given up' })
    .waitFor({ state: 'detached' });
});

it('offers to open the client whose address was copied', async () => {
  // Read from the database, so the test doesn't depend on a particular address.
  const email = trainer.server.database.get('profiles', trainer.idOf('Uwe Kessler'))?.email;
  await trainer.page.evaluate((text) => navigator.clipboard.writeText(text), String(email));
  await press('Control+Shift+v');
  const open = trainer.page.getByRole('button', { name: 'Open Uwe Kessler' });
  await open.waitFor();
  await trainer.pictures('shell-smart-paste');
  await open.click();
  await expect.poll(tabs).toContain('[Uwe Kessler]');
});

it('shows a trainer the alert rules, and a newer version', async () => {
  const rules = await trainer.openTab({ type: 'settings', params: { section: 'alert-rules' } });
  await rules.getByRole('form', { name: 'No workout' }).waitFor();
  const status = { status: 'update-downloaded', currentVersion: '1.0.0', latestVersion: '1.1.0' };
  // Sends the page the message that reports a finished download, so no update has to take place.
  // 'Later' closes the notice but must leave a way to restart.
  trainer.app.desktop.windows.all()[0]?.page.send('update:status', status);
  await button(trainer.page, 'Later').click();
  await button(trainer.page, 'Restart now').waitFor();
  await trainer.pictures('shell-alert-rules');
});

it('signs out with the draft of a popped-out window saved, and leaves no tab behind', async () => {
  const window = await trainer.popOut('Uwe');
  await draftNote('Saved by signing out', window);
  await trainer.page.getByRole('button', { name: /^Your account/ }).click();
  await trainer.pictures('shell-profile');
  await button(trainer.page, 'Sign out').click();
  await trainer.app.window('sign-in');
  await expect.poll(() => window.isClosed()).toBe(true);
  // Not polled: by the time the windows have closed, the draft has to be on the server already.
  expect(isOnServer('Saved by signing out')).toBe(true);

  // Another account signs in on the same machine and must not find the trainer's tabs. The next
  // test goes on with this account.
  await trainer.signIn(trainer.app, 'owner');
  expect(await tabs()).toBe('');
});

it('asks in place for a sign-in when the window has lost its session', async () => {
  // Tells the window that its session is over, without a sign-out by the user. The form then
  // appears in this same window, which the count of one window at the end confirms.
  trainer.app.desktop.windows.all()[0]?.page.send('auth:logout');
  const { email, password } = trainer.server.account('owner');
  await trainer.page.getByLabel('E-mail').fill(email);
  await trainer.page.getByLabel('Password').fill('wrong');
  await press('Enter');
  await trainer.page.getByRole('alert').waitFor();
  await trainer.pictures('shell-sign-in');
  // The address isn't filled in again: it has to survive the refused attempt.
  await trainer.page.getByLabel('Password').fill(password);
  await press('Enter');
  await trainer.page.getByRole('heading', { name: 'Company overview' }).waitFor();
  expect(trainer.app.desktop.windows.all()).toHaveLength(1);
});
