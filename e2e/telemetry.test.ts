/*
 * Checks what a packaged build sends out about its use: time spent with clients, usage events and
 * error reports. Times and events are read from the server's documents, reports from a local
 * collector whose address is built into the application. Queued data leaves when the window loses
 * the focus, so the tests steer the focus and poll until something arrives. Besides the arrival,
 * they check that names, ids and addresses stay out. One owner is shared, and usage stays switched
 * off after the second test.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { asRecord } from '@shared/core/guards';
import { afterAll, expect, it, vi } from 'vitest';
import { spansOf } from '../demo/reports/staff-time';
import { eventsOf } from '../demo/reports/telemetry-events';
import { startCollector } from './support/collector';
import { setFocus } from './support/focus';
import { packagedBuild } from './support/packaged-build';
import { signedInAs } from './support/workstation';

/**
 * Has to run before the workstation is set up, because the build needs the collector's address.
 */
const collector = await startCollector();
afterAll(collector.close);
const owner = signedInAs('owner', {}, packagedBuild(collector.address));

const RAW_ID = /[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}/;

const userId = () => owner.server.account('owner').userId;
const usage = () => eventsOf(owner.server.documents, 'product-usage', userId());
/**
 * Searches the serialized report, wherever the text may sit, and returns the first match or
 * undefined. Quotes inside a string value are escaped there, so a search text has to look as JSON
 * writes it.
 */
const reportWith = (text: string) =>
  collector.reports.find((each) => JSON.stringify(each).includes(text));

/** Reads after a turn to another program and back, which sends what is queued. */
const afterBlur =
  <T>(read: () => T) =>
  async () => {
    // Runs at each attempt of a poll, so every retry sends again before it reads. The focus is
    // back when `read` is called.
    await setFocus(owner, false);
    await setFocus(owner, true);
    return read();
  };

it("books the time on a client's tab when the user turns to another program", async () => {
  await setFocus(owner, true);
  const before = Date.now();
  await owner.openClient('Aylin');
  const opened = Date.now();
  await expect.poll(() => Date.now() - opened).toBeGreaterThan(1000);
  await setFocus(owner, false);
  // Spans without a client are left out. The single expected entry therefore also means that the
  // repeated changes of focus add no second span for a client.
  const spans = () => spansOf(owner.server.documents, userId()).filter((span) => span.client_id);
  await expect
    .poll(afterBlur(spans))
    .toMatchObject([{ client_id: owner.idOf('Aylin'), feature_area: 'progress_review' }]);
  // An upper bound: the booked time can't exceed what has passed since just before the client was
  // opened. If 4 seconds have gone by, a span of 60 fails.
  expect(spans()[0]?.duration_seconds).toBeLessThanOrEqual((Date.now() - before) / 1000);
});

it('reports screens, features and flows without a client, until usage is switched off', async () => {
  const { page, app } = owner;
  // Driven input doesn't reach the display, which calls its user idle after a minute.
  vi.spyOn(app.desktop.power, 'idleSeconds').mockReturnValue(0);
  await setFocus(owner, true);
  await page.keyboard.press('Control+k');
  await page.getByRole('dialog').waitFor();
  await page.keyboard.press('Escape');
  const invitations = await owner.openTab({ type: 'admin-invitations' });
  await invitations.getByRole('button', { name: 'Invite somebody' }).click();
  await invitations.getByLabel('E-mail address').fill('neu@mail.example');
  await invitations.getByRole('button', { name: 'Create invitation' }).click();
  // Other events, other fields and any order are allowed, since opening pages may report more than
  // these four.
  await expect.poll(afterBlur(usage)).toEqual(
    expect.arrayContaining(
      [
        { kind: 'screen', name: 'command_palette' },
        { kind: 'active', name: 'admin_invitations' },
        { kind: 'feature', name: 'client_invite_sent', screen: 'admin_invitations' },
        { kind: 'flow', name: 'client_invite', result: 'completed' },
      ].map((event) => expect.objectContaining(event)),
    ),
  );
  expect(JSON.stringify(usage())).not.toMatch(new RegExp(`Aylin|neu@|${owner.idOf('Aylin')}`));

  const about = await owner.openTab({ type: 'settings', params: { section: 'about' } });
  await about.getByRole('switch', { checked: true }).click();
  await about.getByRole('switch', { checked: false }).waitFor();
  const foods = await owner.openTab({ type: 'food-database' });
  await foods.getByPlaceholder('Search by name or barcode').fill('Hafer');
  const searches = () => eventsOf(owner.server.documents, 'search-events', userId());
  // The search event still has to arrive with usage switched off. Its arrival shows that sending
  // took place, which gives the missing food_database below its meaning.
  await expect.poll(afterBlur(searches)).toMatchObject([{ domain: 'food', query: 'Hafer' }]);
  expect(usage().map(({ name }) => name)).not.toContain('food_database');
});

it("reports a page's uncaught error without ids and addresses", async () => {
  const text = `No plan for ${owner.idOf('Aylin')} (aylin@mail.example)`;
  await owner.page.evaluate(`dispatchEvent(new ErrorEvent('error', { message: '${text}' }))`);
  // The id must have shrunk to eight characters and the address to a placeholder. The pattern is
  // anchored at both ends, so nothing may be left over around them.
  await expect
    .poll(() => reportWith('window.onerror'))
    .toMatchObject({
      release: `quorvandel-desktop@${owner.app.desktop.app.version}`,
      exception: {
        values: [{ value: expect.stringMatching(/^No plan for \w{8} \(\[redacted\]\)$/) }],
      },
    });
  // Covers the whole report and not just the message, as an id could also travel in another field.
  expect(JSON.stringify(reportWith('window.onerror'))).not.toMatch(RAW_ID);
});

it('notes a stall while the main loop is blocked, and reports it without anything personal', async () => {
  const { measureDesktopPerformance } = await import('../src/main/services/performance/telemetry');
  const journal = () =>
    readFileSync(join(owner.app.desktop.app.userData, 'performance/journal.jsonl'), 'utf8');
  // Compared as plain text, so the order of the keys matters as well as their values.
  const noted = '"kind":"main.stall","operation":"storage.read","metadata":{"table":"tasks"}';
  // Blocks the thread on purpose. The word stays 0 and nobody wakes the wait, so each one lasts
  // its 200 ms; 300 looks make at most about 60 seconds. Nothing else on this thread runs between
  // the looks, so a line that appears meanwhile was written without the main loop's help. An await
  // here would free the loop and end the stall.
  const isNoted = measureDesktopPerformance('storage.read', { table: 'tasks' }, () => {
    const word = new Int32Array(new SharedArrayBuffer(4));
    for (let look = 0; look < 300 && !journal().includes(noted); look++)
      Atomics.wait(word, 0, 0, 200);
    return journal().includes(noted);
  });
  expect(isNoted).toBe(true);
  // Written without spaces, as JSON.stringify puts it, because reportWith compares text.
  const fingerprint = '["desktop-performance","main.stall","storage.read"]';
  await expect.poll(() => reportWith(fingerprint)).toBeDefined();
  const report = reportWith(fingerprint);
  expect(asRecord(report?.extra).performance).toMatchObject({
    recovered: false,
    context: { ui: { screen: expect.any(String) } },
  });
  expect(JSON.stringify(report)).not.toMatch(RAW_ID);
  // Looks for mail addresses of the test accounts, the usual beginning of a JSON Web Token and the
  // loopback address.
  expect(JSON.stringify(report)).not.toMatch(/@\w+\.example|eyJ|127\.0\.0\.1/);
});
