/*
 * Puts a client's name into a tab, a notification and the address of a popped-out window, then
 * restarts the app. Tab and notification must come back, while the files on disk hold no readable
 * trace of the name. The steps before the restart build the state that the steps after it check.
 */
import { randomUUID } from 'node:crypto';
import { expect, it, vi } from 'vitest';
import { button } from './support/controls';
import { filesContaining } from './support/files-containing';
import { restart } from './support/restart';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

it("restores tabs and notifications, and leaves no client's name readable on disk", async () => {
  const { app, page, server } = trainer;
  const clientId = trainer.idOf('Aylin');
  await trainer.openClient('Aylin Krämer');
  const [contract] = server.database.find('client_contracts', (row) => row.client_id === clientId);
  // Written straight to the server's database, so the app learns of it only from there.
  server.database.write('day_overrides', {
    id: randomUUID(),
    company_id: server.companyId,
    user_id: clientId,
    client_contract_id: contract?.id,
    feature: 'workout',
    mode: 'skip',
    override_date: new Date().toLocaleDateString('sv'),
  });
  const notifications = button(page, /^Notices, \d+ unread/).last();
  await notifications.click();
  await page.getByText('Aylin Krämer skipped Workout').first().waitFor();
  // A window's address holds the title of its tab.
  await page.evaluate(
    ([tabId, id]) =>
      window.desktopApi?.detachTab(tabId, 'client-detail', { clientId: id, title: 'Aylin Krämer' }),
    [`client-${clientId}`, clientId] as const,
  );
  const popped = await vi.waitUntil(
    () =>
      page
        .context()
        .pages()
        .find((each) => each.url().includes('#/detached')),
    30_000,
  );
  await popped.getByRole('heading', { name: 'Aylin Krämer' }).waitFor();

  const restarted = await restart(app.desktop);
  await restarted.locator(`[data-tab-id="client-${clientId}"]`).getByText('Aylin Krämer').waitFor();
  // Both the English and the German wording match, so the check holds whichever of the two the app
  // restarts in.
  await button(restarted, /^(Notices|Meldungen), \d+/)
    .last()
    .click();
  await restarted
    .getByText(/Aylin Krämer (skipped|hat) (Workout|Training)/)
    .first()
    .waitFor();
  // The last search text is the surname as an address encodes it: ä becomes the UTF-8 bytes C3 A4.
  expect(filesContaining(app.desktop.app.userData, 'Aylin', 'Krämer', 'Kr%C3%A4mer')).toEqual([]);
});
