/*
 * Checks which German sentence each kind of sign-in failure turns into. The first table drives
 * refusalText through its order of lookups: error code, HTTP status, storage fault, then the
 * failure's own text, with the caller's fallback last. The other cases cover thrown errors and the
 * prefix for a code that was not sent.
 */
import { expect, it } from 'vitest';
import {
  CODE_NOT_SENT,
  codeNotSentText,
  humanizeAuthError,
  OFFLINE_TEXT,
  refusalText,
} from './auth-messages';

// A cooldown of 61 seconds reads as 2 minutes because the wait is rounded up: Math.ceil(61 / 60)
// is 2. The 504 row shows that the status is looked at before the text, which alone would read as
// a lost connection.
it.each([
  [{ error: 'Wrong', code: 'AUTH_INVALID_CREDENTIALS', status: 401 }, /Passwort stimmt nicht/],
  [{ error: 'No staff', code: 'DESKTOP_STAFF_ONLY', status: 403 }, /mobile App/],
  [{ error: 'AUTH_SESSION_REVOKED', code: 'AUTH_SESSION_REVOKED' }, /Sitzung ist abgelaufen/],
  [
    { code: 'AUTH_OTP_RESEND_COOLDOWN', status: 429, details: { retry_after_seconds: 61 } },
    /In 2 Minuten/,
  ],
  [{ code: 'AUTH_LOGIN_RATE_LIMITED', status: 429 }, /etwas später/],
  [{ error: 'Dein Konto ist gesperrt.', status: 403 }, /Dein Konto ist gesperrt/],
  [{ error: 'The request timed out', status: 504 }, /Server hat gerade ein Problem/],
  [{ error: 'fetch failed' }, /Keine Verbindung/],
  [{ error: 'The network sent a page of its own (ENETUNREACH)' }, /Keine Verbindung/],
  [{ error: 'database or disk is full' }, /kein Speicherplatz/],
  [{ error: 'disk I/O error', code: 'SQLITE_IOERR_SHMSIZE' }, /kein Speicherplatz/],
  [{ error: 'attempt to write a readonly database' }, /nichts speichern/],
  [{ error: "EACCES: permission denied, mkdir '/home/a'", code: 'EACCES' }, /nichts speichern/],
  [{ error: 'Credential store unavailable for "a/b": no keyring' }, /Schlüsselbund/],
  [{ error: 'Login failed: 502', status: 502 }, /Server hat gerade ein Problem/],
  [{ error: 'Too many requests', status: 429 }, /Zu viele Anfragen/],
  [{ error: 'Login failed: 404', status: 404 }, /^fallback$/],
  [{}, /^fallback$/],
])('says of %j: %s', (failure, words) => {
  // A 404 ends up at the literal fallback: no rule knows the status, and a text ending in a colon
  // and three digits counts as technical.
  expect(refusalText({ success: false, ...failure }, 'fallback')).toMatch(words);
});

it('reports a failed call as a lost connection or with a generic message', () => {
  expect(humanizeAuthError(new TypeError('Failed to fetch'), 'fallback')).toBe(OFFLINE_TEXT);
  expect(humanizeAuthError(new Error('TypeError: x is undefined'), 'fallback')).toBe('fallback');
});

it.each([
  ['Failed to fetch', OFFLINE_TEXT],
  ['', CODE_NOT_SENT],
  ['Zu viele Anfragen', 'Code konnte nicht gesendet werden: Zu viele Anfragen'],
])('says only once that a code was not sent, for "%s"', (message, text) => {
  expect(codeNotSentText(message)).toBe(text);
});
