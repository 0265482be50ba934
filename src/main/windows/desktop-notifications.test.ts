/*
 * Exercises the staff banners through a whole trainer session: rows are written on the test
 * server, pulled by the hint sync, and compared with the banners that the test desktop recorded.
 * The tests share that one session, so notification ids noted in one test stay noted in the next,
 * and only the list of banners is emptied between them. The last test signs in as somebody else
 * and therefore has to stay last.
 */
import { randomUUID } from 'node:crypto';
import { staffSession } from '@main/testing/staff-session';
import type { UnknownRecord } from '@shared/core/guards';
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';

const trainer = staffSession('trainer');
const banners = () => trainer.app.desktop.notifications;
const titles = () => banners().shown.map(({ title }) => title);
const setGate = (gate: unknown) => trainer.app.desktop.requests.tell('notifications:setGate', gate);

/** Writes the rows on the server and pulls them as a hint would. */
async function arrive(...rows: UnknownRecord[]): Promise<void> {
  for (const [index, row] of rows.entries()) {
    // Each row is dated a millisecond after the one before it, which makes the order by date
    // definite: the last argument is the newest.
    const created_at = new Date(Date.now() + index).toISOString();
    const unread = { id: randomUUID(), recipient_id: trainer.userId, is_read: false, created_at };
    // The given row is spread last, so a test can override the date or the read state.
    trainer.write('notifications', { ...unread, ...row });
  }
  const { triggerHintDeltaSync } = await import('../services/realtime/realtime-sync-hints');
  await triggerHintDeltaSync('notifications');
}

// Hints have no listener until the session's services run, so no test may write rows before this
// line is logged.
beforeAll(() =>
  vi.waitFor(
    () => expect(trainer.app.log.lines()).toContain('[Login] SDK realtime service initialized'),
    10_000,
  ),
);
beforeEach(() => {
  // Empties the recorded array in place. The ids that the session has noted are untouched.
  banners().shown.length = 0;
});

it('shows a new unread notification once, and none from before the session', async () => {
  await arrive(
    { title: 'New' },
    { title: 'Read', is_read: true },
    { title: 'Old', created_at: new Date(Date.now() - 3_600_000).toISOString() },
  );
  // A second pull without new rows finds 'New' still unread, and must not show it again.
  await arrive();
  expect(titles()).toEqual(['New']);
});

it('never shows later what the gate suppressed', async () => {
  setGate({ enabled: false });
  await arrive({ title: 'Suppressed' });
  // 'yes' is no boolean, yet a banner is expected here, and `sound: false` makes it silent.
  setGate({ enabled: 'yes', sound: false });
  await arrive({ title: 'Silent' });
  // 'Suppressed' is still unread during the second check. It is absent because its id was noted
  // although the gate was closed.
  expect(banners().shown).toMatchObject([{ title: 'Silent', silent: true }]);
});

it('opens the tab of a clicked banner, and no unsafe address', async () => {
  const [care] = trainer.app.server.database.find(
    'client_trainer_assignments',
    ({ trainer_id }) => trainer_id === trainer.userId,
  );
  const contract_id = care?.client_contract_id;
  const client = trainer.app.server.database.get('client_contracts', String(contract_id));
  await arrive({ action_url: 'file:///etc/passwd' });
  banners().click();
  await arrive({ metadata: { push_type: 'client_alert', data: { contract_id } } });
  banners().click();
  // Two banners were clicked, but exactly one event may arrive: the file address leads nowhere,
  // and the contract leads to its client.
  await expect
    .poll(() => trainer.events('notification:navigate'))
    .toMatchObject([{ url: `tab:client-detail?clientId=${client?.client_id}` }]);
});

it('shows the newest ten of a flood, and the others not once those are read', async () => {
  await arrive(...Array.from({ length: 12 }, (_, index) => ({ title: String(index) })));
  // Titles 0 to 11 are found newest first, and the cut after ten leaves out 1 and 0.
  expect(titles().join()).toBe('11,10,9,8,7,6,5,4,3,2');
  const { database } = trainer.app.server;
  // With '11' read, '1' moves up among the ten newest unread rows. It would appear now if the
  // flood had not noted its id too.
  for (const row of database.find('notifications', ({ title }) => title === '11'))
    trainer.write('notifications', { ...row, is_read: true });
  await arrive();
  expect(titles()).toHaveLength(10);
});

it("leads nowhere in the next account's window", async () => {
  await arrive({
    action_url: 'tab:task-board',
    created_at: new Date(Date.now() + 99).toISOString(),
  });
  expect(titles()).toHaveLength(1);
  // Signing out and in replaces the session, so the banner below belongs to one that is no longer
  // current.
  await trainer.app.signOut();
  await trainer.app.signIn('owner');
  banners().click(0);
  await trainer.app.server.journal.idle();
  expect(await trainer.events('notification:navigate')).toEqual([]);
});
