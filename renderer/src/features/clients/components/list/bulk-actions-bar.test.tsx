/*
 * Archives the contracts of one client through the real bar and its dialog, and checks which
 * updates go out and in which order. The bridge and the entity API are stubbed, so the recorded
 * calls are the only trace of the writes.
 */
import { addDays } from '@shared/days/civil-day';
import { packCoaching } from '@shared/people/company-coaching';
import { todayLocalKey } from '@shared/text/format-date';
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { BulkActionsBar } from './bulk-actions-bar';

signedIn();
beforeAll(() => showLanguage('en'));

it('archives a renewal before the contract that this reopens', async () => {
  // The bar offers archiving only to those who may edit contracts, so the role is set before the
  // render.
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  // One day is 86,400,000 ms, so the renewal was made yesterday. It starts in nine days, which
  // puts now between the two.
  const renewed_at = new Date(Date.now() - 86_400_000).toISOString();
  const start_date = addDays(todayLocalKey(), 9);
  const client_id = 'felix';
  // Status and state disagree: the renewal has archived this contract, yet it is still active.
  const old = {
    ...{ id: 'old', client_id, status: 'archived', state: 'active' },
    ...{ start_date: '2020-01-01', ended_at: renewed_at },
  };
  const renewal = {
    ...{ id: 'next', client_id, status: 'active', state: 'upcoming', start_date },
    ...{ renewed_from_id: 'old', renewed_at },
  };
  const rows = [old, renewal];
  const coaching = packCoaching({ roles: [], contracts: rows, assignments: [] });
  stubBridge({ getCompanyCoaching: async () => ok(coaching) });
  const update = vi.fn(async (_id: string, _changes: object) => ok(null));
  vi.stubGlobal('api', { entity: () => ({ update }) });
  const onSelect = vi.fn();
  render(<BulkActionsBar clientIds={[client_id]} onSelect={onSelect} />, withCache());

  await userEvent.click(screen.getByRole('button', { name: 'Archive contracts' }));
  await screen.findByText(/The plans go on in the client’s app/);
  await userEvent.click(screen.getByRole('button', { name: 'Archive' }));
  await waitFor(() => expect(onSelect).toHaveBeenCalledWith([]));
  // The renewal goes first. Archiving it reopens the old contract, so an old one archived before
  // it would end up open again.
  expect(update.mock.calls).toEqual([
    ['next', { status: 'archived' }],
    ['old', { status: 'archived' }],
  ]);
});
