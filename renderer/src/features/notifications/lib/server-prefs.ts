/** The user's one flat row of preferences on the server, and its copy in the settings store. */
import { clock, parseScheduledTime } from '@shared/days/time-of-day';
import type { ServerNotificationPrefs as Prefs } from '@/lib/ipc';
import type { AppSettings, NotificationCategory } from '@/stores/settings-store';

/** `sync_status` has no field: it stays on this machine. */
export const CATEGORY_TO_SERVER_FIELD = [
  ['messages', 'chat_messages'],
  ['tasks', 'task_assigned'],
  ['client_activity', 'client_alert'],
  ['surveys', 'survey_completed'],
] as const satisfies readonly (readonly [NotificationCategory, keyof Prefs])[];

/** Indexed like the server's column. */
export const WEEKLY_SUMMARY_DAY_KEYS = (
  ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'] as const
).map((day) => `rrule.weekdayLong.${day}` as const);

const WEEKLY_SUMMARY_DEFAULT_TIME = '09:00';

export const applyPatch = (row: Prefs | null, patch: Prefs): Prefs | null =>
  row && { ...row, ...patch };

/** What undoes this patch, and nothing that another one changed. */
export function invertPatch(row: Prefs | null, patch: Prefs): Prefs | null {
  const before = Object.entries(row ?? {}).filter(([field]) => field in patch);
  return before.length > 0 ? Object.fromEntries(before) : null;
}

/** Only what the row carries: the other settings keep their values. */
export function serverPrefsToLocalSettings(
  row: Prefs,
  currentCategories: AppSettings['notificationCategories'],
): Partial<AppSettings> {
  const notificationCategories = { ...currentCategories };
  for (const [category, field] of CATEGORY_TO_SERVER_FIELD) {
    notificationCategories[category] = row[field] ?? currentCategories[category];
  }
  const { enabled, promotional, quiet_hours_enabled, quiet_hours_start, quiet_hours_end } = row;
  return {
    notificationCategories,
    ...(typeof enabled === 'boolean' && { notificationsEnabled: enabled }),
    ...(typeof promotional === 'boolean' && { promotionalEnabled: promotional }),
    ...(typeof quiet_hours_enabled === 'boolean' && { quietHoursEnabled: quiet_hours_enabled }),
    ...(quiet_hours_start && { quietHoursFrom: quiet_hours_start }),
    ...(quiet_hours_end && { quietHoursTo: quiet_hours_end }),
  };
}

/** The reverse: the settings as the server's fields. */
export const localSettingsToServerPrefs = (settings: AppSettings): Prefs => ({
  ...Object.fromEntries(
    CATEGORY_TO_SERVER_FIELD.map(([category, field]) => [
      field,
      settings.notificationCategories[category],
    ]),
  ),
  enabled: settings.notificationsEnabled,
  quiet_hours_enabled: settings.quietHoursEnabled,
  quiet_hours_start: settings.quietHoursFrom,
  quiet_hours_end: settings.quietHoursTo,
});

export const normalizeWeeklySummaryDay = (day: number | undefined): number =>
  day !== undefined && Number.isInteger(day) && day >= 0 && day <= 6 ? day : 0;

export const isValidTimeOfDay = (text: string | null | undefined): text is string =>
  parseScheduledTime(text) !== null;

/** For what the server sent. Check typed text instead, or an emptied field would save 09:00. */
export const normalizeTimeOfDay = (text: string | undefined): string =>
  clock(text) || WEEKLY_SUMMARY_DEFAULT_TIME;
