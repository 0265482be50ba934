/*
 * Checks in a running app, with a test server behind it, that withdrawn health data is hidden at
 * once, removed in the background and brought back after a new grant. Most tests store consent
 * rows in the mirror, call followPull as a download would, and then look at the withheld scopes or
 * at the values that can still be read. All tests share one app and its mirror, so they use fresh
 * random ids to keep apart. Services are imported inside the tests, and again after a restart,
 * because the restarted app has its own instances.
 */
import { randomUUID } from 'node:crypto';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

/**
 * Reassigned by the tests that restart the app, so afterAll releases the last one.
 */
let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
  await app.signIn('trainer');
});
afterAll(() => app.release());

it('follows the withdrawals of hundreds of clients, and the grants that end them', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { sdkStorage } = await import('../persistence/sdk-storage');
  const { healthErasureState } = await import('../persistence/health/erasure-state');
  const consents = Array.from({ length: 250 }, () => ({
    id: randomUUID(),
    user_id: randomUUID(),
    company_id: app.server.companyId,
    category: 'vitals',
  }));
  // Counts clients, since the withheld scopes are keyed by client: 250 consents of 250 different
  // users give 250.
  const withholding = () =>
    healthErasureState.withheldScopes(app.server.account('trainer').userId).size;
  // The ids stay the same between calls, so the second call overwrites the withdrawals instead of
  // adding grants beside them.
  const pulled = (revoked_at: string | null) => {
    sdkStorage.storeRows(
      'health_data_consent',
      consents.map((row) => ({ ...row, revoked_at })),
    );
    sdkSyncService.purges.followPull('health_data_consent');
  };
  pulled('2026-01-01T00:00:00Z');
  // At once: a window could ask for the values in the next turn.
  expect(withholding()).toBe(250);
  pulled(null);
  // Only hiding has to be immediate; lifting it may take some turns of background work.
  await vi.waitFor(() => expect(withholding()).toBe(0), 30_000);
});

it('follows a client who shares again by a new consent, beside the withdrawn one', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { sdkStorage } = await import('../persistence/sdk-storage');
  const { healthErasureState } = await import('../persistence/health/erasure-state');
  const own = { company_id: app.server.companyId, user_id: randomUUID(), category: 'body' };
  const isWithheld = () =>
    healthErasureState.withheldScopes(app.server.account('trainer').userId).has(own.user_id);
  const pulled = (updated_at: string, answer: object) => {
    // A new id each time, so the earlier consents of this client stay stored beside the new one.
    const row = { ...own, id: randomUUID(), updated_at, revoked_at: null, ...answer };
    sdkStorage.storeRows('health_data_consent', [row]);
    sdkSyncService.purges.followPull('health_data_consent');
  };
  pulled('2026-01-01T00:00:00Z', { revoked_at: '2026-01-01T00:00:00Z' });
  expect(isWithheld()).toBe(true);
  // They were asked again, and haven't answered yet.
  pulled('2026-02-01T00:00:00Z', { granted_at: null });
  // An unanswered request has an empty revoked_at just like a grant, so granted_at has to tell
  // them apart.
  expect(isWithheld()).toBe(true);
  pulled('2026-03-01T00:00:00Z', { granted_at: '2026-03-01T00:00:00Z' });
  // The withdrawn row is still there, and the later grant has to outweigh it.
  expect(isWithheld()).toBe(false);
});

it('reads the consents again only after a download that has changed one', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { sdkStorage } = await import('../persistence/sdk-storage');
  const reads = vi.spyOn(sdkStorage, 'rawSelect');
  const readsOfOneCheck = () => {
    // Each check is measured alone, also when waitFor repeats it.
    reads.mockClear();
    sdkSyncService.purges.followPull('health_data_consent');
    // Other reads may go through rawSelect too, so only queries that look at revoked_at count.
    return reads.mock.calls.filter(([sql]) => sql.includes('revoked_at')).length;
  };
  // What the tests before withdrew may still be on its way out.
  await vi.waitFor(() => expect(readsOfOneCheck()).toBe(0), 20_000);
  const consent = { id: randomUUID(), user_id: randomUUID(), company_id: app.server.companyId };
  // This consent isn't withdrawn: any change to the table has to cause a new read, not just a
  // withdrawal.
  sdkStorage.storeRows('health_data_consent', [{ ...consent, category: 'body' }]);
  expect(readsOfOneCheck()).toBeGreaterThan(0);
  reads.mockRestore();
});

