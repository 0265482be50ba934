/*
 * Checks the time zone decision twice: as a pure function over a table of facts, and through the
 * rendered dialog with a stubbed bridge. The dialog tests share the signed-in account and the
 * lookup store, which `start` fills with a distant zone before it renders. Button names are
 * German, the language these tests run in.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { Toaster } from '@/components/ui/toaster';
import { detectTimezone } from '@/lib/timezones';
import { resetAccount } from '@/stores/account-reset';
import { useLookupStore } from '@/stores/lookup-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { decideTimezoneAction, type TimezoneReconcileInput } from './timezone-action';
import { TimezoneReconciler } from './timezone-reconciler';

// Each row overrides the defaults below, and the empty row shows that those alone lead to a
// prompt. A zone of one space is trimmed to nothing and adopted even after a prompt, because that
// case is decided first. A refusal counts for its own zone: one for Tokyo doesn't silence
// Helsinki.
it.each<[Partial<TimezoneReconcileInput>, string]>([
  [{ profileLoaded: false, profileTimezone: undefined }, 'none'],
  [{ profileTimezone: ' ', promptedThisSession: true }, 'adopt'],
  [{ machineTimezone: undefined }, 'none'],
  [{ machineTimezone: 'Europe/Rome' }, 'none'],
  [{}, 'prompt'],
  // The same clock as Vienna in winter only.
  [{ machineTimezone: 'Africa/Lagos' }, 'prompt'],
  [{ profileTimezone: 'Mars/Olympus' }, 'prompt'],
  [{ promptedThisSession: true }, 'none'],
  [{ dismissedForZone: 'Europe/Helsinki' }, 'none'],
  [{ dismissedForZone: 'Asia/Tokyo' }, 'prompt'],
])('with a profile in Vienna, a machine in Helsinki and %j: %s', (facts, kind) => {
  // Pinned to January, when Lagos and Vienna are both at UTC+1. Comparing that moment alone would
  // find no difference, so the Lagos row demands a look at the rest of the year.
  const action = decideTimezoneAction({
    machineTimezone: 'Europe/Helsinki',
    profileTimezone: 'Europe/Vienna',
    profileLoaded: true,
    promptedThisSession: false,
    dismissedForZone: null,
    now: new Date('2026-01-10T12:00:00Z'),
    ...facts,
  });
  expect(action.kind).toBe(kind);
});

describe('a profile in another zone than the machine', () => {
  signedIn();
  afterEach(() => act(resetAccount));
  function start() {
    // Chatham is 12:45 or 13:45 ahead of UTC, so practically every machine that runs this gets the
    // dialog.
    useLookupStore.getState().updateProfile({ id: ACCOUNT.userId, timezone: 'Pacific/Chatham' });
    return render(<TimezoneReconciler />);
  }

  it('is updated together with the quiet hours, for the account that was asked', async () => {
    const updateOwnProfile = vi.fn(async () => ({ success: true }));
    const updateNotificationPrefs = vi.fn(async () => ({ success: true }));
    stubBridge({ updateOwnProfile, updateNotificationPrefs });
    start();
    await userEvent.click(screen.getByRole('button', { name: 'Aktualisieren' }));
    const patch = { timezone: detectTimezone() };
    const { userId, companyId } = ACCOUNT;
    expect(updateOwnProfile.mock.calls).toEqual([[patch, { userId, companyId }]]);
    expect(updateNotificationPrefs.mock.calls).toEqual([[patch]]);
    expect(useLookupStore.getState().getProfile(userId)).toMatchObject(patch);
  });

  it('says so when it could not be updated', async () => {
    // The failure comes as a response, not a rejection, and must still reach the toast.
    stubBridge({ updateOwnProfile: async () => ({ success: false, error: 'fetch failed' }) });
    start();
    render(<Toaster />);
    await userEvent.click(screen.getByRole('button', { name: 'Aktualisieren' }));
    await screen.findByText(/Server ist nicht erreichbar/);
  });

  it('is kept without further questions, until another account signs in', async () => {
    const first = start();
    await userEvent.click(screen.getByRole('button', { name: 'Beibehalten' }));
    // Unmounting drops the ref that remembers the prompt, so the silence after the second start
    // comes from the stored refusal.
    first.unmount();
    const second = start();
    fireEvent.focus(window);
    expect(screen.queryByRole('alertdialog')).toBeNull();
    second.unmount();
    // The reset has to take the refusal with it: the same zones now lead to the dialog again.
    resetAccount();
    start();
    screen.getByRole('alertdialog');
  });
});
