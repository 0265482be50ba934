import { expect, it } from 'vitest';
import { trainingApp } from '../../training/testing/training-app';

const app = trainingApp();
const client = () => ({ clientUserId: app.contract.clientId, clientContractId: app.contract.id });

it('takes the viewer from the session, whatever the page claims', async () => {
  const { database } = app.server;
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
  const sloppy = { ...client(), types: ['nonsense'], from: '2026-02-30', limit: 0, cursor: 7 };
  const response = await app.main.ask('clientActivity:list', sloppy);
  expect(response).toEqual(await app.call('clientActivityList', client()));
  expect(JSON.stringify(response)).toContain('Knee');
  expect(await app.call('clientActivityList', { ...client(), clientContractId: '' })).toMatchObject(
    { error: 'clientContractId is required' },
  );
});
