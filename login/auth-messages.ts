/** What the sign-in page says when something goes wrong, in the user's words. */

export const OFFLINE_TEXT =
  'Keine Verbindung zum Server. Bitte prüfe deine Internetverbindung und versuche es erneut.';

/** Connection failures as the network layers word them; a server's own refusal never reads so. */
const TRANSPORT_FAILURE =
  /fetch failed|failed to fetch|network error|networkerror|econn|enotfound|etimedout|eai_again|socket hang up|timed? ?out|aborted/i;

/** Sentences of the server that a user could not make anything of. */
const KNOWN_REFUSALS: readonly (readonly [RegExp, string])[] = [
  [/(wrong|invalid|incorrect)\b.*\b(credentials|password)/i, 'E-Mail oder Passwort stimmt nicht.'],
  [
    /(wrong|invalid|expired)\b.*\bcode|code\b.*\b(wrong|invalid|expired)/i,
    'Der Code stimmt nicht oder ist abgelaufen.',
  ],
  [/too many|rate limit/i, 'Zu viele Versuche. Bitte warte einen Moment.'],
  [/staff role|DESKTOP_STAFF_ONLY/i, 'Dieses Konto hat keinen Zugang zur Desktop-App.'],
];

/** Texts that name a program error rather than a reason. */
const TECHNICAL = /^(\w+Error\b|API \d|undefined|null|\{|\[|.*: \d{3}$)/;

export function humanizeAuthError(failure: unknown, fallback: string): string {
  const text = (failure instanceof Error ? failure.message : String(failure ?? '')).trim();
  if (text === '') return fallback;
  if (TRANSPORT_FAILURE.test(text)) return OFFLINE_TEXT;
  const known = KNOWN_REFUSALS.find(([pattern]) => pattern.test(text));
  if (known) return known[1];
  return TECHNICAL.test(text) ? fallback : text;
}

type Language = 'de' | 'en';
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
    ? (table[key]?.[language.startsWith('de') ? 'de' : 'en'] ?? null)
    : null;

export const captchaFailureText = (code: unknown, language: string) =>
  worded(CAPTCHA_FAILURES, code, language);
export const captchaStateText = (state: unknown, language: string) =>
  worded(CAPTCHA_STATES, state, language);