it('hides what many clients stop sharing at once in one step, before a window is served', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { sdkStorage } = await import('../persistence/sdk-storage');
  const { healthErasureState } = await import('../persistence/health/erasure-state');
  const trainer = app.server.account('trainer').userId;
  const clients = [randomUUID(), randomUUID(), randomUUID()];
  const revoked_at = '2026-01-01T00:00:00Z';
  const consent = { company_id: app.server.companyId, category: 'body', revoked_at };
  // Stored without followPull, so the orders below are what makes the app look at these rows.
  sdkStorage.storeRows(
    'health_data_consent',
    clients.map((user_id) => ({ ...consent, id: randomUUID(), user_id })),
  );
  // The spy still calls the real method, so the clients do get withheld.
  const steps = vi.spyOn(healthErasureState, 'reconcileSharing');
  // The first call queues a microtask and the other two only add their keys, so all three are
  // followed together.
  for (const client of clients) sdkSyncService.purges.health.purgeClientHealthData(client);
  // Microtasks run before setImmediate fires, so the orders have been followed by then.
  await new Promise(setImmediate);
  const withheld = healthErasureState.withheldScopes(trainer);
  // Comparing lists makes a failure name the clients that were missed.
  expect(clients.filter((client) => !withheld.has(client))).toEqual([]);
  expect(steps).toHaveBeenCalledOnce();
  steps.mockRestore();
});

it('tells the windows that a client shares again, also of rows that were only hidden', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { sdkStorage } = await import('../persistence/sdk-storage');
  const { onChangesAnnounced } = await import('../broadcast');
  const company_id = app.server.companyId;
  const [client, consent] = [randomUUID(), randomUUID()];
  const weight = () => sdkStorage.getRowById('profiles', client)?.weight_kg;
  const share = (revoked_at: string | null) => {
    const row = { id: consent, company_id, user_id: client, category: 'body', revoked_at };
    sdkStorage.storeRows('health_data_consent', [row]);
    sdkSyncService.purges.followPull('health_data_consent');
  };
  const profile = { id: client, company_id, weight_kg: 81.5 };
  sdkStorage.storeRows('profiles', [profile]);
  share('2026-01-01T00:00:00Z');
  await vi.waitFor(() => expect(weight()).toBeNull());
  // The server may send the whole row all the same.
  sdkStorage.storeRows('profiles', [profile]);
  // No check has run since the row was stored again, so the standing withdrawal alone has to hide
  // the weight.
  expect(weight()).toBeNull();

  // Notes the weight that a window would read at the moment it is told. An announcement before the
  // grant takes effect adds null, which doesn't satisfy the wait below.
  const announced: unknown[] = [];
  const release = onChangesAnnounced((table) => {
    if (table === 'profiles') announced.push(weight());
  });
  share(null);
  await vi.waitFor(() => expect(announced).toContain(81.5));
  release();
});

it('hides what is withheld also in rows that a server route returns', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { sdkStorage } = await import('../persistence/sdk-storage');
  const [client, company_id] = [randomUUID(), app.server.companyId];
  const denial = { user_id: client, category: 'body', revoked_at: '2026-01-01T00:00:00Z' };
  sdkStorage.storeRows('health_data_consent', [{ id: randomUUID(), company_id, ...denial }]);
  sdkSyncService.purges.followPull('health_data_consent');
  await sdkSyncService.applyCommittedRows('profiles', [
    { id: client, company_id, weight_kg: 81.25 },
  ]);
  const { page } = await app.shown('window');
  const announced = () => page.received('sync:changes:profiles');
  // The row has to arrive first, or the missing weight below would prove nothing.
  await vi.waitFor(() => expect(JSON.stringify(announced())).toContain(client));
  expect(JSON.stringify(announced())).not.toContain('81.25');
});

