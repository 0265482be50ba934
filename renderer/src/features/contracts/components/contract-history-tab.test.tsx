/*
 * Checks the history tab against a stubbed bridge and server API: local changes must appear while
 * the pull is still running, and a failed read of the goals must offer a retry.
 */
import { render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import type { ClientContract } from '@/lib/contract-name';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { HistoryTab } from './contract-history-tab';

signedIn();

const CONTRACT = { id: 'contract', signed_at: '2026-01-01T00:00:00Z' } as ClientContract;

/**
 * A row of the audit log as the bridge returns it. `primary_key` ties it to the contract under
 * test.
 */
const edit = (id: string) => ({
  id,
  table_name: 'client_contracts',
  action: 'UPDATE',
  primary_key: { id: CONTRACT.id },
});

it('shows the mirrored changes without waiting for the server, then what it adds', async () => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  const log = [edit('mirrored')];
  // Lets the test decide when the pull ends. The placeholder is replaced at once, since a promise
  // runs its executor synchronously.
  let endPull = (_reply: unknown) => {};
  const pulled = new Promise((resolve) => {
    endPull = resolve;
  });
  // Copies `log` on each call, so the later push shows up only if the tab asks again.
  stubBridge({
    getContractChanges: async () => ({ success: true, data: [...log] }),
    pullAuditTrail: () => pulled,
  });
  const noRows = async () => ({ success: true, data: { items: [], total: 0 } });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: noRows }) });
  render(<HistoryTab contract={CONTRACT} />, { wrapper: withCache().wrapper });
  await screen.findByText('Vertrag bearbeitet');

  // The order matters: the row has to be in `log` before the pull ends, because its end is what
  // should trigger the second read.
  log.push(edit('pulled'));
  endPull({ success: true, data: 1 });
  await waitFor(() => expect(screen.getAllByText('Vertrag bearbeitet')).toHaveLength(2));
});

it('says that the goals could not be loaded', async () => {
  stubBridge({
    getContractChanges: async () => ok([]),
    pullAuditTrail: async () => ok(0),
  });
  // Only the goals fail here. The bridge answers normally, so the retry button can come from
  // nothing else.
  const failure = async () => ({ success: false, error: 'No', status: 400 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: failure }) });
  render(<HistoryTab contract={CONTRACT} />, withCache());
  await screen.findByText('Erneut versuchen');
});
