/*
 * Checks which sentence a failure gets, and what is filled into it. The first table compares keys
 * of the catalogue; the later tests look for pieces of the German or English text and therefore
 * set the language first. Failures are built as the app meets them: with a status and a code, as a
 * platform exception, as plain text or as nothing. Many rows fit more than one rule of
 * friendlyError, so the tables also hold the order in which it asks: special cases, code, reason,
 * status, exception, then the words of the message.
 */
import { afterAll, describe, expect, it } from 'vitest';
import { i18n, showLanguage } from '@/i18n';
import { friendlyError, isHealthConsentRequired, WordedError } from './friendly-error';
import { IpcError } from './ipc';

/**
 * An undefined status or an empty code is left out of the options altogether, so a row can stand
 * for a failure that has only a message.
 */
const ipcError = (status: number | undefined, code?: string, message = 'English for the log') =>
  new IpcError(message, { ...(status && { status }), ...(code && { code }) });

// The language belongs to the shared i18n instance and outlives a test, and some rows switch it to
// English.
afterAll(() => showLanguage('de'));

describe('the sentence of a failure', () => {
  // Rows with two possible answers fix the precedence. A 403 with DESKTOP_STAFF_ONLY is told by
  // its code, since codes are looked up before the status. Status 200 is below 400, so "connection
  // lost" decides. EACCES is read before the general patterns, or the folder "/Network/a" would
  // pass for a lost connection. The DataError ends at its exception name, and its text "timeout"
  // isn't consulted. The code "constructor" must not find what every object inherits, so 404
  // answers.
  it.each([
    ['nothing at all', null, 'generic'],
    ['a known code beats the status', ipcError(403, 'DESKTOP_STAFF_ONLY'), 'desktopStaffOnly'],
    ['a chat rule', ipcError(409, 'chat/last_admin_cannot_leave'), 'chatLastAdminCannotLeave'],
    ['an unknown code leaves it to the status', ipcError(400, 'VAL_INVALID_REQUEST'), 'validation'],
    [
      'an address that is taken',
      new IpcError('', {
        status: 409,
        code: 'CLIENT_CONFLICT',
        details: { reason: 'email_is_staff' },
      }),
      'emailIsStaff',
    ],
    ['a code that names a part of every object', ipcError(404, 'constructor'), 'notFound'],
    ['a limiter that nobody knows', ipcError(429), 'rateLimit'],
    ['an odd status', ipcError(418), 'unknownStatus'],
    ['a status that is no failure', ipcError(200, undefined, 'connection lost'), 'network'],
    ['a failed request', new TypeError('Failed to fetch'), 'network'],
    ['a platform exception', new DOMException('', 'QuotaExceededError'), 'storageFull'],
    ['an unknown platform exception', new DOMException('timeout', 'DataError'), 'generic'],
    ['a status within a text', 'Request failed with status code 500', 'server'],
    ['a withdrawn video', ipcError(403, '', 'Health media withdrawn'), 'healthConsentRequired'],
    ['a refused upload', 'Upload failed: 500', 'server'],
    ['a large file without a known limit', ipcError(413), 'tooLarge'],
    ['a silent keyring', 'Credential store unavailable for "a/b": no keyring', 'keyring'],
    ['a mirror on a read-only disk', 'attempt to write a readonly database', 'storageReadOnly'],
    ['a disk that fails', 'disk I/O error', 'storageReadOnly'],
    [
      'a disk without room, which the engine only tells by its code',
      ipcError(undefined, 'SQLITE_IOERR_SHMSIZE', 'disk I/O error'),
      'storageFull',
    ],
    ['a mirror without room', 'Update failed: database or disk is full', 'storageFull'],
    ['a queue that must go first', 'Metric settings are still syncing', 'stillSyncing'],
    ['a refused download', 'Download failed: HTTP 403', 'forbidden'],
    ['a refused export', 'API 500: {"error":"boom"}', 'server'],
    ['an export over an open table', "Save file: EBUSY: resource busy, open 'a.csv'", 'fileInUse'],
    ['a folder named Network', "EACCES: permission denied, open '/Network/a'", 'noFileAccess'],
    ['a file moved since it was chosen', "ENOENT: no such file, stat 'a.pdf'", 'fileGone'],
    ['a refused connection', 'connect ECONNREFUSED', 'network'],
    ['a server that hangs', 'No response in time (ETIMEDOUT)', 'timeout'],
    ['a text that says nothing known', ipcError(undefined, undefined, 'Not available'), 'generic'],
  ] as const)('%s', (_case, error, sentence) => {
    // Both sides go through the catalogue in the current language. Rewording a sentence leaves
    // this table alone; choosing another key doesn't.
    expect(friendlyError(error)).toBe(i18n.t(`errors.${sentence}`));
  });

  // Waits are rounded up, so that nobody is told to come back too early: 900 s are 15 minutes, and
  // 61 s are 61 / 60 = 1.02, hence 2. Below 60 the seconds themselves are named. The space after
  // "1 Sekunde " tells the singular from "Sekunden".
  it.each([
    ['de', 'AUTH_LOGIN_RATE_LIMITED', 900, 'Bitte versuche es in 15 Minuten erneut.'],
    ['en', 'AUTH_LOGIN_RATE_LIMITED', 900, 'Please try again in 15 minutes.'],
    ['de', 'AUTH_LOGIN_RATE_LIMITED', 61, 'in 2 Minuten erneut'],
    ['de', 'AUTH_LOGIN_RATE_LIMITED', null, 'Bitte versuche es etwas später erneut.'],
    ['de', 'AUTH_OTP_RESEND_COOLDOWN', 42, '42 Sekunden'],
    ['de', 'AUTH_OTP_RESEND_COOLDOWN', 1, '1 Sekunde '],
  ])('in %s, %s with a wait of %s', async (language, code, seconds, part) => {
    // Awaited before the sentence is asked for, because friendlyError words it in the language of
    // that moment.
    await showLanguage(language);
    const details = seconds === null ? {} : { retry_after_seconds: seconds };
    const sentence = friendlyError(new IpcError('Slow down', { status: 429, code, details }));
    expect(sentence).toContain(part);
    // Without a known wait the sentence must do without a number, rather than show a made-up one.
    if (seconds === null) expect(sentence).not.toMatch(/\d/);
  });

  // The figure is taken from the message itself, between "too large" and "MiB". This comes before
  // the general pattern for large files, which would match as well but lose the limit.
  it.each([
    ['de', 'File is too large. Maximum upload size is 45 MiB.', 'höchstens 45 MB'],
    ['en', 'Image is too large. Maximum is 10 MiB.', '10 MB at most'],
  ])('names the size that a file may have, in %s', async (language, message, part) => {
    await showLanguage(language);
    expect(friendlyError(new IpcError(message))).toContain(part);
  });

  // The list must stand at the very end of the message. "jpg, png" is put in capitals and set into
  // the sentence as it is.
  it('names the kinds of file that are possible', async () => {
    await showLanguage('de');
    const refusal = 'File selection: Not one of the possible kinds: jpg, png';
    expect(friendlyError(new IpcError(refusal))).toContain('Möglich sind JPG, PNG.');
  });

  // A subclass counts too, and its message is returned before any rule looks at the text.
  it('is its own where an editor has written one', () => {
    class NameMissing extends WordedError {}
    expect(friendlyError(new NameMissing('Gib einen Namen ein.'))).toBe('Gib einen Namen ein.');
  });

  it('knows that a client has not shared their data', () => {
    const refusal = ipcError(403, undefined, ' HEALTH consent required ');
    expect(isHealthConsentRequired(refusal)).toBe(true);
    expect(friendlyError(refusal)).toBe(i18n.t('errors.healthConsentRequired'));
    // The words alone aren't enough: with 400 instead of 403 it's an ordinary failure.
    expect(isHealthConsentRequired(ipcError(400, undefined, 'health consent required'))).toBe(
      false,
    );
  });
});
