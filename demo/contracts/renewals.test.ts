/*
 * Checks against a running demo server that the renewal report lists contracts by when they end,
 * not by when they are renewed. The list is taken before any change, compared after an early
 * renewal, and read again after a termination, so the steps depend on their order.
 */
import { addDays } from '@shared/days/civil-day';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { TestClient } from '../testing/client';

const RENEWALS = '/api/v1/analytics/staff/contracts/renewals';

let server: DemoServer;
let owner: TestClient;

beforeAll(async () => {
  server = await startDemoServer();
  owner = await TestClient.signIn(server, server.account('owner'));
});
afterAll(() => server.close());

test('reports a contract once it is over, not when it is renewed ahead of time', async () => {
  const { database } = server;
  const today = database.clock.today();
  // Skips the header and picks the first and fifth columns, the id and the end date. Each call
  // also checks that the JSON route counts as many contracts as the CSV has rows.
  const endedIds = async () => {
    const { text } = await owner.get(`${RENEWALS}.csv`);
    const ended = text.trim().split(/\r?\n/).slice(1);
    expect((await owner.get(RENEWALS)).body.ended_count).toBe(ended.length);
    return ended.map((line) => line.split(',')).map(([id, , , , end]) => [id, end]);
  };
  const before = await endedIds();
  // Two contracts that run for more than another week, so neither can be in the report yet.
  const [renewed, terminated] = database.find(
    'client_contracts',
    ({ status, end_date }) => status === 'active' && String(end_date) > addDays(today, 7),
  );
  const renewal = await owner.send('POST', `/api/v2/staff/contracts/${renewed?.id}/renew`, {});
  expect(renewal.status).toBe(201);
  // Renewing archives the old contract at once, but its last day is still ahead, so the report
  // must not change.
  expect(await endedIds()).toEqual(before);

  // Its last day is read in UTC, where another day than here may have begun.
  const ended_at = `${today}T00:00:00.000000Z`;
  database.write('client_contracts', { id: terminated?.id, status: 'terminated', ended_at });
  expect(await endedIds()).toContainEqual([terminated?.id, today]);
});
