/** Chat values that the main process, the pages and the clients' apps must agree on. */

/** Delivery statuses in rising order. */
export const CHAT_MESSAGE_STATUSES = ['sending', 'sent', 'delivered', 'read'] as const;

/** The server refused the message for good. Not a rung of the ladder. */
export const CHAT_STATUS_FAILED = 'failed';

export type ChatMessageStatus = (typeof CHAT_MESSAGE_STATUSES)[number] | typeof CHAT_STATUS_FAILED;

export const CHAT_MESSAGE_STATUS_RANK: ReadonlyMap<unknown, number> = new Map(
  CHAT_MESSAGE_STATUSES.map((status, rank) => [status, rank]),
);

/** What the server has confirmed can't fail any more. */
export const CHAT_FAILED_MAX_OVERWRITABLE_RANK = CHAT_MESSAGE_STATUSES.indexOf('sending');

const UNRANKED = -1;
const rankOf = (status: unknown): number => CHAT_MESSAGE_STATUS_RANK.get(status) ?? UNRANKED;

/** Whether `next` may replace `current`. Statuses arrive out of order and must never move down. */
export const chatStatusApplies = (current: unknown, next: unknown): boolean =>
  next === CHAT_STATUS_FAILED
    ? rankOf(current) <= CHAT_FAILED_MAX_OVERWRITABLE_RANK
    : rankOf(next) > rankOf(current);

export interface ChatStatusGlyph {
  readonly glyph: 'clock' | 'check' | 'double-check' | 'error';
  readonly accent: boolean;
}

const GLYPHS: ReadonlyMap<unknown, ChatStatusGlyph> = new Map<ChatMessageStatus, ChatStatusGlyph>([
  ['sending', { glyph: 'clock', accent: false }],
  ['sent', { glyph: 'check', accent: false }],
  ['delivered', { glyph: 'double-check', accent: false }],
  ['read', { glyph: 'double-check', accent: true }],
  [CHAT_STATUS_FAILED, { glyph: 'error', accent: false }],
]);

export const chatStatusGlyph = (status: unknown): ChatStatusGlyph | null =>
  GLYPHS.get(status) ?? null;

/** Someone who keeps typing announces it this often. */
export const CHAT_TYPING_THROTTLE_MS = 4000;

/** Longer than the throttle, so that the indicator doesn't flicker between two announcements. */
export const CHAT_TYPING_EXPIRY_MS = CHAT_TYPING_THROTTLE_MS + 2000;

export const CHAT_SEARCH_DEBOUNCE_MS = 250;
export const CHAT_SEARCH_MIN_CHARS = 2;
export const CHAT_SEARCH_PAGE_SIZE = 30;

/** All the reactions there are. The heart needs its variation selector to match the other apps'. */
export const CHAT_QUICK_REACTIONS = ['👍', '\u2764\uFE0F', '😂', '😮', '😢', '🔥'] as const;
