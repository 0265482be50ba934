/*
 * Describes how pages read and change clients, profiles and notification preferences through the
 * main process. Each entry of the table gives a channel, its arguments and its answer, and the
 * pages' API type is derived from that. Some calls name a client by clientId and others by
 * contractId, even within one group: the dashboard settings are read by client but saved and reset
 * by contract. Both are plain strings, so the compiler does not catch a mix-up. CompanyChange is
 * declared here but used by the events of the company and library families, so a change to it
 * reaches them too.
 */
import type { DuplicateCheckResult, ProfileCandidate } from '../duplicates';
import { event, request } from './member';
import type { ExpectedIdentity } from './session';

/** The user's notification preferences as the server keeps them; a write sends changes only. */
export interface ServerNotificationPrefs {
  /**
   * Every field is optional because one type serves both directions. An update of { chat_messages:
   * false } names one switch and leaves the others out, while in an answer a missing field is
   * undefined, not false, and the reader has to choose what that means.
   */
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
  /**
   * The switch and the two times are separate optional fields, so the type allows a change that
   * carries only one of them.
   */
  readonly quiet_hours_enabled?: boolean;
  readonly quiet_hours_start?: string;
  readonly quiet_hours_end?: string;
  readonly timezone?: string;
  /**
   * Lets fields that are not listed here pass in both directions, as unknown. The price is that a
   * misspelt key compiles too: { chat_mesages: false } is accepted as a further field and leaves
   * chat_messages out.
   */
  readonly [further: string]: unknown;
}

/**
 * The size that clientMediaLoadPhoto must be given; it has no default, so the caller decides for
 * each photo.
 */
export type ClientPhotoSize = 'thumbnail' | 'preview';

/** Told to every window after a write that only the server holds. */
export interface CompanyChange {
  /**
   * The event says who wrote and for which company, not what changed, so a listener has to read
   * again to get the new state.
   */
  readonly actor: string;
  /**
   * Lets a window that shows another company leave the event alone.
   */
  readonly companyId: string;
}

/**
 * Any key is allowed, but each value must be true or false, so null cannot stand for "not set". A
 * key that is absent reads as undefined at run time although the type may say boolean; test for it
 * where absent and off differ.
 */
type Switches = Readonly<Record<string, boolean>>;

/** The roster, profiles, a client's own settings and the notification preferences. */
export const clientMembers = {
  getClientRoster: request<[query: unknown], unknown>('clients:getRoster'),
  prepareClient: request<[input: unknown], unknown>('clients:prepare'),
  refreshPreparedClient: request<
    [companyId: string, userId: string, contractId: string],
    { readonly roster_synced: boolean }
  >('clients:refreshPrepared'),
  profileDuplicates: request<[query: unknown], DuplicateCheckResult<ProfileCandidate>>(
    'profiles:duplicates',
  ),
  getClientHealthPanel: request<[query: unknown], unknown>('clientActivity:healthPanel'),
  getTrainerClients: request<[trainerId?: string], readonly unknown[]>(
    'contracts:getTrainerClients',
  ),
  clientMediaListPhotos: request<[clientId: string], readonly unknown[]>('clientMedia:listPhotos'),
  clientMediaLoadPhoto: request<[mediaId: string, size: ClientPhotoSize], string>(
    'clientMedia:loadPhoto',
  ),
  emailExists: request<[email: string], { readonly exists: boolean }>('users:emailExists'),

  getCompanyProfiles: request<[companyId?: string], readonly unknown[]>('profiles:byCompany'),
  searchProfiles: request<
    [options: { readonly query?: string; readonly companyId?: string; readonly limit?: number }],
    readonly unknown[]
  >('profiles:search'),
  getOwnProfile: request<[], unknown>('profiles:own'),
  updateOwnProfile: request<
    [changes: Readonly<Record<string, unknown>>, expected?: ExpectedIdentity],
    unknown
  >('profile:updateOwn'),

  getClientFeatureSettings: request<[clientId: string], Switches>('clientFeatureSettings:get'),
  updateClientFeatureSettings: request<[clientId: string, settings: Switches], Switches>(
    'clientFeatureSettings:update',
  ),
  onClientFeatureSettingsChanged: event<{ readonly clientId: string; readonly companyId: string }>(
    'clientFeatureSettings:changed',
  ),
  updateClientMetricSetting: request<
    [contractId: string, metricId: string, body: { readonly focus_rank: number | null }],
    unknown
  >('client-metric-settings:update'),
  getClientDashboardSettings: request<
    [clientId: string],
    { readonly cards: readonly unknown[]; readonly configured: boolean }
  >('clientDashboardSettings:get'),
  saveClientDashboardSettings: request<
    [contractId: string, cards: readonly unknown[]],
    { readonly id: string }
  >('clientDashboardSettings:save'),
  resetClientDashboardSettings: request<[contractId: string]>('clientDashboardSettings:reset'),
  applyClientDashboardTemplate: request<[], { readonly applied: number }>(
    'clientDashboardSettings:applyToAll',
  ),

  getClientGroupAssignment: request<[clientId: string], unknown>('clientGroups:getAssignment'),
  assignClientGroup: request<[clientId: string, groupId: string | null], unknown>(
    'clientGroups:assign',
  ),
  uploadClientGroupImage: request<[groupId: string, filePath: string], unknown>(
    'clientGroups:uploadImage',
  ),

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
