/** Merges the server's inbox and the local entries into the one list that every surface shows. */
import { isOneOf } from '@shared/core/guards';
import { parseNotificationMetadata } from '@shared/notifications/notification-route';
import type { TableRow } from '@shared/sdk/table-row';
import type { IconName } from '@/styles/icon-names';
import type { Notification, NotificationLink } from './notification-store';

export type ServerNotification = TableRow<'notifications'>;

/**
 * One list serves as both the type and the run-time check: a row of type `warning` gets that
 * severity, any other word leaves it undefined.
 */
const SEVERITIES = ['info', 'success', 'warning', 'error', 'critical'] as const;
export type Severity = (typeof SEVERITIES)[number];

export interface FeedItem {
  /**
   * Prefixed with the source, since a server row and a local entry may share an id. Identify list
   * items by this, not by `id`.
   */
  readonly key: string;
  readonly id: string;
  readonly source: 'server' | 'local';
  /**
   * The server's push type, else its row type, or the local entry's type. `KIND_ICONS` is looked
   * up with it.
   */
  readonly kind: string;
  readonly severity?: Severity | undefined;
  readonly title: string;
  readonly body: string | undefined;
  readonly day?: string | undefined;
  readonly timestampMs: number;
  readonly read: boolean;
  /**
   * Set for local entries; a server item carries its `serverRow` instead.
   */
  readonly route?: NotificationLink | undefined;
  /** The chat message that it tells of. */
  readonly messageId?: string | undefined;
  readonly serverRow?: ServerNotification;
}

export function fromServerRow(row: ServerNotification): FeedItem {
  // A missing or unreadable date parses to NaN, which would make the sort's subtraction
  // meaningless, so such a row takes the current time.
  const created = Date.parse(row.created_at ?? '');
  return {
    key: `server:${row.id}`,
    id: row.id,
    source: 'server',
    kind: parseNotificationMetadata(row.metadata).pushType ?? row.type ?? '',
    severity: isOneOf(SEVERITIES, row.type) ? row.type : undefined,
    title: row.title ?? '',
    body: row.message ?? undefined,
    timestampMs: Number.isNaN(created) ? Date.now() : created,
    read: Boolean(row.is_read),
    serverRow: row,
  };
}

export const fromLocalNotification = (entry: Notification): FeedItem => ({
  key: `local:${entry.id}`,
  id: entry.id,
  source: 'local',
  kind: entry.type,
  title: entry.title,
  body: entry.body,
  day: entry.day,
  timestampMs: entry.timestamp,
  read: entry.read,
  route: entry.link,
  messageId: entry.messageId,
});

/**
 * Without an id there is no key, so two events that both lack one aren't taken for the same.
 */
const eventKey = (event: 'task' | 'survey', id: string | undefined) =>
  id ? `${event}:${id}` : null;

/**
 * Must build the same keys as `localDedupeKey`. An empty `response_id` falls through to
 * `completion_id`.
 */
function serverDedupeKey({ metadata }: ServerNotification): string | null {
  const { pushType, data } = parseNotificationMetadata(metadata);
  if (pushType === 'task_assigned') return eventKey('task', data.task_id);
  if (pushType !== 'survey_completed') return null;
  return eventKey('survey', data.response_id || data.completion_id);
}

function localDedupeKey({ type, link }: Notification): string | null {
  if (type === 'task') return eventKey('task', link?.params.taskId);
  return type === 'survey' ? eventKey('survey', link?.params.responseId) : null;
}

/** Newest first. An event that both report is listed once, with the server's read state. */
export function mergeNotificationFeed(
  serverRows: readonly ServerNotification[],
  localEntries: readonly Notification[],
): FeedItem[] {
  // Deleted rows go before the keys are collected; otherwise a deleted row would still hide its
  // local counterpart.
  const rows = serverRows.filter((row) => !row.deleted_at);
  // Nulls have to leave the set: `localDedupeKey` gives null for messages and client activity, and
  // a null in here would drop all of those entries.
  const reported = new Set(rows.map(serverDedupeKey).filter(Boolean));
  const entries = localEntries.filter((entry) => !reported.has(localDedupeKey(entry)));
  // Equal times are ordered by key, so the result doesn't depend on the order of the input and
  // `local:` comes before `server:`.
  return [...rows.map(fromServerRow), ...entries.map(fromLocalNotification)].sort(
    (a, b) => b.timestampMs - a.timestampMs || a.key.localeCompare(b.key),
  );
}

/**
 * Count the merged list, not the two sources, or an event in both would count twice.
 */
export const countUnread = (items: readonly FeedItem[]): number =>
  items.filter(({ read }) => !read).length;

/**
 * Holds local entry types beside the server's push types, because `kind` can be either. A Map has
 * no inherited keys, so an unexpected word from the server can't hit one.
 */
const KIND_ICONS = new Map<string, IconName>([
  ['message', 'chat'],
  ['chat_messages', 'chat'],
  ['task', 'check-square'],
  ['task_assigned', 'check-square'],
  ['survey', 'clipboard'],
  ['survey_completed', 'clipboard'],
  ['client', 'user'],
  ['client_alert', 'alert-triangle'],
  ['focus_missing_entry', 'crosshair'],
  ['intake_received', 'tray-in'],
  ['session_reminder', 'calendar-clock'],
  ['weekly_summary', 'chart-bar'],
  ['admin_message', 'megaphone'],
  ['sync', 'sync'],
  ['system', 'lightning'],
]);

/**
 * Kinds without an icon of their own, the empty one included, get the bell.
 */
export const iconForKind = (kind: string): IconName => KIND_ICONS.get(kind) ?? 'bell';
