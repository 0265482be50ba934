import { expect, it } from 'vitest';
import { humanizeAuthError, OFFLINE_TEXT } from './auth-messages';

it.each([
  ['a dropped connection', new TypeError('fetch failed'), OFFLINE_TEXT],
  ['a refused password', 'Wrong e-mail address or password', 'E-Mail oder Passwort stimmt nicht.'],
  [
    'a spent code',
    'The code is invalid or has expired',
    'Der Code stimmt nicht oder ist abgelaufen.',
  ],
  ['a reason of the server', 'Dein Konto ist gesperrt.', 'Dein Konto ist gesperrt.'],
  ['a bare status', 'Login failed: 502', 'fallback'],
  ['nothing at all', undefined, 'fallback'],
])('says %s in words for a user', (_what, failure, words) => {
  expect(humanizeAuthError(failure, 'fallback')).toBe(words);
});
