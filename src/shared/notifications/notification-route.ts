/*
 * Turns a stored notification into the tab that a click on it opens. An `action_url` that parses
 * as a tab address wins; otherwise the push type in the metadata picks the tab, and the data
 * beside it fill the parameters. Types that concern a client may need a lookup from the caller to
 * find that client, and end at a general tab when none is found.
 */
import { asRecord, isText } from '../core/guards';
import { jsonValue } from '../core/json-column';
import { type NotificationRoute, parseTabUrl } from './tab-url';

type Texts = Readonly<Record<string, string>>;
type ClientLookup = (id: string) => string | null | undefined | Promise<string | null | undefined>;

export interface NotificationLookups {
  readonly contractClientId?: ClientLookup;
  readonly workoutClientId?: ClientLookup;
}

export interface RoutableNotification {
  readonly action_url?: string | null;
  readonly metadata?: unknown;
}

/**
 * Values of other types are dropped, not converted: a `task_id` of 7 counts as absent, and the
 * click leads to the board.
 */
const onlyTexts = (record: Readonly<Record<string, unknown>>): Texts =>
  Object.fromEntries(
    Object.entries(record).flatMap(([key, value]) => (isText(value) ? [[key, value]] : [])),
  );

/** `metadata` is an object or its JSON. */
export function parseNotificationMetadata(metadata: unknown): {
  readonly pushType: string | null;
  readonly data: Texts;
} {
  const { push_type, data } = asRecord(jsonValue(metadata));
  return { pushType: isText(push_type) ? push_type : null, data: onlyTexts(asRecord(data)) };
}

/**
 * Drops empty and undefined parameters, so callers can pass optional fields as they are.
 */
const route = (tabType: string, params: Record<string, string | undefined> = {}) => ({
  tabType,
  params: onlyTexts(Object.fromEntries(Object.entries(params).filter(([, value]) => value))),
});

/** Without the record that leads to a client, the one whom the notification itself names. */
async function clientRoute(
  id: string | undefined,
  lookup: ClientLookup | undefined,
  named?: string,
) {
  // Being async, this turns a lookup's synchronous throw into a rejection too, so the `catch`
  // below covers both and a failed lookup ends like an unknown record.
  const found = async () => id && (await lookup?.(id));
  const clientId = (await found().catch(() => null)) || named;
  return clientId ? route('client-detail', { clientId }) : null;
}

/** Where a click on a notification leads, for the desktop banner and the feed alike. */
export async function resolveNotificationRoute(
  { action_url, metadata }: RoutableNotification,
  lookups: NotificationLookups = {},
): Promise<NotificationRoute | null> {
  const explicit = parseTabUrl(action_url ?? '');
  if (explicit) return explicit;
  const { pushType, data } = parseNotificationMetadata(metadata);
  switch (pushType) {
    case 'task_assigned':
      return data.task_id ? route('task-detail', { taskId: data.task_id }) : route('task-board');
    case 'client_alert':
    case 'focus_missing_entry':
      return (
        (await clientRoute(data.contract_id, lookups.contractClientId, data.user_id)) ??
        route('client-list')
      );
    case 'survey_completed':
      if (!data.survey_id) return route('survey-list');
      return route('survey-responses', {
        surveyId: data.survey_id,
        responseId: data.response_id || data.completion_id,
        userId: data.user_id,
      });
    case 'intake_received':
      return route('intake-inbox', { submissionId: data.submission_id });
    case 'session_reminder':
      // No user is passed as a fallback here, so without a result from the lookup the click opens
      // the dashboard.
      return (await clientRoute(data.workout_id, lookups.workoutClientId)) ?? route('dashboard');
    default:
      return null;
  }
}
