/*
 * Tests the parts of the profile page where data or a session could be lost: editing while the
 * profile changes elsewhere, a picture upload across a change of account, deletion, and signing
 * out with unsaved work. The tests put stubs in place of the bridge functions, drive the real
 * hooks and components, and then check which bridge calls were made and with what. The order of
 * the steps matters in most of them, because they check what happens between two events.
 */
import type { Person } from '@shared/people/person';
import { act, fireEvent, render, renderHook, screen, within } from '@testing-library/react';
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { annotationsOfClip } from '@/features/session-review/lib/account-annotations';
import { markOfDraft } from '@/features/session-review/lib/video-marks';
import { i18n } from '@/i18n';
import { openAccountStorage } from '@/stores/account-storage';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AccountDeletion } from '../components/account-deletion';
import { SignOutButton } from '../components/sign-out-button';
import { useProfileForm } from '../hooks/use-profile-form';
import { changePicture } from '../lib/change-picture';

signedIn();
// The tests find buttons and messages by their English text, so the language must be set before
// the first one renders.
beforeAll(() => i18n.changeLanguage('en'));

it('neither takes over nor overwrites what another device changes while a field is edited', async () => {
  const profile = { id: ACCOUNT.userId, first_name: 'Ida', phone: '040 1111' } as Person;
  const updateOwnProfile = vi.fn(async (_changes: unknown) => ({ success: false }));
  stubBridge({ updateOwnProfile });
  const { result, rerender } = renderHook(useProfileForm, { initialProps: profile });
  act(() => result.current.field('phone').onChange({ target: { value: '040 2222' } }));
  // Stands for a change from another device that arrives while the phone field holds a draft. The
  // name was not touched here and follows the new profile, while the edited phone keeps '040 2222'
  // over the incoming '040 3333'.
  rerender({ ...profile, first_name: 'Ina', phone: '040 3333' });
  expect(result.current.field('first_name').value).toBe('Ina');
  expect(result.current.field('phone').value).toBe('040 2222');
  const { container } = render(<form onSubmit={result.current.onSubmit} />);
  await act(async () => fireEvent.submit(container.firstElementChild ?? container));
  // Just the edited field is sent. If the whole form went out, it could write back values that
  // another device has changed since.
  expect(updateOwnProfile.mock.calls.map(([changes]) => changes)).toEqual([{ phone: '040 2222' }]);
});

it('stores no picture whose upload ends under another account', async () => {
  const updateOwnProfile = vi.fn();
  const uploadViaServer = vi.fn(async () => {
    // Switches the account while the upload is still running, so changePicture continues under
    // another user than the one who chose the file.
    useAuthStore.getState().setAuth({ ...ACCOUNT, userId: 'somebody-else' });
    return { success: true, data: { url: '/media/1' } };
  });
  stubBridge({
    selectFile: async () => ({ success: true, data: ['me.png'] }),
    uploadViaServer,
    updateOwnProfile,
  });
  await changePicture();
  // Shows that the upload was reached. Without this check the two below would also pass if
  // changePicture had stopped early.
  expect(uploadViaServer).toHaveBeenCalled();
  expect(updateOwnProfile).not.toHaveBeenCalled();
  expect(useLookupStore.getState().profiles.size).toBe(0);
});

it('signs out two seconds after a deletion, also when the page has closed', async () => {
  vi.useFakeTimers();
  // Restores the real timers even if the test fails, so the fake ones don't leak into the tests
  // after it.
  onTestFinished(() => void vi.useRealTimers());
  const logout = vi.fn(async () => ({ success: true }));
  stubBridge({ deleteMyAccount: async () => ({ success: true }), logout });
  const { unmount } = render(<AccountDeletion />);
  // The question's button has the same text as the one on the page, so the last match is taken:
  // the first press opens the question and the second confirms it.
  const pressDelete = () =>
    fireEvent.click(screen.getAllByText('Delete account').at(-1) ?? document);
  pressDelete();
  pressDelete();
  // Stops one millisecond short of the two seconds. The page is then closed, and the remaining
  // millisecond makes 1999 + 1 = 2000, so the sign-out has to come from a timer that outlives the
  // component.
  await act(() => vi.advanceTimersByTimeAsync(1999));
  unmount();
  expect(logout).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(logout).toHaveBeenCalledOnce();
});

it('asks before a sign-out that would lose a comment made offline on a video', async () => {
  const logout = vi.fn(async () => ({ success: true }));
  stubBridge({
    logout,
    // Reports nothing outstanding, so the one change that the question counts must be the comment
    // on the video.
    prepareLogout: async () => ({ success: true, data: { total: 0 } }),
    // Makes storing the comment fail, so it stays unsent on this device.
    videoAnnotationsPut: async () => ({ success: false, error: 'Offline' }),
  });
  openAccountStorage(ACCOUNT.userId, {});
  const clip = annotationsOfClip(ACCOUNT.userId, 'clip');
  await clip.start();
  clip.add(markOfDraft({ type: 'comment', text: 'Deeper', timestampMs: 0 }, 'clip'));
  render(<SignOutButton />, { wrapper: withCache().wrapper });
  fireEvent.click(screen.getByText('Sign out'));
  await screen.findByText(/One change has not reached the server/);
  expect(logout).not.toHaveBeenCalled();
});

it('names the changes that the server refused while signing out, before it signs out', async () => {
  const logout = vi.fn(async () => ({ success: true }));
  // Refuses the first sign-out alone; later calls fall back to the successful answer above.
  logout.mockResolvedValueOnce({ success: false });
  const refusal = { operation: 'update', code: 'validation_error' };
  const refused = [{ table: 'client_notes', id: 'n', ...refusal }];
  stubBridge({
    logout,
    // The total is 0 although one change was refused, so the question must appear for refusals too
    // and not just for changes still waiting.
    prepareLogout: async () => ({ success: true, data: { total: 0, refused } }),
  });
  render(<SignOutButton />, { wrapper: withCache().wrapper });
  fireEvent.click(screen.getByText('Sign out'));
  const question = await screen.findByRole('alertdialog');
  expect(question.textContent).toMatch(/note: a change could not be saved/i);
  expect(logout).not.toHaveBeenCalled();
  // Searches inside the question, because the button on the page bears the same text.
  fireEvent.click(within(question).getByText('Sign out'));
  // Refused, because there is more to ask about by now.
  await vi.waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull());
  // The refused attempt closed the question, so signing out starts again and asks once more. The
  // first confirmation was call one and this one is call two, hence the two calls expected below.
  fireEvent.click(screen.getByText('Sign out'));
  fireEvent.click(within(await screen.findByRole('alertdialog')).getByText('Sign out'));
  await vi.waitFor(() => expect(logout).toHaveBeenCalledTimes(2));
});
