/*
 * Runs the main process against a company-sized server and checks that background syncing alone
 * sends no writes. After a first sync the request journal is emptied; then five rounds of changes
 * made straight in the server's database, each followed by half a day and another sync, must leave
 * only reads and messages about the app itself. All steps share the one signed-in `app`.
 */
import { randomUUID } from 'node:crypto';
import { asRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { TABLES, tableNames } from '@shared/sdk/schema/tables';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { type RunningMain, runMain } from './testing/running-main';

let app: RunningMain;
beforeAll(async () => {
  // Only `Date` is faked: the test can jump ahead by half days while real timers keep requests and
  // waits going.
  vi.useFakeTimers({ toFake: ['Date'] });
  app = await runMain(undefined, { size: 'company' });
  await app.signIn('owner');
}, 60_000);
afterAll(async () => {
  await app.release();
  vi.useRealTimers();
});

/** That it is signed in and how it fares, and which messages have arrived. */
const ABOUT_ITSELF = /\/(auth|diagnostics|presence|staff\/activity)\b|\/delivered$/;

/** Neither changes what a row says of its client. */
const isLink = (column: string) => /^id$|_id$|_by$|^created_at$/.test(column);

/** Of every kind, others add some rows, delete some, and make some say what another one has said. */
function haveOthersWork(round: number) {
  const { database } = app.server;
  const { userId } = app.server.account('owner');
  for (const table of tableNames) {
    const { key = 'id' } = TABLES[table];
    // The owner's own rows stay as they are, so the signed-in account isn't changed or deleted.
    const rows = database.find(table, (row) => row[key] !== userId && row.user_id !== userId);
    for (const [place, row] of rows.slice(0, 10).entries()) {
      // Round 0 pairs each row with itself; in round 1 the row at place 2 takes over what the row
      // at place 3 says. Link columns are left out, so it keeps its id and its client.
      const other = rows[(place + round) % rows.length] ?? {};
      const said = Object.entries(other).filter(([column]) => !isLink(column));
      const changed = { ...row, ...Object.fromEntries(said) };
      // Of ten rows, places 0, 3, 6 and 9 add a copy under a new id, place 4 is deleted, and the
      // other five are overwritten.
      if (place % 3 === 0) database.write(table, { ...changed, [key]: randomUUID() });
      else if (place === 4) database.delete(table, String(row[key]));
      else database.write(table, changed);
    }
  }
}

it('writes nothing into the records of the company while nobody uses it, whatever others do', async () => {
  const { sdkSyncService } = await import('./services/sync/sdk-sync-service');
  const { mirrorReader } = await import('./services/persistence/reader/mirror-reader');
  const { journal, database } = app.server;
  const pass = () =>
    vi.waitUntil(async () => (await sdkSyncService.runBackgroundSync()) === 'complete', 30_000);
  await pass();
  // Requests from the sign-in and the first sync don't count.
  journal.clear();
  for (let round = 0; round < 5; round++) {
    haveOthersWork(round);
    vi.setSystemTime(Date.now() + DAY_MS / 2);
    await pass();
  }
  // Sends whatever the last one has left.
  await pass();
  await journal.idle();

  const habitsIn = (rows: readonly object[]) => new Set(rows.map((row) => asRecord(row).id));
  // Shows that the others' changes did reach the mirror; otherwise an idle sync would pass the
  // check below as well.
  expect(habitsIn(mirrorReader.rows('habits', {}))).toEqual(habitsIn(database.find('habits')));
  const sent = journal.requests.flatMap(({ method, target, body }) =>
    ['GET', 'HEAD'].includes(method) || ABOUT_ITSELF.test(target)
      ? []
      : `${method} ${target} ${body}`,
  );
  expect(sent).toEqual([]);
}, 60_000);
