import { expect, it } from 'vitest';
import { signedInAs } from './support/workstation';

const manager = signedInAs('manager');

it('adds a task, drags it to done, comments on it and assigns it', async () => {
  const { page } = manager;
  await page.getByRole('button', { name: 'Tasks', exact: true }).click();
  await page.getByLabel('Title of a new task').fill('Order chalk');
  await page.keyboard.press('Enter');
  const card = (column: string) => page.getByRole('region', { name: column }).getByRole('button', { name: 'Order chalk' });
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
