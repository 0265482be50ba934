import { failureText } from '@shared/core/failure-text';
import { isRecord } from '@shared/core/guards';
import type { IpcFailure } from '@shared/core/ipc-response';
import { dataFolderFailure } from '@shared/core/storage-failure';
import { type Language, languageOf } from '@shared/text/language';
import { words } from '@/lib/friendly-error.words';

/** What the sign-in page says when something goes wrong, in the user's words. */

export const OFFLINE_TEXT =
  'Keine Verbindung zum Server. Bitte prüfe deine Internetverbindung und versuche es erneut.';

/** Connection failures as the network layers phrase them. */
const TRANSPORT_FAILURE =
  /fetch failed|failed to fetch|network error|networkerror|econn|\benet|\behost|enotfound|etimedout|eai_again|socket hang up|timed? ?out|aborted/i;

const NO_KEYRING = /credential store/i;

/** Texts that name a program error rather than a reason. */
const TECHNICAL = /^(\w+Error\b|API \d|[A-Z]+(_[A-Z]+)+$|undefined|null|\{|\[|.*: \d{3}$)/;

const GERMAN = 1;
const { errors } = words;
const SESSION_ENDED = 'Deine Sitzung ist abgelaufen. Bitte melde dich erneut an.';

const BY_CODE: Readonly<Record<string, string>> = {
  DESKTOP_STAFF_ONLY: errors.desktopStaffOnly[GERMAN],
  DESKTOP_ADMIN_APP_ONLY: errors.desktopAdminAppOnly[GERMAN],
  AUTH_INVALID_CREDENTIALS: 'E-Mail oder Passwort stimmt nicht.',
  AUTH_OTP_INVALID: 'Der Code stimmt nicht oder ist abgelaufen.',
  AUTH_ACCOUNT_DISABLED: 'Dieses Konto ist gesperrt. Bitte wende dich an dein Unternehmen.',
};

/** What is limited, with and without a known wait. */
const LIMITS: Readonly<Record<string, readonly [known: string, unknown: string]>> = {
  AUTH_LOGIN_RATE_LIMITED: [errors.loginRateLimited[GERMAN], errors.loginRateLimitedForNow[GERMAN]],
  AUTH_OTP_RESEND_COOLDOWN: [errors.codeOnItsWay[GERMAN], errors.codeOnItsWayForNow[GERMAN]],
};

function waitText(details: unknown): string | null {
  const seconds = isRecord(details) ? details.retry_after_seconds : undefined;
  if (typeof seconds !== 'number' || seconds <= 0) return null;
  const [count, unit] =
    seconds < 60 ? [Math.ceil(seconds), 'Sekunde'] : [Math.ceil(seconds / 60), 'Minute'];
  return `${count} ${unit}${count === 1 ? '' : 'n'}`;
}

function textOfCode({ code = '', details }: IpcFailure): string | undefined {
  const [known, unknown] = (Object.hasOwn(LIMITS, code) && LIMITS[code]) || [];
  const wait = waitText(details);
  if (known && unknown) return wait ? known.replace('{{wait}}', wait) : unknown;
  if (/^AUTH_(REFRESH|SESSION)_/.test(code)) return SESSION_ENDED;
  return Object.hasOwn(BY_CODE, code) ? BY_CODE[code] : undefined;
}

function textOfStorage(failure: unknown): string | undefined {
  const reason = dataFolderFailure(failure);
  return reason ? errors[reason][GERMAN] : undefined;
}

export function humanizeAuthError(failure: unknown, fallback: string): string {
  const text = failureText(failure ?? '').trim();
  if (TRANSPORT_FAILURE.test(text)) return OFFLINE_TEXT;
  const storage = textOfStorage(failure);
  if (storage) return storage;
  if (NO_KEYRING.test(text)) return errors.keyring[GERMAN];
  return text === '' || TECHNICAL.test(text) ? fallback : text;
}

export const CODE_NOT_SENT = 'Code konnte nicht gesendet werden. Bitte versuche es erneut.';

/** Only a bare reason needs a prefix that says what failed. */
export function codeNotSentText(failure: unknown): string {
  const text = humanizeAuthError(failure, CODE_NOT_SENT);
  const standsAlone = text === OFFLINE_TEXT || text === CODE_NOT_SENT;
  return standsAlone ? text : `Code konnte nicht gesendet werden: ${text}`;
}

/** Nobody should look for a typing error when it is the server that has a problem. */
function textOfStatus({ status = 0 }: IpcFailure): string | undefined {
  if (status >= 500) return errors.server[GERMAN];
  return status === 429 ? errors.rateLimit[GERMAN] : undefined;
}

/** A refusal by its code, else with the reason that it gives; it never reads as being offline. */
export function refusalText(failure: IpcFailure, fallback: string): string {
  const known = textOfCode(failure) ?? textOfStatus(failure) ?? textOfStorage(failure);
  if (known) return known;
  const text = humanizeAuthError(failure.error, fallback);
  return text === OFFLINE_TEXT && failure.status !== undefined ? fallback : text;
}

type Words = Readonly<Record<Language, string>>;

const CAPTCHA_FAILURES: Readonly<Record<string, Words>> = {
  captcha_cancelled: {
    de: 'Sicherheitsprüfung abgebrochen. Versuche es noch einmal.',
    en: 'Security check cancelled. Try again.',
  },
  captcha_unavailable: {
    de: 'Die Sicherheitsprüfung ist gerade nicht erreichbar. Melde dich mit deinem Passwort an.',
    en: 'The security check is unavailable right now. Sign in with your password.',
  },
  captcha_failed: {
    de: 'Die Sicherheitsprüfung hat nicht geklappt. Versuche es noch einmal.',
    en: 'The security check failed. Try again.',
  },
  captcha_loop: {
    de: 'Der Server verlangt eine weitere Prüfung. Versuche es später noch einmal.',
    en: 'The server asks for another check. Try again later.',
  },
};

const CAPTCHA_STATES: Readonly<Record<string, Words>> = {
  solving: {
    de: 'Bitte löse die Sicherheitsprüfung im neuen Fenster …',
    en: 'Please solve the security check in the new window …',
  },
  solved: { de: 'Prüfung bestanden, Code wird gesendet …', en: 'Check passed, sending the code …' },
  cancelled: { de: 'Prüfung abgebrochen.', en: 'Check cancelled.' },
  unavailable: { de: 'Prüfung nicht erreichbar.', en: 'Check unavailable.' },
  failed: { de: 'Prüfung nicht bestanden.', en: 'Check failed.' },
};

const worded = (table: Readonly<Record<string, Words>>, key: unknown, language: string) =>
  typeof key === 'string' && Object.hasOwn(table, key)
    ? (table[key]?.[languageOf(language)] ?? null)
    : null;

export const captchaFailureText = (code: unknown, language: string) =>
  worded(CAPTCHA_FAILURES, code, language);
export const captchaStateText = (state: unknown, language: string) =>
  worded(CAPTCHA_STATES, state, language);
