import { expect, it } from 'vitest';
import { signedInAs } from './support/workstation';

const manager = signedInAs('manager');

it('adds a task, drags it to done, comments on it and assigns it', async () => {
  const { page } = manager;
  await page.getByRole('button', { name: 'Tasks', exact: true }).click();
  await page.getByLabel('Title of a new task').fill('Order chalk');
  await page.keyboard.press('Enter');
  const card = (column: string) =>
    page.getByRole('region', { name: column }).getByRole('button', { name: 'Order chalk' });
  await card('To do').hover();
  await page.mouse.down();
  const done = await page.getByRole('region', { name: 'Done' }).boundingBox();
  if (!done) throw new Error('The board has no Done column');
  await page.mouse.move(done.x + done.width / 2, done.y + 80, { steps: 8 });
  await page.mouse.up();
  await card('Done').waitFor();
  expect(await card('To do').count()).toBe(0);
  await manager.pictures('task-board');

  await card('Done').click();
  const detail = page.getByRole('article');
  await detail.getByRole('button', { name: 'Trainer' }).first().click();
  await detail.getByRole('button', { pressed: true }).waitFor();
  await detail.getByLabel('Write a comment').fill('Two boxes');
  await detail.getByRole('button', { name: 'Comment', exact: true }).click();
  await detail.getByRole('paragraph').filter({ hasText: 'Two boxes' }).waitFor();
  await manager.pictures('task-detail');
});

it('narrows the board with a new smart list', async () => {
  const { page } = manager;
  const lists = await manager.openTab({ type: 'task-smart-lists' });
  await lists.getByRole('button', { name: 'Create smart list' }).click();
  await page.getByRole('dialog').getByLabel('Name').fill('Late');
  await page.getByRole('dialog').getByText('Only overdue tasks').click();
  await page.getByRole('button', { name: 'Save' }).click();
  await lists
    .getByRole('article')
    .filter({ hasText: 'Late' })
    .getByRole('button', { name: 'Apply' })
    .click();
  const done = page.getByRole('region', { name: 'Done' });
  await done.getByText('0', { exact: true }).waitFor();
  await manager.openTab({ type: 'task-timeline' });
  await page.getByText('Outside this period').first().waitFor();
  await manager.pictures('task-timeline');
});

it('creates a task from a template', async () => {
  const templates = await manager.openTab({ type: 'task-templates' });
  const use = templates.getByRole('button', { name: 'Create task' }).first();
  await use.waitFor();
  await manager.pictures('task-templates');
  await use.click();
  await manager.page.getByRole('heading', { name: 'Assignees' }).waitFor();
});

it('sets up a generator and shows the report', async () => {
  const { page } = manager;
  const generators = await manager.openTab({ type: 'task-generators' });
  await generators.getByRole('button', { name: 'Create generator' }).click();
  await page.getByRole('dialog').getByLabel('Name').fill('Weekly review');
  await manager.pictures('task-generator');
  await page.getByRole('button', { name: 'Save' }).click();
  await generators.getByRole('heading', { name: 'Weekly review' }).waitFor();
  const report = await manager.openTab({ type: 'task-reports' });
  await report.getByText('Days to complete').waitFor();
  await manager.pictures('task-reports');
});
