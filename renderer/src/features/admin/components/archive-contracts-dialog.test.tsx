/*
 * Tests what the archive dialog says about the contracts it gets, what it shows for none, and how
 * it archives a renewal that has not begun. Start dates are counted from today, so the cases stay
 * past or upcoming on whatever day the tests run.
 */
import { addDays } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ArchiveContractsDialog } from './archive-contracts-dialog';

signedIn();
beforeAll(() => showLanguage('en'));

// Begun nine days ago, the contract is running; nine days ahead, it is upcoming. For the
// terminated one the pattern ends in $, so neither of the two extra sentences may follow the
// general message.
it.each([
  [-9, 'active', /ends today/],
  [9, 'active', /the contract before it runs on/],
  [-9, 'terminated', /own filter\.$/],
] as const)(
  'says what ends with a contract that begins in %i days and is %s',
  (days, status, text) => {
    const start_date = addDays(todayLocalKey(), days);
    const contracts = [{ id: 'k', client_id: 'felix', status, state: status, start_date }];
    render(<ArchiveContractsDialog contracts={contracts} onClose={vi.fn()} />, withCache());
    screen.getByText(text);
  },
);

it('asks for nothing where no contract is left', () => {
  render(<ArchiveContractsDialog contracts={[]} onClose={vi.fn()} />, withCache());
  screen.getByText('No contract is left to archive');
});

it('leaves the contract before a renewal as agreed, also when only the second try succeeds', async () => {
  const renewed_at = new Date().toISOString();
  const start_date = addDays(todayLocalKey(), 9);
  const renewal = { id: 'next', status: 'active', start_date, renewed_from_id: 'old', renewed_at };
  // It ended at the very instant the other was renewed, and has to be active again once the
  // renewal is archived.
  const old = { id: 'old', status: 'archived', start_date: '2020-01-01', ended_at: renewed_at };
  let fails = true;
  async function update(id: string, changes: object) {
    // Only writing the old contract fails, and as a reply with an error rather than a rejected
    // promise.
    if (id === 'old' && fails) return { success: false, error: 'No answer' };
    // Changes the fixtures themselves, so that the second try reads what the first one left and
    // the last assertion sees the final states.
    Object.assign(id === 'old' ? old : renewal, changes);
    return ok(null);
  }
  stubBridge({ getClientContracts: async () => ok([renewal, old]) });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(renewal), update }) });
  const onClose = vi.fn();
  const contracts = [{ id: 'next', client_id: 'felix' }];
  render(<ArchiveContractsDialog contracts={contracts} onClose={onClose} />, withCache());

  await userEvent.click(screen.getByRole('button', { name: 'Archive' }));
  await screen.findByRole('alert');
  // Switched only after the alert is there, so the first try has surely failed.
  fails = false;
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }));
  // The empty list means that no contract was left unarchived.
  await waitFor(() => expect(onClose).toHaveBeenCalledWith([]));
  expect([old.status, renewal.status]).toEqual(['active', 'archived']);
});
