import { randomUUID } from 'node:crypto';
import { expect, it } from 'vitest';
import { button } from './support/controls';
import { signedInAs } from './support/workstation';

const manager = signedInAs('manager');

const account = () => manager.server.account('manager');

it("asks before it replaces the profile's time zone", async () => {
  const { database } = manager.server;
  database.write('profiles', { id: account().userId, timezone: 'Asia/Tokyo' });
  const question = manager.page.getByRole('alertdialog').filter({ hasText: 'Asia/Tokyo' });
  await question.waitFor();
  await manager.pictures('shell-time-zone');
  await question.getByRole('button', { name: /^Update/ }).click();
  await question.waitFor({ state: 'detached' });
  await expect
    .poll(() => database.get('profiles', account().userId)?.timezone)
    .toBe('Europe/Berlin');
});

it('saves an alert rule within its limits', async () => {
  const rules = await manager.openTab({ type: 'settings', params: { section: 'alert-rules' } });
  const rule = rules.getByRole('form', { name: 'Focus metric not tracked' });
  await rule.getByRole('spinbutton').fill('30');
  await rule.getByRole('button', { name: 'Save' }).click();
  await expect.poll(() => rule.getByRole('spinbutton').inputValue()).toBe('14');
});

it('offers an open invitation until it is accepted', async () => {
  const { database } = manager.server;
  const [model] = database.find('invitation_tokens');
  const { id } = database.write('invitation_tokens', {
    ...model,
    id: randomUUID(),
    invited_email: account().email,
    invited_role: 'trainer',
    invitation_message: 'Wir freuen uns auf dich.',
    status: 'sent',
    expires_at: new Date(Date.now() + 86_400_000).toISOString(),
  });
  await manager.page.reload();
  const banner = manager.page.getByText('You have 1 pending invitation', { exact: true });
  await banner.waitFor();
  await manager.pictures('shell-invitation');
  await button(manager.page, 'Accept').click();
  await banner.waitFor({ state: 'detached' });
  expect(database.get('invitation_tokens', id)?.status).toBe('accepted');
});
