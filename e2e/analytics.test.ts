/*
 * Asks a running desktop app for analytics and contract data through its page and compares the
 * answers with rows in the test server's database. The helpers at the top build the request for a
 * portfolio and reduce its answer to a set of client ids, which the tests hold against a set taken
 * from the database. One workstation serves both groups, so order counts: the trainer's last test
 * signs out and closes the window, the owner's first test signs in again, and the tests after it
 * rely on that sign-in.
 */
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { describe, expect, it } from 'vitest';
import { ask, dataOf } from './support/bridge-calls';
import { signedInAs } from './support/workstation';

const staff = signedInAs('trainer');
const LIVE = { liveRead: true };

/**
 * The role only picks whose user id is sent, so the same role must already be signed in. The page
 * is read at call time because signing in again replaces it.
 */
const portfolioOf = (role: string) =>
  dataOf(
    staff.page,
    'computePortfolioMetrics',
    staff.server.account(role).userId,
    staff.server.companyId,
    LIVE,
  );

/**
 * As a set, a client listed in two bands counts once and the order of bands doesn't matter.
 */
const clientsIn = ({ clientSegments }: PortfolioMetrics) =>
  new Set(clientSegments.bands.flatMap(({ clients }) => clients.map(({ id }) => id)));

describe('a trainer', () => {
  it("gets a client's figures offline, with progress and one consistency score", async () => {
    const { page, server } = staff;
    const felix = staff.idOf('Felix Seidel');
    // Cut off before the first call, so both answers below have to come from what the workstation
    // already holds.
    await server.goOffline();
    // The list lives in the page because the callback runs there; void leaves evaluate nothing to
    // hand back.
    await page.evaluate(
      'window.percents = []; void desktopApi.onAnalyticsProgress(({ percent }) => percents.push(percent))',
    );
    const { engagement } = await dataOf(page, 'computeClientAnalytics', felix, LIVE);
    const { riverezu } = await dataOf(page, 'getClientPillars', felix, server.companyId);
    // Checked first, or two scores of zero would pass as equal.
    expect(engagement.score).toBeGreaterThan(0);
    expect(riverezu.score).toBe(engagement.score);
    expect(await page.evaluate('percents.at(-1)')).toBe(100);
    await server.goOnline();
  });

  it('sends one snapshot for two refreshes', async () => {
    const { page, server } = staff;
    const felix = staff.idOf('Felix Seidel');
    const snapshots = () =>
      server.database.find('client_analytics', (row) => row.user_id === felix);
    await dataOf(page, 'computeClientAnalytics', felix, { skipCache: true });
    await dataOf(page, 'computeClientAnalytics', felix, { skipCache: true });
    // Waiting for the first row alone could miss a second still under way, and waiting for idle
    // alone could end before anything was sent. Hence both, and then the count.
    await expect.poll(snapshots).not.toEqual([]);
    await server.journal.idle();
    expect(snapshots()).toHaveLength(1);
  });

  it('sees steps and sleep until the client withdraws consent', async () => {
    const { page, server } = staff;
    const clientId = staff.idOf('Felix Seidel');
    const keys = async () =>
      (await dataOf(page, 'getClientHealthPanel', { clientId })).series.map((s) => s.metricKey);
    // Without this, the empty list expected later would prove nothing.
    expect(await keys()).toEqual(expect.arrayContaining(['steps', 'sleep_asleep_min']));

    const revoked_at = new Date().toISOString();
    for (const { id } of server.database.find(
      'health_data_consent',
      (r) => r.user_id === clientId,
    )) {
      server.database.write('health_data_consent', { id, revoked_at });
    }
    await expect.poll(keys).toEqual([]);
    const requestsOfOneLook = async () => {
      // Cleared on each try, so that requests from earlier looks don't count against this one.
      server.journal.clear();
      expect(await keys()).toEqual([]);
      return server.journal.requests.filter(({ target }) => target.includes(`${clientId}/metric-`));
    };
    await expect.poll(requestsOfOneLook).toEqual([]);
  });

  it('has only the assigned clients in the portfolio', async () => {
    const { database } = staff.server;
    const { userId } = staff.server.account('trainer');
    // Assignments name a contract, not a client, so each is followed to its contract, where
    // client_id stands.
    const assigned = database
      .find('client_trainer_assignments', ({ trainer_id }) => trainer_id === userId)
      .flatMap((row) =>
        database.find('client_contracts', ({ id }) => id === row.client_contract_id),
      );
    // Keeps the comparison below from passing on two empty sets.
    expect(assigned.length).toBeGreaterThan(10);
    expect(clientsIn(await portfolioOf('trainer'))).toEqual(
      new Set(assigned.map((c) => c.client_id)),
    );
  });

  it('ends a running portfolio by signing out', async () => {
    const { app, page, server } = staff;
    // The arguments are pasted into page source, where JSON text reads as a plain literal.
    const args = JSON.stringify([
      server.account('trainer').userId,
      server.companyId,
      { ...LIVE, skipCache: true },
    ]);
    // Through the console, because the window closes. Several run, so that one is under way.
    const failures: unknown[] = [];
    // Picks out the response printed by the script below; it relies on success being the first
    // key.
    page.on('console', (line) => {
      if (line.text().startsWith('{"success"')) failures.push(JSON.parse(line.text()));
    });
    // Each run starts the next while it succeeds and prints the first failure, so work is in
    // progress whenever the logout takes hold.
    await page.evaluate(`
      const compute = () => desktopApi.computePortfolioMetrics(...${args})
        .then((response) => (response.success ? compute() : console.log(JSON.stringify(response))));
      for (let count = 0; count < 3; count += 1) compute();
      void desktopApi.logout();`);
    await app.window('sign-in');
    await expect
      .poll(() => failures)
      .toContainEqual(
        expect.objectContaining({
          code: 'ANALYTICS_READ_SUPERSEDED',
          details: { reason: 'identity' },
        }),
      );
    await expect.poll(() => page.isClosed()).toBe(true);
  });
});

