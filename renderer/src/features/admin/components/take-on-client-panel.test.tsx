/*
 * Tests the form for a client who is already chosen: which notice an existing contract brings, and
 * how the end date is checked. The contracts come from the stubbed page bridge, while the entity
 * stub answers with empty lists.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TakeOnClientPanel } from './take-on-client-panel';

signedIn();

// Each row gives a status, further fields and the expected notice. An active contract whose end
// date has passed counts as over, so the third row expects the advice to renew. The archived one
// expects no notice.
it.each([
  ['active', {}, /hat schon einen Vertrag: Premium/],
  ['pending', {}, /wird schon ein Vertrag vorbereitet/],
  ['active', { end_date: '2020-12-31' }, /hatte schon einen Vertrag: Premium.* Verlängere/],
  ['archived', { end_date: '2020-12-31' }, null],
])('tells of a contract that is %s %o', async (status, fields, notice) => {
  const contract = { id: 'k', title: 'Premium', start_date: '2020-01-01', status, ...fields };
  // An older, terminated contract comes along in each case, so the notice has to pick Premium and
  // not Basis.
  const first = { id: 'f', title: 'Basis', start_date: '2019-01-01', end_date: '2019-12-31' };
  const getClientContracts = vi.fn(async () => ok([contract, { ...first, status: 'terminated' }]));
  stubBridge({ getClientContracts });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(
    <TakeOnClientPanel initialClientId="kim" onCreated={() => {}} onCancel={() => {}} />,
    withCache(),
  );
  // Where no notice is expected there is no text to wait for, so the test waits for the contracts
  // instead.
  if (notice) await screen.findByText(notice);
  else await vi.waitFor(() => expect(getClientContracts).toHaveResolved());
  expect(screen.queryAllByRole('status')).toHaveLength(notice ? 1 : 0);
});

// Without a start the end is measured against today, so 2020-12-31 is refused. Once the start is
// 2020-01-01, the same end is valid.
it('refuses an end before today while no start is given', () => {
  stubBridge({ getClientContracts: async () => ok([]) });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(
    <TakeOnClientPanel initialClientId="kim" onCreated={() => {}} onCancel={() => {}} />,
    withCache(),
  );
  fireEvent.change(screen.getByLabelText('Ende'), { target: { value: '2020-12-31' } });
  screen.getByText('Das Ende liegt vor dem Beginn.');
  fireEvent.change(screen.getByLabelText('Beginn'), { target: { value: '2020-01-01' } });
  expect(screen.queryByText('Das Ende liegt vor dem Beginn.')).toBeNull();
});
