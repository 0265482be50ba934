/*
 * Puts the older channels to the test through one staff session: undo, health samples, the health
 * check, page logs, sign-up and the password sign-in. The session is declared once for all tests,
 * so a test that takes the server down brings it back.
 */
import { staffSession } from '@main/testing/staff-session';
import { expect, it, vi } from 'vitest';

const trainer = staffSession('trainer');

it('reverts the newest entry first, and drops one that it cannot revert', async () => {
  const record = (table: string, beforeState: object | null) =>
    trainer.data('mutations:recordForUndo', { table, entityId: 'a', beforeState });
  const profiles = async () => (await trainer.data('sync:debugCounts')).profiles;
  await record('profiles', null);
  await record('profiles', { id: 'a' });
  // The log now holds, from oldest to newest: no row, row a, and an entry for an unknown table.
  // The first undo fails on the unknown table and drops that entry, the second restores a and
  // makes the count 1, and the third removes it again, which makes 0.
  await record('nowhere', null);
  expect(await trainer.ask('mutations:undo')).toMatchObject({ error: 'Unknown table: nowhere' });
  await trainer.data('mutations:undo');
  expect(await profiles()).toBe(1);
  await trainer.data('mutations:undo');
  expect(await profiles()).toBe(0);
});

it('requests a thousand health samples by default', async () => {
  // Zero stands for the awkward case here: it is a valid limit, yet must lead to the default. The
  // dates are left out and must not show up in the query.
  const response = await trainer.ask('sync:fetchHealthSamples', { sessionId: 's', limit: 0 });
  expect(response).toEqual({ success: true, data: [] });
  const request = trainer.app.server.journal.of('GET /api/v1/sync/health_samples').at(-1);
  expect(request?.target).toContain('?session_id=s&limit=1000');
});

it('distinguishes an unhealthy server from an unreachable one', async () => {
  const { server } = trainer.app;
  expect(await trainer.ask('sync:healthCheck')).toEqual({ success: true });
  server.faults.always('HEAD /health/liveness', { answer: { status: 503 } });
  // An answer with a bad status fails without an error text; only a server that doesn't answer
  // gets one.
  expect(await trainer.ask('sync:healthCheck')).toEqual({ success: false });
  await server.goOffline();
  expect(await trainer.ask('sync:healthCheck')).toMatchObject({ error: 'Server unreachable' });
  await server.goOnline();
});

it("logs a page's lines at the levels that exist, and its errors", async () => {
  const { desktop, log } = trainer.app;
  // Every plain object inherits a property called constructor, so a careless lookup in a table of
  // levels would find something. This line must not be the first that the page gets into the log.
  desktop.requests.tell('renderer:log', { level: 'constructor', tag: '[Page] unknown' });
  desktop.requests.tell('renderer:log', { tag: '[Page] plain', args: [] });
  desktop.requests.tell('renderer:error', { message: 'broken', handler: 'Page' });
  // Nothing is returned for a told message, so the test waits for the error, which was sent last.
  await vi.waitFor(() => expect(log.lines('error').join()).toContain('[Page]'));
  expect(log.lines().filter((line) => line.startsWith('[Page] '))[0]).toBe('[Page] plain');
});

it('responds to a sign-up with a code, and never sends the password', async () => {
  const { server } = trainer.app;
  const { email } = server.account('owner');
  expect(await trainer.ask('sync:signUp', email, 'never sent')).toEqual({ success: true });
  expect(server.codes.sentTo(email)).toMatch(/^\d{6}$/);
  // The password starts with this word, so finding it in the recorded requests would mean that it
  // had left the machine.
  expect(JSON.stringify(server.journal.of('POST /api/v2/auth/magic-link'))).not.toContain('never');
});

it('announces a password sign-in to the windows, but not a refused one', async () => {
  const { email, password } = trainer.app.server.account('trainer');
  // The refused attempt comes first, so an event sent for it would appear as a second entry in the
  // list below.
  expect(await trainer.ask('sync:authenticate', email, 'wrong')).toMatchObject({ success: false });
  expect(await trainer.data('sync:authenticate', email, password)).toEqual({
    userId: trainer.userId,
  });
  expect(await trainer.events('auth:completed')).toEqual([{ success: true }]);
});