describe('an owner', () => {
  const contractOf = (name: string) => {
    const clientId = staff.idOf(name);
    return String(
      staff.server.database.find('client_contracts', (c) => c.client_id === clientId)[0]?.id,
    );
  };

  it('has the whole company in the portfolio, but for those who have yet to begin', async () => {
    await staff.signIn(staff.app, 'owner');
    const { database } = staff.server;
    // A client with both a pending and another contract stays in, through the other one.
    const contracts = database.find('client_contracts', ({ status }) => status !== 'pending');
    expect(clientsIn(await portfolioOf('owner'))).toEqual(
      new Set(contracts.map((c) => c.client_id)),
    );
  });

  it('finds a renewal in the mirror when the call returns', async () => {
    const old = contractOf('Felix Seidel');
    // The row is read in the same script with no polling, so one that arrived later would fail the
    // test.
    const renewed = await staff.page.evaluate(`desktopApi.renewContract('${old}', {})
      .then(({ data }) => api.entity('clientContracts').get(data.id))`);
    expect(renewed).toMatchObject({ data: { renewed_from_id: old } });
  });

  it("can't renew while an edit is still waiting for the server", async () => {
    const { page, server } = staff;
    const id = contractOf('Aylin Krämer');
    // With each batch refused, the edit made below can't leave the queue.
    server.faults.always('POST /api/v1/sync/batch', { answer: { status: 503 } });
    // Drops the renewal request of the test before, which would spoil the last expectation.
    server.journal.clear();
    await page.evaluate(`api.entity('clientContracts').update('${id}', { title: 'Neu' })`);
    expect(await ask(page, 'renewContract', id, {})).toEqual({
      success: false,
      error: 'Contract changes are still syncing. Please try again.',
    });
    expect(server.journal.of('POST /api/v2/staff/contracts/:id/renew')).toEqual([]);
  });
});
