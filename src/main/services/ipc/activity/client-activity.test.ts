/*
 * Sends activity requests to a main process with a test server behind it, and checks how far a
 * page can influence the answers. app.data gives the content of a successful answer, and app.call
 * the whole response, which the refusals need.
 */
import { expect, it } from 'vitest';
import { trainingApp } from '../../training/testing/training-app';

const app = trainingApp();
/**
 * A function, so the contract is looked up when a test runs and not while the file loads.
 */
const client = () => ({ clientUserId: app.contract.clientId, clientContractId: app.contract.id });

it('fetches the activity that a nutrition plan credits, though no other screen asked for it', async () => {
  const { clientUserId: user_id, clientContractId: client_contract_id } = client();
  const day = new Date().toISOString().slice(0, 10);
  const mode = { activity_allowance_mode: 'add_active' };
  await app.given('health_data_consent', { user_id, category: 'activity', granted_at: day });
  await app.given('nutrition_plans', { user_id, client_contract_id, ...mode });
  // Written straight into the server's database and not through app.given, so the app has to fetch
  // the entry by itself.
  app.server.database.write('metric_entries', {
    ...{ company_id: app.server.companyId, user_id, source_type: 'apple_health' },
    ...{ metric_key: 'active_energy_kcal', value_number: 600, measured_at: `${day}T12:00:00Z` },
  });
  const range = { clientUserId: user_id, from: day, to: day };
  const energy = async () => (await app.data('clientActivityCalendarFacts', range)).activeEnergy;
  // Polled, because the first answers may come before the entry has arrived.
  await expect.poll(energy).toMatchObject([{ day, value: 600 }]);
});

it('takes the viewer from the session, whatever the page claims', async () => {
  const { database } = app.server;
  // With every consent of the client revoked the metric must be withheld, and a claimed role of
  // owner must not change that.
  for (const { id } of database.find(
    'health_data_consent',
    (row) => row.user_id === client().clientUserId,
  )) {
    await app.given('health_data_consent', { id, revoked_at: new Date().toISOString() });
  }
  const asked = { ...client(), metricKey: 'body_weight', metricKeys: ['body_weight'] };
  expect(
    await app.data('clientActivityMetricDetail', { ...asked, viewerRole: 'owner' }),
  ).toMatchObject({ withheld: true });
  const superseded = { code: 'ANALYTICS_READ_SUPERSEDED', details: { reason: 'identity' } };
  expect(
    await app.call('clientActivityMetricDetail', { ...asked, viewerUserId: asked.clientUserId }),
  ).toMatchObject(superseded);
  expect(
    await app.call('clientActivityMetricBands', { ...asked, companyId: 'another' }),
  ).toMatchObject(superseded);
});

it('drops sloppy options, and names a missing id', async () => {
  await app.given('client_notes', { user_id: client().clientUserId, content: 'Knee' });
  // The schema drops the unknown type, the impossible day and the numeric cursor. A limit of 0 is
  // a finite number and passes, so it is the feed that must give the usual page for it.
  const sloppy = { ...client(), types: ['nonsense'], from: '2026-02-30', limit: 0, cursor: 7 };
  const response = await app.main.ask('clientActivity:list', sloppy);
  expect(response).toEqual(await app.call('clientActivityList', client()));
  // Without this, two equal failures or two empty pages would satisfy the comparison above.
  expect(JSON.stringify(response)).toContain('Knee');
  expect(await app.call('clientActivityList', { ...client(), clientContractId: '' })).toMatchObject(
    { error: 'clientContractId is required' },
  );
});
