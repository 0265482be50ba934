/*
 * Goes through what a trainer meets on the dashboard and in the analytics tabs, mostly by role and
 * visible name. A change made on screen is followed to where it must show up: a ticked task leaves
 * its list, and a completed goal turns up in the owner's timeline, read through a second client of
 * the same server. The last test makes sure that reports on the whole company stay closed to this
 * role.
 */
import { expect, it } from 'vitest';
import { TestClient } from '../demo/testing/client';
import { choose } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

it('greets a trainer with the dashboard, and opens a client who needs attention', async () => {
  const dashboard = trainer.page.getByRole('main');
  const card = (name: string) => dashboard.getByRole('region', { name });
  await card('My open tasks').getByRole('button').first().waitFor();
  await card('Time allocation').getByText('Time per client').waitFor();
  await card('Needs attention').getByRole('button').first().waitFor();
  await trainer.pictures('trainer-dashboard');

  await card('Needs attention').getByRole('button').first().click();
  // Any client will do, since the card's first entry is not known by name. The panel is recognised
  // by the prefix of its label's id.
  await trainer.page.locator('[role="tabpanel"][aria-labelledby^="tab:client-"] h1').waitFor();
});

it('completes a task where it is listed, and takes that back', async () => {
  const tasks = trainer.page.getByRole('main').getByRole('region', { name: 'My open tasks' });
  await trainer.openTab({ type: 'dashboard' });
  const box = tasks.getByRole('checkbox').first();
  // The name is read before the click. A locator is evaluated anew at each use, so "first" would
  // mean the next task as soon as this one has left the list.
  const name = String(await box.getAttribute('aria-label'));
  await box.click();
  const own = tasks.getByRole('checkbox', { name, exact: true });
  await own.waitFor({ state: 'detached' });
  await trainer.page.getByRole('button', { name: 'Undo' }).click();
  await own.waitFor();
});

it("completes a goal, which reaches the owner's timeline", async () => {
  const goals = await trainer.openClientPanel('Aylin', 'goals');
  await goals.getByRole('button', { name: 'Edit goal' }).first().click();
  // Taken from the form before it is saved, so that the event can be recognised by it later.
  const goal_title = await goals.getByLabel('Title').inputValue();
  await choose(goals.getByLabel('Status'), 'Completed');
  await goals.getByRole('button', { name: 'Save' }).click();
  const owner = await TestClient.signIn(trainer.server, trainer.server.account('owner'));
  // Asks for a single event, the latest. It is polled because the saved goal may reach the server
  // after the form has closed.
  const newest = async () =>
    (await owner.get('/api/v1/analytics/staff/goals/completion-events?limit=1')).body.events;
  await expect.poll(newest).toMatchObject([{ goal_title, actor_name: 'Miriam Vogt' }]);
});

it('compares four clients by keyboard, and keeps them while another tab is read', async () => {
  const { keyboard } = trainer.page;
  const portfolio = await trainer.openTab({ type: 'analytics-portfolio' });
  const openSection = (name: string) => portfolio.getByRole('tab', { name }).click();
  const removal = portfolio.getByRole('button', { name: /^Remove/ });
  await openSection('Compare');
  await portfolio.getByRole('combobox', { name: 'Add a client' }).focus();
  // The first arrow key opens the list, the second goes to an option, and Enter adds it. Focus is
  // set just once before the loop, so it has to be in the box again after each choice. Waiting for
  // the count keeps a round from starting before the last one is done.
  for (const count of [1, 2, 3, 4]) {
    await keyboard.press('ArrowDown');
    await trainer.page.getByRole('option').first().waitFor();
    await keyboard.press('ArrowDown');
    await keyboard.press('Enter');
    await expect.poll(() => removal.count()).toBe(count);
  }
  // After the fourth client the focus must be on a button in the table's head. Tab and Enter then
  // remove one client from there, and the focus has to return to the box: four less one leaves the
  // three expected below.
  await portfolio.locator('thead button:focus').waitFor();
  await keyboard.press('Tab');
  await keyboard.press('Enter');
  await portfolio.locator('[role="combobox"]:focus').waitFor();

  // Leaving the section and coming back must not lose the choice.
  await openSection('Alerts');
  await openSection('Compare');
  await expect.poll(() => removal.count()).toBe(3);
});

it("turns a trainer away from the company's reports", async () => {
  const churn = await trainer.openTab({ type: 'analytics-churn' });
  await churn.getByText('You may not see churn predictions').waitFor();
  const activity = await trainer.openTab({ type: 'analytics-team-activity' });
  await activity.getByText('Access restricted').waitFor();
});
