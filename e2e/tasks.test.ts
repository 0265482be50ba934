/*
 * Works on the task board as a trainer, with mouse and keyboard, and checks both the page and the
 * server's rows. It covers offline work that is sent later, a refused move, a task deleted during
 * typing, keyboard focus in a long form and the limits of a trainer's rights. Each test starts
 * from the opened board, while tasks and settings made by earlier tests remain. Rows written
 * straight into the server's database stand for the work of others and have to show up on the
 * board before a test can use them.
 */
import type { Locator } from 'playwright-core';
import { beforeEach, describe, expect, it } from 'vitest';
import { todayLocalKey } from '@/lib/format/dates';
import { press } from './support/controls';
import { WINDOW_SIZE } from './support/running-application';
import { signedInAs, type Workstation } from './support/workstation';

const cardOf = (page: Locator, name: string) => page.getByRole('article', { name, exact: true });
/**
 * Tasks carry a title and generators a name, so one lookup serves both tables.
 */
const stored = ({ server }: Workstation, table: 'tasks' | 'task_generators', name: string) =>
  server.database.find(table, (row) => (row.title ?? row.name) === name);

describe('a trainer', () => {
  const trainer = signedInAs('trainer');
  const column = (name: string) => trainer.page.getByRole('region', { name, exact: true });
  const card = (status: string, name = 'Order chalk') =>
    column(status).getByRole('button', { name });

  beforeEach(async () => {
    await trainer.openTab({ type: 'task-board' });
    // A card in Done shows that the board has been filled. This needs at least one finished task
    // to exist before the tests.
    await column('Done').getByRole('button').first().waitFor();
  });

  // Presses on the card, moves in 8 steps so that the page sees a real drag, and aims at the
  // middle of the column, 80 pixels below its top edge. The column's highlighted border must
  // appear before the button is released, or the drop could come before the board has noticed its
  // target.
  async function drag(from: string, to: string, title?: string) {
    const { mouse } = trainer.page;
    await card(from, title).hover();
    await mouse.down();
    const box = await column(to).boundingBox();
    if (!box) throw new Error(`The board has no column ${to}`);
    await mouse.move(box.x + box.width / 2, box.y + 80, { steps: 8 });
    await trainer.page.locator(`section[aria-label="${to}"].border-edge`).waitFor();
    await mouse.up();
  }

  it('adds, completes, assigns and comments on a task offline, and all of it arrives', async () => {
    const { page, server } = trainer;
    await server.goOffline();
    await page.getByLabel('Title of a new task').fill('Order chalk');
    await page.getByLabel('Due day').focus();
    // A day and month without a year must be turned down with a message. The task is created only
    // by the second Enter, with today's full date.
    await page.keyboard.type('3112');
    await page.keyboard.press('Enter');
    await page.getByText('Enter a full date').waitFor();
    await page.getByLabel('Due day').fill(todayLocalKey());
    await page.keyboard.press('Enter');
    await drag('To do', 'Done');
    await page.locator('[aria-live]', { hasText: 'Dropped: Done' }).waitFor({ state: 'attached' });
    await card('Done').waitFor();
    // count() doesn't wait, so it has to follow the wait for the card in Done. One card there and
    // none in To do shows that the card moved and was not copied.
    expect(await card('To do').count()).toBe(0);
    await trainer.pictures('task-board');

    await card('Done').click();
    const detail = page.getByRole('article');
    await detail.getByText('Nobody').click();
    await detail.getByRole('button', { name: 'Owner' }).click();
    await detail.getByRole('button', { pressed: true }).waitFor();
    await trainer.pictures('task-detail');
    await detail.getByLabel('Write a comment').fill('Two boxes');
    await press(detail, 'Comment');
    await detail.getByRole('paragraph').filter({ hasText: 'Two boxes' }).waitFor();
    await press(detail, 'Close');

    // Up to here the task, its move, the assignment and the comment were all made without a
    // connection. The polls below look for them on the server.
    await server.goOnline();
    // The task's id is looked up afresh at each poll, because the task itself may arrive later
    // than the first look. Until then the id is undefined.
    const children = (table: 'task_assignments' | 'task_comments') =>
      server.database.find(
        table,
        ({ task_id }) => task_id === stored(trainer, 'tasks', 'Order chalk')[0]?.id,
      );
    await expect.poll(() => children('task_comments')).toHaveLength(1);
    await expect
      .poll(() => children('task_assignments'))
      .toMatchObject([{ assignee_id: server.account('owner').userId }]);
    await expect
      .poll(() => stored(trainer, 'tasks', 'Order chalk'))
      .toMatchObject([{ status: 'done', completed_at: expect.any(String) }]);
  });

  it('gets the card back, with a notice, when the server refuses a move', async () => {
    const { database, companyId, mutations } = trainer.server;
    const title = 'Fix the rower';
    const task = database.write('tasks', {
      title,
      status: 'todo',
      company_id: companyId,
      creator_id: trainer.server.account('trainer').userId,
    });
    await card('To do', title).waitFor();
    // Queued before the drag, and tied to this row so that it is this task's move that gets
    // refused.
    mutations.next(
      'tasks',
      { code: 'permission_denied', message: 'Closed' },
      { row: String(task.id) },
    );
    await drag('To do', 'Review', title);
    await trainer.page.getByText('A change could not be saved').waitFor();
    // Looked for only after the notice, so that it is the returned card that is found and not the
    // one from before the drag.
    await card('To do', title).waitFor();
  });

  it('keeps what is typed into a task that a colleague deletes meanwhile', async () => {
    const { page, server } = trainer;
    const title = 'Call the landlord';
    const { companyId, database } = server;
    const creator_id = server.account('trainer').userId;
    const task = database.write('tasks', {
      title,
      status: 'todo',
      company_id: companyId,
      creator_id,
    });
    await card('To do', title).click();
    await page.getByLabel('Write a comment').fill('She calls back');
    // Pressing a key on the card moves the focus there, out of the comment field. The details have
    // to take it back, or the Tab below would go on to a neighbouring card and Enter wouldn't open
    // the editing dialog.
    await card('To do', title).press('Enter');
    await page.getByRole('article').getByRole('heading', { name: title }).waitFor();
    // The details have the focus, although the other cards lie between.
    await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
    const description = page.getByRole('dialog').getByLabel('Description');
    await description.fill('About the new lease');
    // Two unsaved texts exist at this moment: the comment in the details and the description in
    // the dialog. The dialog has to keep its input although the task is gone, and the comment has
    // to come back in a notice.
    database.delete('tasks', String(task.id));
    await page.getByText('This task was not found.').waitFor();
    expect(await description.inputValue()).toBe('About the new lease');
    await press(page.getByRole('dialog'), 'Cancel');
    const notice = page.getByRole('status').filter({ hasText: 'while you were writing a comment' });
    await notice.getByText('She calls back').waitFor();
    await press(notice, 'Close');
  });

  it("saves an epic's custom field when Escape closes the form", async () => {
    const { page, server } = trainer;
    const epics = await trainer.openTab({ type: 'task-epics' });
    await press(cardOf(epics, 'Neue Gruppen im Frühjahr'), 'Edit');
    await page.getByRole('dialog').getByLabel('Kosten in Euro').fill('340');
    await page.keyboard.press('Escape');
    // Escape alone must have saved the form. The value is expected as the number 340, not as text,
    // and in the only row that belongs to an epic.
    await expect
      .poll(() => server.database.find('custom_field_values', (row) => !!row.epic_id))
      .toMatchObject([{ value: 340 }]);
  });

  it('shows where the Tab key is in a long form, also above its buttons in a low window', async () => {
    const { page } = trainer;
    // The low window makes the form scroll beneath its buttons, where a focused field could be
    // covered. The usual size is restored at the end for the next test.
    await page.setViewportSize({ width: 960, height: 600 });
    await press(page, 'Create recurring task');
    const form = page.getByRole('dialog');
    const name = form.getByLabel('Name');
    const hidden: string[] = [];
    // Goes on until Name has the focus. The condition is checked after the first Tab, so a form
    // that opens with the focus in Name doesn't end the loop at once.
    do {
      await page.keyboard.press('Tab');
      const fault = await page.evaluate(() => {
        const stop = document.activeElement ?? document.body;
        // The probe lies in the horizontal middle, 2 pixels above the lower edge: with left 100,
        // width 200 and bottom 500 it is at (200, 498). Buttons covering the field's lower part
        // would be hit there instead.
        const { left, width, bottom } = stop.getBoundingClientRect();
        // A message of the test before may still float there.
        const [top = null] = document
          .elementsFromPoint(left + width / 2, bottom - 2)
          .filter((each) => !each.closest('[data-sonner-toaster]'));
        // A point outside the window yields no element, and contains(null) is false, so a stop
        // that wasn't scrolled into view is reported, too. Its HTML then names the culprit in the
        // failure message.
        return stop.contains(top) && getComputedStyle(stop).outlineStyle === 'solid'
          ? []
          : [stop.outerHTML];
      });
      hidden.push(...fault);
    } while (!(await name.evaluate((field) => field === document.activeElement)));
    expect(hidden).toEqual([]);
    await press(form, 'Cancel');
    await page.setViewportSize(WINDOW_SIZE);
  });

  it("makes a weekly reminder, and can't edit the manager's generator", async () => {
    const { page } = trainer;
    await press(page, 'Create recurring task');
    const form = page.getByRole('dialog');
    await form.getByLabel('Name').fill('Plan the week');
    // Only Friday is pressed, yet days 1 and 5 are expected, so the form starts with day 1 chosen.
    await press(form, 'Fri');
    await trainer.pictures('task-reminder');
    await press(form, 'Create recurring task');
    await expect
      .poll(() => stored(trainer, 'task_generators', 'Plan the week'))
      .toMatchObject([{ schedule_config: { frequency: 'weekly', specific_days: [1, 5] } }]);
    const generators = await trainer.openTab({ type: 'task-generators' });
    const edit = (name: string) => cardOf(generators, name).getByRole('button', { name: 'Edit' });
    await edit('Plan the week').waitFor();
    // The manager's card must be there first. Without this wait, a count of 0 could just mean that
    // the list was still loading.
    await cardOf(generators, 'Wöchentliche Rückmeldung').waitFor();
    expect(await edit('Wöchentliche Rückmeldung').count()).toBe(0);
  });
});