it('finishes after a restart what the server ordered to forget, though the consent is live', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const first = await import('../persistence/sdk-storage');
  const company_id = app.server.companyId;
  const [user_id, category] = [randomUUID(), 'body'];
  // The consent is live, so only the server's order can be the reason for withholding.
  const consent = { id: randomUUID(), company_id, user_id, category, revoked_at: null };
  first.sdkStorage.storeRows('health_data_consent', [consent]);
  // Enough rows that the removal, which goes in steps, is still under way at the restart.
  const weights = Array.from({ length: 2000 }, () => ({
    id: randomUUID(),
    company_id,
    user_id,
    metric_key: 'body_weight',
  }));
  first.sdkStorage.storeRows('metric_entries', weights);
  const goal = { id: randomUUID(), company_id, user_id, current_value: 81 };
  first.sdkStorage.storeRows('client_goals', [{ ...goal, linked_metric_keys: '["body_weight"]' }]);
  sdkSyncService.purges.health.purgeClientHealthData(user_id, [category]);
  // Takes the storage as a parameter because it is asked before and after the restart.
  const left = (storage: typeof first.sdkStorage) =>
    storage.getRows('metric_entries', true, true).filter((row) => row.user_id === user_id).length;
  expect(left(first.sdkStorage)).toBeGreaterThan(0);

  app = await runMain(app);
  const { sdkStorage } = await import('../persistence/sdk-storage');
  // The rows have outlived the restart, so it is the new run that removes them.
  expect(left(sdkStorage)).toBeGreaterThan(0);
  await vi.waitFor(() => expect(left(sdkStorage)).toBe(0), 20_000);

  const { healthErasureState } = await import('../persistence/health/erasure-state');
  const restarted = await import('./sdk-sync-service');
  const trainer = app.server.account('trainer').userId;
  // The withholding ends once the order is carried out and struck off, because the live consent
  // counts again from then on.
  await vi.waitFor(() => {
    restarted.sdkSyncService.purges.followPull('health_data_consent');
    expect(healthErasureState.withheldScopes(trainer).has(user_id)).toBe(false);
  }, 20_000);
  // The goal was redacted in its stored row, so lifting the withholding doesn't bring its value
  // back.
  expect(sdkStorage.getRowById('client_goals', goal.id)).toMatchObject({
    current_value: null,
    consent_state: 'consent_missing',
  });
});

it('brings back after a restart what a client shares again', async () => {
  const { database, companyId } = app.server;
  const trainer = app.server.account('trainer').userId;
  // Goes from the trainer's assignment over its contract to a client whose profile the trainer may
  // download.
  const [care] = database.find('client_trainer_assignments', (row) => row.trainer_id === trainer);
  const client = String(database.get('client_contracts', care?.client_contract_id)?.client_id);
  database.write('profiles', { id: client, weight_kg: 81.5 });
  const consent = { id: randomUUID(), company_id: companyId, user_id: client, category: 'body' };
  // Reads the raw row, so null means that the value has left the mirror and isn't merely hidden.
  const weight = async () =>
    (await import('../persistence/sdk-storage')).sdkStorage.getRawRowById('profiles', client)
      ?.weight_kg;
  const share = async (revoked_at: string | null) => {
    database.write('health_data_consent', { ...consent, revoked_at });
    await (await import('./sdk-sync-service')).sdkSyncService.syncSingleTable(
      'health_data_consent',
    );
  };
  await vi.waitFor(async () => {
    // The first one may join a pull that has begun before the change.
    await app.ask('profiles:sync');
    expect(await weight()).toBe(81.5);
  }, 20_000);
  await share('2026-01-01T00:00:00Z');
  await vi.waitFor(async () => expect(await weight()).toBeNull());
  await share(null);
  // Restarted right after the grant, so the weight has to come back even if the first run had no
  // time to fetch it.
  app = await runMain(app);
  await vi.waitFor(async () => expect(await weight()).toBe(81.5), 20_000);
});
