import { event, message, request } from '../member';

/** Decides whether a staff notification may show, and with sound. Times are local `HH:MM`. */
export interface NotificationGateState {
  readonly enabled: boolean;
  readonly sound: boolean;
  /** Whether chat messages are wanted; the server itself leaves out what else is switched off. */
  readonly messages: boolean;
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

/** One kind of push that staff can get. */
export interface StaffNotificationType {
  readonly key: string;
  readonly category: string;
  readonly pref_key: string;
  readonly current: boolean;
  readonly text_key: string;
  /** `planned` while nothing sends it. */
  readonly status: 'live' | 'planned';
  readonly is_company_override: boolean;
  readonly company_default: boolean;
}

export interface StaffNotificationPrefsResponse {
  readonly preferences: Switches;
  /** In display order, like the categories. */
  readonly catalog: readonly StaffNotificationType[];
  readonly categories: readonly { readonly key: string; readonly text_key: string }[];
  /** True until the user has saved once. */
  readonly needs_review: boolean;
}

export interface CompanyNotificationDefaultsResponse {
  /** Only the deviations from `system_defaults`. */
  readonly defaults: Switches;
  readonly system_defaults: Switches;
  readonly catalog: readonly StaffNotificationType[];
}

export const notificationMembers = {
  setNotificationGate: message<[gate: NotificationGateState]>('notifications:setGate'),
  /** A desktop banner was clicked. `url` is a tab address, a path or a web address. */
  onNotificationNavigate: event<{ readonly url: string; readonly notificationId: string }>(
    'notification:navigate',
  ),

  getNotificationPrefs: request<[], ServerNotificationPrefs>('notifications:getPrefs'),
  updateNotificationPrefs: request<
    [changes: ServerNotificationPrefs],
    { readonly success?: boolean; readonly message?: string }
  >('notifications:updatePrefs'),
  staffNotificationPrefs: request<[], StaffNotificationPrefsResponse>(
    'staff-notifications:prefs:get',
  ),
  updateStaffNotificationPrefs: request<[changes: Switches], StaffNotificationPrefsResponse>(
    'staff-notifications:prefs:update',
  ),
  companyNotificationDefaults: request<[], CompanyNotificationDefaultsResponse>(
    'staff-notifications:companyDefaults:get',
  ),
  updateCompanyNotificationDefaults: request<
    [{ readonly defaults: Switches }],
    CompanyNotificationDefaultsResponse
  >('staff-notifications:companyDefaults:update'),
};
