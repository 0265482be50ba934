/*
 * Tests that a plan closes once its contract is over and that typed words are offered again, that
 * the plan's own contract decides rather than the one chosen in the workspace, and that a contract
 * renewed early still counts for its trainer. The bridge and the entity API are stubbed, and each
 * test sets up its own contracts.
 */
import { addDays } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { beforeAll, expect, it, vi } from 'vitest';
import { UnsavedWordsBanner } from '@/app/banners/unsaved-words-banner';
import { useIsAssigned } from '@/hooks/use-assignment';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { showLanguage } from '@/i18n';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { contractScope, useClientDetailUiStore } from '@/stores/client-detail-ui-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientAccess } from './client-access';

signedIn();
beforeAll(() => showLanguage('en'));

/**
 * A minimal editor: the guard registers its text as unsaved, which gives the banner something to
 * offer after the editor is gone.
 */
function PlanNote() {
  const [text, setText] = useState('');
  useTypedTextGuard([text], () => setText(''), false);
  return <input value={text} onChange={({ target }) => setText(target.value)} />;
}

it.each([
  ['archived', true, /^This contract is archived\./],
  ['terminated', true, /^This contract is terminated\./],
  // Its end has passed.
  ['paused', true, /^This contract is expired\./],
  ['archived', false, null],
])('once a contract is %s, closes a tab (a plan: %s)', async (status, isPlan, reason) => {
  // Reassigned further down. The stub reads the variable on each call, so the refetch after the
  // invalidation returns the changed contract.
  let contract = { id: 'k', status: 'active', end_date: '2020-01-31' };
  stubBridge({ getClientContracts: async () => ok([contract]) });
  // One assignment comes back for this entity, and an empty page for any other name.
  const rows = { clientTrainerAssignments: [{ id: 'a' }] };
  vi.stubGlobal('api', {
    entity: (name: keyof typeof rows) => ({
      getPageAdvanced: async () => ok({ items: rows[name] ?? [] }),
    }),
  });
  const { cache, wrapper } = withCache();
  render(
    <EditorTabContext value="plan">
      <ClientAccess clientId="kim" planContractId={isPlan ? 'k' : undefined}>
        <PlanNote />
      </ClientAccess>
      <UnsavedWordsBanner />
    </EditorTabContext>,
    { wrapper },
  );
  // Typed while the contract is still active. The status makes the words differ from case to case.
  const words = `Slower, not ${status}`;
  await userEvent.type(screen.getByRole('textbox'), words);
  contract = { ...contract, status };
  await act(() => cache.invalidateQueries());
  if (reason) {
    await screen.findByText(reason);
    // The input is gone by now, so this finds the words in the banner.
    await screen.findByText(words);
  }
  expect(screen.queryAllByRole('textbox')).toHaveLength(reason ? 0 : 1);
});

it("keeps a plan open while its client's workspace shows a contract that is over", async () => {
  // Neither is active, and the stub below returns no assignments, so a plan's visibility depends
  // on the state of its own contract: pending stays open, archived closes.
  const contracts = [
    { id: 'next', status: 'pending' },
    { id: 'old', status: 'archived' },
  ];
  stubBridge({ getClientContracts: async () => ok(contracts) });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: async () => ok({ items: [] }) }) });
  const plan = (id: string) => (
    <ClientAccess clientId="kim" planContractId={id}>
      The plan of {id}
    </ClientAccess>
  );
  // Chooses the archived contract in the workspace, which must not close the plan under `next`.
  const selectedContracts = { [contractScope(ACCOUNT.companyId, 'kim')]: 'old' };
  useClientDetailUiStore.setState({ selectedContracts });
  render(
    <>
      {plan('next')}
      {plan('old')}
    </>,
    withCache(),
  );
  // Waiting for this first ensures that the contracts have loaded before the two checks below.
  await screen.findByText(/^This contract is archived\./);
  expect(screen.queryByText('The plan of next')).not.toBeNull();
  expect(screen.queryByText('The plan of old')).toBeNull();
});

it('lets the trainer of a contract that was renewed ahead of time coach until its end', async () => {
  const today = todayLocalKey();
  const renewed_at = new Date().toISOString();
  // The new contract starts in nine days, yet the old one is already archived, having ended at the
  // moment of renewal. Until the new one starts, the old one should still count.
  const contracts = [
    {
      id: 'next',
      status: 'active',
      start_date: addDays(today, 9),
      renewed_from_id: 'old',
      renewed_at,
    },
    { id: 'old', status: 'archived', start_date: addDays(today, -9), ended_at: renewed_at },
  ];
  stubBridge({ getClientContracts: async () => ok(contracts) });
  // Finds an assignment only if the filters ask for `old`. The hook can therefore become true only
  // by querying the old contract; asking for `next` alone would leave it false.
  const isAssigned = (query?: { filters: readonly { value?: unknown }[] }) =>
    JSON.stringify(query?.filters).includes('"old"');
  vi.stubGlobal('api', {
    entity: () => ({
      getPageAdvanced: async (query: Parameters<typeof isAssigned>[0]) =>
        ok({ items: isAssigned(query) ? [{ id: 'a' }] : [] }),
    }),
  });
  const { wrapper } = withCache();
  const { result } = renderHook(() => useIsAssigned('kim'), { wrapper });
  // Contracts and assignments load asynchronously, so the first result isn't final.
  await waitFor(() => expect(result.current).toBe(true));
});
