/*
 * Moves tabs between the main window and windows of their own and checks that clicks, drafts and
 * keyboard focus end up in the right one. The first two tests take their popped-out tabs back, so
 * that the next test starts with the main window alone. The last one closes the main window and
 * therefore has to stay last.
 */
import { appPageAddress } from '@main/platform/page-address';
import { UNSAVED_WORDS } from '@shared/bridge/members/page-storage';
import { expect, it, vi } from 'vitest';
import { dataOf } from './support/bridge-calls';
import { button, expandPanel } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

it('answers a click on "new" in the window that shows the list', async () => {
  const { page } = trainer;
  await trainer.openClient('Aylin');
  const client = await trainer.popOut('Aylin');
  // Clicked in the popped-out window, while the form is expected in the main one.
  await button(client, 'Create recurring task').click();
  const form = page.getByRole('dialog');
  await form.waitFor();
  await button(form, 'Cancel').click();
  await button(client, 'Add task').click();
  await page.locator('form:has-text("Aylin") input[type="text"]:focus').waitFor();
  await trainer.takeBack('Aylin', client);

  await trainer.openTab({ type: 'survey-list', title: 'Surveys' });
  const surveys = await trainer.popOut('Surveys');
  await trainer.openTab({ type: 'intake-inbox', title: 'Inbox' });
  // The reverse case: the button is in the main window, and the form must open in the window that
  // now holds the list.
  await button(page.getByRole('complementary'), 'New survey').click();
  await surveys.getByRole('form', { name: 'New survey' }).waitFor();
  await trainer.takeBack('Surveys', surveys);
});

it('takes a half-written message along into a window of its own', async () => {
  const { page } = trainer;
  await button(await trainer.openClient('Konstantin Möller'), 'Write message').click();
  const words = 'How is your kn';
  await page.locator('textarea:visible').last().fill(words);
  const chat = await trainer.popOut('Chat: Konstantin');
  await expect.poll(() => chat.locator('textarea').last().inputValue()).toBe(words);
  // Emptied before the tab goes back, so that no draft is left for the tests that follow.
  await chat.locator('textarea').last().fill('');
  await trainer.takeBack('Chat: Konstantin', chat);
});

it('gives the keyboard its place back when a tab is shown again', async () => {
  const { page } = trainer;
  await trainer.openClientPanel('Felix Seidel', 'workoutPlan');
  const plan = button(page, 'Open in a tab').last();
  await plan.focus();
  // Two ways to leave the tab. Enter presses the focused button and opens another tab, which
  // Control+W closes; Control+Tab moves on, and Control+Shift+Tab comes back.
  for (const leave of ['Enter', 'Control+Tab']) {
    await page.keyboard.press(leave);
    await expect.poll(() => plan.isVisible()).toBe(false);
    await page.keyboard.press(leave === 'Enter' ? 'Control+w' : 'Control+Shift+Tab');
    await expect.poll(() => plan.evaluate((it) => it === document.activeElement)).toBe(true);
  }
});

it('opens the main window again when only a popped-out tab is left', async () => {
  const { page, app } = trainer;
  await trainer.openClient('Aylin');
  const client = await trainer.popOut('Aylin');
  const notes = await expandPanel(client, 'notes');
  await button(notes, 'Add note').click();
  await notes.getByRole('textbox').fill('Half a thought');
  const kept = async () => JSON.stringify(await dataOf(client, 'getPageItems'));
  // The draft must have been stored before the main window closes.
  await expect.poll(kept).toContain('Half a thought');
  await page.close();
  await button(client, 'Write message').click();
  // The old page object stays closed, so the new main window is sought by its address among the
  // pages of the same context.
  const main = await vi.waitUntil(
    () =>
      page
        .context()
        .pages()
        .find((each) => each.url() === appPageAddress('window')),
    30_000,
  );
  await main.getByRole('tab', { name: 'Aylin Krämer', selected: true }).waitFor();
  // The popped-out window and the new main window, with no third one opened by the click.
  expect(app.desktop.windows.all()).toHaveLength(2);
  // What is still being typed there is not lost.
  expect(await kept()).not.toContain(UNSAVED_WORDS);
});
