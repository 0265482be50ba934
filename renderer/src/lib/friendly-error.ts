import { asRecord } from '@shared/core/guards';
import { UNREADABLE_DOCUMENT } from '@shared/core/json-column';
import { ownEntry } from '@shared/core/own-entry';
import { storageFailure } from '@shared/core/storage-failure';
import type { TFunction } from 'i18next';
import { i18n } from '@/i18n';
import type { words } from './friendly-error.words';
import { IpcError } from './ipc';

/** Those of the catalogue that need no parameter; the others need a wait. */
type Sentence = Exclude<
  keyof typeof words.errors,
  `wait${string}` | 'loginRateLimited' | 'codeOnItsWay' | 'largerThan' | 'otherKind'
>;

const BY_CODE: Readonly<Record<string, Sentence>> = {
  DESKTOP_STAFF_ONLY: 'desktopStaffOnly',
  DESKTOP_ADMIN_APP_ONLY: 'desktopAdminAppOnly',
  AUTH_EMAIL_TAKEN: 'emailTaken',
  OUTCOME_UNKNOWN: 'unanswered',
  VERSION_CONFLICT: 'conflict',
  template_unpublished: 'programUnpublished',
  EDITOR_SAVE_REFUSED: 'unsavedEditors',
  [UNREADABLE_DOCUMENT]: 'unreadableDocument',
  'chat/pin_requires_group_admin': 'chatPinRequiresGroupAdmin',
  'chat/creator_cannot_be_removed': 'chatCreatorCannotBeRemoved',
  'chat/last_admin_cannot_leave': 'chatLastAdminCannotLeave',
  'chat/conversation_delete_requires_group': 'chatDeleteRequiresGroup',
  'chat/conversation_delete_requires_admin': 'chatDeleteRequiresAdmin',
};

/** Why the server keeps a person from becoming a client here; nothing has changed elsewhere. */
const BY_REASON: Readonly<Record<string, Sentence>> = {
  email_is_staff: 'emailIsStaff',
  client_other_company: 'clientOtherCompany',
};

const BY_STATUS: Readonly<Record<number, Sentence>> = {
  400: 'validation',
  401: 'forbidden',
  403: 'forbidden',
  404: 'notFound',
  408: 'timeout',
  409: 'conflict',
  413: 'tooLarge',
  415: 'unsupported',
  422: 'validation',
  429: 'rateLimit',
};

/** Failures of the page's own platform, by the standard name of the exception. */
const BY_EXCEPTION: Readonly<Record<string, Sentence>> = {
  AbortError: 'cancelled',
  QuotaExceededError: 'storageFull',
  NotAllowedError: 'notAllowed',
};

/** What the system says of a file that the user has chosen, before it names the path. */
const BY_FILE_ERROR: Readonly<Record<string, Sentence>> = {
  ENOENT: 'fileGone',
  ENOTDIR: 'fileGone',
  EBUSY: 'fileInUse',
  EACCES: 'noFileAccess',
  EPERM: 'noFileAccess',
  EROFS: 'noFileAccess',
  EISDIR: 'isFolder',
  ENAMETOOLONG: 'longFileName',
};

const BY_MESSAGE: readonly (readonly [RegExp, Sentence])[] = [
  [/(?:file|image) is too large/i, 'tooLarge'],
  [/file is empty/i, 'emptyFile'],
  [/still syncing/, 'stillSyncing'],
  [/credential store/i, 'keyring'],
  [/timeout|timed ?out/i, 'timeout'],
  [/network|offline|connection|econn|fetch failed/i, 'network'],
  [/unauthor/i, 'forbidden'],
  [/not\s*found/i, 'notFound'],
];

const STATUS_IN_MESSAGE = /(?:status\s*(?:code\s*)?|^API |^Upload failed: |\bHTTP )(\d{3})/i;

const SIZE_LIMIT = /too large\b.* (\d+) MiB/i;

const POSSIBLE_KINDS = /possible kinds: ([\w, ]+)$/;

const FILE_ERROR = /\b(E[A-Z]+): /;

const CONSENT_REFUSAL = 'health consent required';

