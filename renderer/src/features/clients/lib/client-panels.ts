/*
 * Holds the catalogue of a client's panels and decides which of them a staff member can open.
 * Entries are made by `panel`, whose defaults an entry can override. `getAccessiblePanels` filters
 * the catalogue by flag, assignment and role, with the set of flags that `enabledFlags` makes. The
 * preparation set and `isPanelVisible` stand apart and take no part in that filter.
 */
import { isManagementRole } from '@shared/people/staff-roles';
import { DOMAIN_ICONS } from '@/lib/domain-icons';
import type { IconName } from '@/styles/icon-names';
import type { ClientFeatureKey } from './client-features';
import type { ClientPanelId } from './panel-ids';

export interface ClientPanelConfig {
  readonly id: ClientPanelId;
  readonly labelKey: `clients.panels.${ClientPanelId}`;
  readonly icon: IconName;
  /** The server sends an unassigned trainer none of the rows that such a panel shows. */
  readonly requiresAssignment: boolean;
  /**
   * Left out, the panel depends on no flag. A name that is not in the enabled set closes the panel
   * to every role.
   */
  readonly featureFlag?: string;
  /** The feature of the client's app whose content the panel configures. */
  readonly clientFeatureKey?: ClientFeatureKey;
  readonly enabled: boolean;
}

/**
 * `gates` is spread last and so wins over the defaults. An entry that says nothing needs an
 * assignment, which keeps a new panel closed to unassigned trainers until it says otherwise.
 */
const panel = (
  id: ClientPanelId,
  icon: IconName,
  gates: Partial<ClientPanelConfig> = {},
): ClientPanelConfig => ({
  id,
  labelKey: `clients.panels.${id}`,
  icon,
  requiresAssignment: true,
  enabled: true,
  ...gates,
});

/**
 * Accessible panels come back in this order. A `clientFeatureKey` does not restrict staff, as the
 * filter below ignores it.
 */
export const CLIENT_PANELS: readonly ClientPanelConfig[] = [
  panel('status', 'pulse', { requiresAssignment: false }),
  panel('notes', 'note'),

  panel('calendar', DOMAIN_ICONS.calendar),
  panel('phases', 'calendar-clock'),
  panel('workoutPlan', DOMAIN_ICONS.workout, { clientFeatureKey: 'workout' }),
  panel('nutritionPlan', DOMAIN_ICONS.nutrition, { clientFeatureKey: 'nutrition' }),
  panel('supplementPlan', DOMAIN_ICONS.supplement, { clientFeatureKey: 'supplements' }),
  panel('mealSchedule', 'clock', { clientFeatureKey: 'meal_schedule' }),
  panel('goals', DOMAIN_ICONS.goal),
  panel('habits', DOMAIN_ICONS.habit, { clientFeatureKey: 'habits' }),
  panel('surveys', DOMAIN_ICONS.check_in, { clientFeatureKey: 'habits' }),
  panel('knowledgeBase', DOMAIN_ICONS.knowledge_base),

  panel('workoutSessions', DOMAIN_ICONS.session_history, { clientFeatureKey: 'workout' }),
  panel('activities', DOMAIN_ICONS.activity),
  panel('nutritionDiary', 'apple', { clientFeatureKey: 'nutrition' }),
  panel('media', 'image'),
  panel('progress', DOMAIN_ICONS.metric, { clientFeatureKey: 'analytics' }),
  panel('health', 'heart'),
  panel('supplementHistory', 'bottle', { clientFeatureKey: 'supplements' }),
  panel('analytics', DOMAIN_ICONS.analytics, { clientFeatureKey: 'analytics' }),
  panel('insightsPack', 'lightbulb'),
  panel('cycleTracking', 'sync', { clientFeatureKey: 'cycle_tracking' }),
  panel('steroidPlotter', 'chart-line', { clientFeatureKey: 'steroid_plotter' }),

  panel('information', DOMAIN_ICONS.profile, { requiresAssignment: false }),
  panel('contract', 'file-signature', { requiresAssignment: false, featureFlag: 'contract_panel' }),
  panel('profileData', 'tag'),
  panel('filesDocuments', 'folder', { featureFlag: 'files_panel' }),
  panel('featureSettings', 'toggle-right', { requiresAssignment: false }),
  panel('dashboardSettings', 'dashboard'),
];

/** What staff can author before the client takes part. */
export const PREPARATION_PANEL_IDS: ReadonlySet<ClientPanelId> = new Set([
  'status',
  'notes',
  'calendar',
  'phases',
  'workoutPlan',
  'nutritionPlan',
  'supplementPlan',
  'goals',
  'habits',
  'surveys',
  'knowledgeBase',
  'information',
  'filesDocuments',
  'contract',
  'profileData',
  'featureSettings',
  'dashboardSettings',
]);

/**
 * These count as on for as long as the given flags don't mention them.
 */
const DEFAULT_FLAGS = { files_panel: true, contract_panel: true };

/**
 * Given flags override the defaults, also with `false`: `{ files_panel: false, beta: true }`
 * leaves `contract_panel` and `beta`. The empty array makes `flatMap` drop a flag that is off.
 */
export const enabledFlags = (flags: Readonly<Record<string, boolean>> = {}): ReadonlySet<string> =>
  new Set(Object.entries({ ...DEFAULT_FLAGS, ...flags }).flatMap(([flag, on]) => (on ? flag : [])));

/** Flags bind management too; only the assignment doesn't. */
export function getAccessiblePanels(
  roles: readonly string[],
  isAssigned: boolean,
  flags: ReadonlySet<string>,
): ClientPanelConfig[] {
  // One management role among several is enough. An unassigned trainer without one keeps `status`,
  // `information`, `featureSettings` and, while its flag is on, `contract`.
  const hasAccess = isAssigned || roles.some(isManagementRole);
  return CLIENT_PANELS.filter(
    ({ enabled, featureFlag, requiresAssignment }) =>
      enabled && (!featureFlag || flags.has(featureFlag)) && (hasAccess || !requiresAssignment),
  );
}

/** The nutrition plan owns the meal slots: a second editor would let the two disagree. */
const HIDDEN_PANEL_IDS: readonly ClientPanelId[] = ['mealSchedule'];

/**
 * Says nothing about access: `mealSchedule` can be among the accessible panels and still not be
 * visible.
 */
export const isPanelVisible = (id: ClientPanelId): boolean => !HIDDEN_PANEL_IDS.includes(id);
