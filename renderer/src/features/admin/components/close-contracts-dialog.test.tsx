/*
 * Checks which sentences the closing dialog puts in its message, depending on when a contract
 * begins and whether it is closed already, and what it says without contracts. The days are
 * counted from today, so the cases hold on whatever day the tests run.
 */
import { addDays } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { render, screen } from '@testing-library/react';
import { beforeAll, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { CloseContractsDialog } from './close-contracts-dialog';

signedIn();
beforeAll(() => showLanguage('en'));

it.each([
  [-9, 'active', /ends today/],
  [9, 'active', /the contract before it runs on/],
  [-9, 'terminated', /^The plans go on in the client’s app/],
] as const)(
  'says what ends with a contract that begins in %i days and is %s',
  (days, status, text) => {
    // With -9 the contract began nine days ago and counts as running; with 9 it is still upcoming.
    // The terminated one adds no sentence of its own, which the ^ in its pattern checks: the
    // general message must come first.
    const start_date = addDays(todayLocalKey(), days);
    const contracts = [{ id: 'k', client_id: 'felix', status, state: status, start_date }];
    render(<CloseContractsDialog contracts={contracts} onClose={vi.fn()} />, withCache());
    screen.getByText(text);
  },
);

it('asks for nothing where no contract is left', () => {
  render(<CloseContractsDialog contracts={[]} onClose={vi.fn()} />, withCache());
  screen.getByText('No contract is left to archive');
});
