/*
 * Tests the sign-in page as a user meets it, by typing and clicking, with a stubbed bridge in
 * place of the main process. The fields are found by their German labels, while messages are
 * looked up by key.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { stubBridge } from '@/test/page-bridge';
import { LoginPage } from './login-page';

const enter = (label: string, text: string) => userEvent.type(screen.getByLabelText(label), text);

it.each([
  [{ error: 'Staff only', code: 'DESKTOP_STAFF_ONLY', status: 403 }, 'errors.desktopStaffOnly'],
  [{ error: 'Invalid credentials', status: 401 }, 'auth.loginFailed'],
  [{ error: 'Slow down', status: 429 }, 'errors.rateLimit'],
  [{ code: 'DESKTOP_STAFF_ONLY' }, 'auth.loginFailed'],
] as const)(
  'shows its own message for the refusal %j, and lets the user try again',
  async (refusal, key) => {
    const login = vi.fn(async () => ({ success: true }));
    // Only the first attempt is refused; later ones get the success above.
    login.mockResolvedValueOnce({ success: false, ...refusal });
    stubBridge({ login });
    const onSuccess = vi.fn();
    render(<LoginPage onSuccess={onSuccess} />);
    await enter('E-Mail', 'a@b.de');
    await enter('Passwort', 'pw{Enter}');
    expect(screen.getByRole('alert')).toHaveTextContent(i18n.t(key));
    expect(onSuccess).not.toHaveBeenCalled();
    // Enter alone is typed, so the second attempt also shows that the form kept both entries after
    // the refusal.
    await enter('Passwort', '{Enter}');
    expect(login).toHaveBeenLastCalledWith('a@b.de', 'pw');
    expect(onSuccess).toHaveBeenCalledOnce();
  },
);

it('sends a reset mail to a valid address only', async () => {
  const resetPassword = vi.fn(async () => ({ success: true }));
  stubBridge({ resetPassword });
  render(<LoginPage onSuccess={() => {}} />);
  const forgot = screen.getByRole('button', { name: i18n.t('auth.forgotPassword') });
  await enter('E-Mail', 'a@b');
  await userEvent.click(forgot);
  // `getByText` throws if the message is absent, so this line is a check in itself.
  screen.getByText(i18n.t('auth.emailInvalid'));
  await enter('E-Mail', '.de');
  await userEvent.click(forgot);
  // A single call in the list means that the click with 'a@b' sent nothing.
  expect(resetPassword.mock.calls).toEqual([['a@b.de']]);
});

it('never shows the diagnostic text of a refused link', () => {
  const bridge = stubBridge();
  const page = render(<LoginPage onSuccess={() => {}} />);
  act(() => bridge.send('onAuthMagicLinkError', { error: 'jwt malformed' }));
  expect(screen.getByRole('alert')).toHaveTextContent(i18n.t('errors.generic'));
  page.unmount();
  // The page has to give up its listener on the bridge when it goes.
  expect(bridge.subscriptions()).toBe(0);
});
