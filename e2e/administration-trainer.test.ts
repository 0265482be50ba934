/*
 * Checks what a trainer may see and do in the administration pages, and how a page's content is
 * saved to disk through the desktop bridge. The tests share one signed-in trainer and work through
 * the visible controls. For saving, the system's file dialog is replaced, so the test decides
 * which path is chosen.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { press } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

it('shows a trainer members and groups, without a way to change them', async () => {
  const members = await trainer.openTab({ type: 'admin-members', title: 'Members' });
  await members.getByText('Aylin Krämer').first().waitFor();
  // Counting does not wait, so the member's name has to be on screen first; an empty list would
  // pass too.
  expect(await members.getByRole('listitem').locator('button').count()).toBe(0);
  expect(await members.getByText(/could not be read|No clients/).count()).toBe(0);
  await trainer.pictures('admin-members-trainer');

  const groups = await trainer.openTab({ type: 'admin-client-groups', title: 'Client groups' });
  await groups.getByRole('article', { name: 'Kraftaufbau' }).waitFor();
  expect(await groups.getByRole('button', { name: /New group|Edit|Delete/ }).count()).toBe(0);
  // It has members, but a trainer knows only of their own clients.
  const colleagues = groups.getByRole('article', { name: 'Wettkampf' });
  await press(colleagues, 'Members');
  await colleagues.getByText('None of your clients is in this group.').waitFor();
});

it("leads from the palette to the team's sidebar, and from the activity bar back", async () => {
  const { page } = trainer;
  await page.keyboard.press('Control+k');
  await page.getByRole('dialog').getByRole('combobox').fill('team');
  await page.getByRole('option', { name: /Go to team/i }).click();
  const team = page.getByRole('navigation', { name: 'Team' });
  await press(team, 'Substitutions');
  await team.locator('[aria-current]', { hasText: 'Substitutions' }).waitFor();
  await press(team, 'Members');
  await trainer.pictures('team-sidebar');
  await press(page, 'Company');
  await page.getByRole('navigation', { name: 'Company' }).waitFor();
});

it("saves a page's text and bytes where the user chooses, and nothing when they cancel", async () => {
  const path = join(trainer.app.desktop.app.userData, 'export');
  // The chosen path has another name than the proposed one, so reading it back shows that the
  // user's choice decides.
  const dialog = vi.spyOn(trainer.app.desktop.dialogs, 'save').mockResolvedValue(path);
  // The content is pasted into a script as source text, which is why callers pass a quoted string
  // or an expression that builds bytes.
  const save = (content: string) =>
    trainer.page.evaluate(`desktopApi.saveFileAs('../a.csv', ${content})`);

  expect(await save("'Grüße'")).toEqual({ success: true, data: true });
  expect(await readFile(path, 'utf8')).toBe('Grüße');
  // The folder part of the page's proposal is dropped: '../a.csv' reaches the dialog as 'a.csv'.
  expect(dialog.mock.lastCall?.[0].proposed).toBe('a.csv');
  // The byte 255 is not valid UTF-8, so a detour through text would change it.
  await save('new Uint8Array([0, 255])');
  expect([...(await readFile(path))]).toEqual([0, 255]);
  dialog.mockResolvedValue(null);
  // Cancelling is no failure: the call succeeds and its data says that nothing was saved.
  expect(await save("'Nichts'")).toEqual({ success: true, data: false });
});
