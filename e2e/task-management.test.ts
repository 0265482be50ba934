/*
 * Drives the manager's task pages: smart lists, timeline, reports, generators and templates. The
 * tests act through the visible controls and then compare either what several pages show or what
 * has reached the server's database. They share one signed-in manager, and the dialog and card
 * helpers build locators that are resolved anew at each use. Several steps rely on tasks, epics
 * and generators that exist before the tests start.
 */
import type { Locator } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { choose, expectErrorToast, press } from './support/controls';
import { signedInAs } from './support/workstation';

const manager = signedInAs('manager');
const dialog = () => manager.page.getByRole('dialog');
const cardOf = (page: Locator, name: string) => page.getByRole('article', { name, exact: true });

it('narrows the board with a smart list; board, timeline and report agree on what is late', async () => {
  const { page } = manager;
  const lists = await manager.openTab({ type: 'task-smart-lists' });
  await press(lists, 'Create smart list');
  await dialog().getByLabel('Name').fill('Late');
  await dialog().getByText('Only overdue tasks').click();
  await press(dialog(), 'Create smart list');
  await press(cardOf(lists, 'Late'), 'Apply');
  // No finished task is overdue, so a 0 in Done shows that the filter has taken effect. The count
  // below doesn't wait by itself and would otherwise read the full board.
  await page.getByRole('region', { name: 'Done' }).getByText('0', { exact: true }).waitFor();
  // Bound to the tab panel and not to the board, so the same locator counts the marks of whichever
  // page is open, first the board and then the timeline.
  const marks = page.getByRole('tabpanel').getByRole('img', { name: 'Overdue' });
  const late = await marks.count();
  expect(late).toBeGreaterThan(0);

  const timeline = await manager.openTab({ type: 'task-timeline' });
  await timeline.getByText('No dates set').first().waitFor();
  expect(await marks.count()).toBe(late);
  await manager.pictures('task-timeline');

  const report = await manager.openTab({ type: 'task-reports' });
  await report.getByText('All', { exact: true }).click();
  // Finds the tile by its label, a span reading exactly "Overdue" in a child div, and takes the
  // large figure inside. It is compared as text, hence String(late).
  const tile = report.locator('div:has(> div > span:text-is("Overdue")) .text-lg');
  await expect.poll(() => tile.textContent()).toBe(String(late));
  await manager.pictures('task-reports');

  await manager.openTab({ type: 'task-smart-lists' });
  await press(cardOf(lists, 'Late'), 'Edit');
  // The epic and the status narrow the list further. The Done column then shows a dash where it
  // had a 0, which tells the new filter from the old one.
  await choose(dialog().getByLabel('Epic'), 'Neue Gruppen');
  await dialog().getByText('To do', { exact: true }).click();
  await press(dialog(), 'Save');
  await press(cardOf(lists, 'Late'), 'Apply');
  await page.getByRole('region', { name: 'Done' }).getByText('—').waitFor();
  await page.getByRole('button', { name: 'Overdue', pressed: true }).waitFor();
  // The new count has to lie strictly between 0 and the old one: with 5 late tasks before, 1 to 4
  // pass. An unchanged count would mean that the edit had no effect, and 0 would prove nothing
  // about the marks.
  await expect
    .poll(async () => (await marks.count()) > 0 && (await marks.count()) < late)
    .toBe(true);
});

it('sets up a triggered generator, snoozes a client and reads a run log', async () => {
  const { database } = manager.server;
  const generators = await manager.openTab({ type: 'task-generators' });
  await press(generators, 'Create generator');
  await dialog().getByLabel('Name').fill('Quiet clients');
  await choose(dialog().getByLabel('Type'), 'Triggered');
  await choose(dialog().getByLabel('Trigger'), 'Client inactive');
  // Deliberately too large: 500 is typed, but the stored threshold expected below is 90 days.
  await dialog().getByLabel('Period').fill('500');
  await press(dialog(), 'Client’s name');
  await manager.pictures('task-generator');
  await press(dialog(), 'Create generator');
  // toMatchObject compares the length of arrays, so a generator saved twice would fail here as
  // well.
  await expect
    .poll(() => database.find('task_generators', ({ name }) => name === 'Quiet clients'))
    .toMatchObject([
      { trigger_config: { trigger_type: 'client_inactive', thresholds: { days: 90 } } },
    ]);
  await manager.pictures('task-generators');

  await press(cardOf(generators, 'Kein Training seit fünf Tagen'), 'Runs, exceptions');
  await dialog().getByText('Status: Successful · Tasks created: 1').first().waitFor();
  await choose(dialog().getByLabel('Client'), /Aylin/);
  await dialog().getByLabel('Reason').fill('Has a cold');
  await press(dialog(), 'Snooze');
  await dialog().getByRole('listitem').filter({ hasText: 'Has a cold' }).waitFor();
  await manager.pictures('task-generator-runs');
  await press(dialog(), 'Close');
});

it('writes a template, files it and makes a task from it, but none offline', async () => {
  const { page, server } = manager;
  const templates = await manager.openTab({ type: 'task-templates' });
  await press(templates, 'Create template');
  await dialog().getByLabel('Name').fill('Welcome call');
  await press(dialog(), 'Create template');
  await press(templates, 'New folder');
  await dialog().getByLabel('Name').fill('Calls');
  await press(dialog(), 'Create');
  const card = cardOf(templates, 'Welcome call');
  await card.getByRole('button', { name: 'Template actions' }).click();
  await page.getByRole('menuitem', { name: 'Move template' }).click();
  await choose(dialog().getByLabel('In folder'), /Calls/);
  await press(dialog(), 'Move');
  // The template leaves the top level once it is in the folder. Only after that does finding it
  // again by search show that the search looks into folders.
  await card.waitFor({ state: 'detached' });
  await templates.getByPlaceholder('Search').fill('Welcome');
  await press(card, 'Create task');
  await page.getByRole('heading', { name: 'Assignees' }).waitFor();

  await manager.openTab({ type: 'task-templates' });
  // The counter appears after the task was made, so the first use is finished before the
  // connection goes.
  await card.getByText('Used 1×').waitFor();
  await server.goOffline();
  // Registered as a hook, so the server is back online even if one of the following expectations
  // fails.
  onTestFinished(() => server.goOnline());
  await expectErrorToast(page, () => press(card, 'Create task'));
  await manager.pictures('task-templates');
  // Exactly one task: the one made online. The refused attempt must not have added a second.
  expect(server.database.find('tasks', ({ title }) => title === 'Welcome call')).toHaveLength(1);
});