function friendlyHttpStatus(status: number): Sentence {
  if (status >= 500) return 'server';
  return ownEntry(BY_STATUS, status) ?? (status >= 400 ? 'unknownStatus' : 'generic');
}

const sentenceOf = (
  sentences: Readonly<Record<string, Sentence>>,
  key: unknown,
): Sentence | undefined => (typeof key === 'string' ? ownEntry(sentences, key) : undefined);

function sentenceOfMessage(message: string): Sentence {
  const fileError = ownEntry(BY_FILE_ERROR, FILE_ERROR.exec(message)?.[1] ?? '');
  if (fileError) return fileError;
  const status = STATUS_IN_MESSAGE.exec(message)?.[1];
  if (status) return friendlyHttpStatus(Number(status));
  return BY_MESSAGE.find(([pattern]) => pattern.test(message))?.[1] ?? 'generic';
}

function wait(seconds: number): string {
  return seconds < 60
    ? i18n.t('errors.waitSeconds', { count: Math.ceil(seconds) })
    : i18n.t('errors.waitMinutes', { count: Math.ceil(seconds / 60) });
}

/** Two limiters say what they limit and for how long. */
function limiterSentence(code: unknown, details: unknown): string | null {
  const seconds = asRecord(details).retry_after_seconds;
  const known = typeof seconds === 'number' && seconds > 0 ? { wait: wait(seconds) } : null;
  switch (code) {
    case 'AUTH_LOGIN_RATE_LIMITED':
      return known
        ? i18n.t('errors.loginRateLimited', known)
        : i18n.t('errors.loginRateLimitedForNow');
    case 'AUTH_OTP_RESEND_COOLDOWN':
      return known ? i18n.t('errors.codeOnItsWay', known) : i18n.t('errors.codeOnItsWayForNow');
    default:
      return null;
  }
}

const isConsentRefusal = (status: unknown, message: string): boolean =>
  status === 403 && message.trim().toLowerCase() === CONSENT_REFUSAL;

/** A picture or video that the client shared once, and no longer does. */
export const isWithdrawnMedia = (message: string | null): boolean =>
  message !== null && /health media withdrawn/i.test(message);

/** A failure whose message is already written for the user. */
export class WordedError extends Error {}

/** The message that a user reads for any failure at all; its own text is usually for logs. */
export function friendlyError(error: unknown, t: TFunction = i18n.t): string {
  if (error instanceof WordedError) return error.message;
  const { status, code, details, name, message } = asRecord(error);
  const text = typeof error === 'string' ? error : typeof message === 'string' ? message : '';
  const say = (sentence: Sentence) => t(`errors.${sentence}`);

  if (isConsentRefusal(status, text) || isWithdrawnMedia(text)) return say('healthConsentRequired');
  const limited = status === 429 ? limiterSentence(code, details) : null;
  if (limited) return limited;
  const sizeLimit = SIZE_LIMIT.exec(text)?.[1];
  if (sizeLimit) return t('errors.largerThan', { limit: sizeLimit });
  const kinds = POSSIBLE_KINDS.exec(text)?.[1]?.toUpperCase();
  if (kinds) return t('errors.otherKind', { kinds });
  const known = sentenceOf(BY_CODE, code) ?? sentenceOf(BY_REASON, asRecord(details).reason);
  if (known) return say(known);
  if (typeof status === 'number' && status >= 400) return say(friendlyHttpStatus(status));
  if (error instanceof TypeError && /fetch|network/i.test(text)) return say('network');
  if (error instanceof DOMException) return say(ownEntry(BY_EXCEPTION, String(name)) ?? 'generic');
  return say(storageFailure(error) ?? sentenceOfMessage(text));
}

/** Says what has failed, and why. */
export const wordedFailure = (what: string, reason: unknown): WordedError =>
  new WordedError(`${what} ${friendlyError(reason)}`);

/** The client has not shared what was asked for: a state to show, not a failure. */
export const isHealthConsentRequired = (error: unknown): boolean =>
  error instanceof IpcError && isConsentRefusal(error.status, error.message);
