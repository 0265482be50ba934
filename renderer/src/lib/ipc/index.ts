/*
 * Gathers the call groups of the neighbouring modules into one `ipc` object and re-exports the
 * types and helpers that go with it. A page calls, say, `ipc.payments.listOffers()`, awaits the
 * response and hands it to `unwrap`, which returns the data or throws an `IpcError`. `entity` is a
 * function rather than a group: it takes an entity name and goes through `window.api`.
 */
import { analytics, clientActivity } from './analytics';
import { chat } from './chat';
import { clientGroups } from './client-groups';
import {
  clientDashboardSettings,
  clientFeatureSettings,
  clientMedia,
  clientMetricSettings,
  clients,
  notifications,
  staffNotifications,
} from './clients';
import {
  auditTrail,
  companySettings,
  featureFlags,
  intake,
  invitations,
  legal,
  payments,
} from './company';
import { contracts } from './contracts';
import { entity } from './entity';
import {
  files,
  food,
  planDictation,
  recipes,
  searchAnalytics,
  tasks,
  taskTemplates,
  templateLibraries,
  trainerDashboard,
  videoAnnotations,
} from './library';
import { programStudio, programs } from './programs';
import { auth, mutations, sdk, sync } from './session';
import {
  dayOverrides,
  exerciseCatalog,
  exerciseMetricOverrides,
  exercises,
  exerciseThumbnail,
  phases,
  progression,
  workouts,
} from './training';
import { language, pageStorage, theme, win } from './windows';

export type {
  DayOverrideBulkSkipInput,
  DayOverrideFeature,
  DayOverrideMode,
  DayOverrideUpsertInput,
} from '@shared/bridge/members/day-overrides';
export type { ClientExerciseMetricOverride } from '@shared/bridge/members/exercises';
export type { ServerNotificationPrefs } from '@shared/bridge/members/notifications';
export type { DetachedTabInfo } from '@shared/bridge/members/tabs';
export type { EntityCrud, EntityUpdates } from './entity';
export { hasStatus, IpcError } from './ipc-error';
export { unwrap } from './unwrap';
export { WriteSet } from './write-set';

/**
 * A page's one way to the main process. Methods return the result envelope and don't fail on an
 * error: branch on `success`, or pass the response to `unwrap`.
 */
export const ipc = {
  exerciseCatalog,
  templateLibraries,
  clientMedia,
  taskTemplates,
  tasks,
  entity,
  auth,
  sync,
  win,
  theme,
  language,
  pageStorage,
  clients,
  notifications,
  staffNotifications,
  chat,
  analytics,
  contracts,
  workouts,
  clientActivity,
  files,
  invitations,
  food,
  recipes,
  searchAnalytics,
  featureFlags,
  clientFeatureSettings,
  clientMetricSettings,
  clientGroups,
  dayOverrides,
  exercises,
  trainerDashboard,
  videoAnnotations,
  planDictation,
  exerciseThumbnail,
  clientDashboardSettings,
  auditTrail,
  companySettings,
  intake,
  phases,
  programs,
  programStudio,
  exerciseMetricOverrides,
  mutations,
  progression,
  sdk,
  payments,
  legal,
};

/**
 * Derived from the object, so a group added above joins the type without a second declaration.
 */
export type Ipc = typeof ipc;

/**
 * Evaluated once, when the module loads. The optional chaining keeps the import from throwing
 * where no bridge exists, and the result is then `false`; a bridge put in place later doesn't
 * change it.
 */
export const isMac = window.desktopApi?.platform === 'darwin';
