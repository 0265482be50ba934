import { it } from 'vitest';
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
  await trainer.page.locator('[role="tabpanel"][aria-labelledby^="tab:client-"] h1').waitFor();
});

it("turns a trainer away from the company's reports", async () => {
  const churn = await trainer.openTab({ type: 'analytics-churn' });
  await churn.getByText('You may not see churn predictions').waitFor();
  const activity = await trainer.openTab({ type: 'analytics-team-activity' });
  await activity.getByText('Access restricted').waitFor();
});
