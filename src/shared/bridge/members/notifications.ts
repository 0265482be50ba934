import { message, request } from '../member';

/** Decides whether a staff notification may show, and with sound. Times are local `HH:MM`. */
export interface NotificationGateState {
  readonly enabled: boolean;
  readonly sound: boolean;
  readonly quietHoursEnabled: boolean;
  readonly quietHoursFrom: string;
  readonly quietHoursTo: string;
}

/** The user's notification preferences as the server keeps them; a write sends changes only. */
export interface ServerNotificationPrefs {
  readonly enabled?: boolean;
  readonly workout_reminders?: boolean;
  readonly chat_messages?: boolean;
  readonly plan_published?: boolean;
  readonly client_set_video?: boolean;
  readonly coach_updates?: boolean;
  readonly promotional?: boolean;
  readonly weekly_summary?: boolean;
  /** 0 is Sunday. */
  readonly weekly_summary_day?: number;
  /** `HH:MM` in the user's time zone. */
  readonly weekly_summary_time?: string;
  readonly task_assigned?: boolean;
  readonly session_reminder?: boolean;
  readonly client_alert?: boolean;
  readonly survey_completed?: boolean;
  readonly intake_received?: boolean;
  readonly quiet_hours_enabled?: boolean;
  readonly quiet_hours_start?: string;
  readonly quiet_hours_end?: string;
  readonly timezone?: string;
  readonly [further: string]: unknown;
}

type Switches = Readonly<Record<string, boolean>>;

/** Notification preferences, and the gate for desktop notifications. */
export const notificationMembers = {
  setNotificationGate: message<[gate: NotificationGateState]>('notifications:setGate'),

  getNotificationPrefs: request<[], ServerNotificationPrefs>('notifications:getPrefs'),
  updateNotificationPrefs: request<
    [changes: ServerNotificationPrefs],
    { readonly success?: boolean; readonly message?: string }
  >('notifications:updatePrefs'),
  staffNotificationPrefs: request<[], unknown>('staff-notifications:prefs:get'),
  updateStaffNotificationPrefs: request<[changes: Switches], unknown>(
    'staff-notifications:prefs:update',
  ),
  companyNotificationDefaults: request<[], unknown>('staff-notifications:companyDefaults:get'),
  updateCompanyNotificationDefaults: request<[{ readonly defaults: Switches }], unknown>(
    'staff-notifications:companyDefaults:update',
  ),
};
