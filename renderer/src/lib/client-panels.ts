import { isManagementRole } from '@shared/sdk/staff-roles';
import type { ClientWorkspaceSection } from '@/stores/client-detail-ui-store';
import type { IconName } from '@/styles/icon-names';
import type { ClientFeatureKey } from './client-features';
import { DOMAIN_ICONS } from './domain-icons';

interface PanelOf<Id extends string> {
  readonly id: Id;
  readonly labelKey: `clients.panels.${Id}`;
  readonly icon: IconName;
  /** The server sends an unassigned trainer none of the rows that such a panel shows. */
  readonly requiresAssignment: boolean;
  readonly featureFlag?: string;
  /** The feature of the client's app whose content the panel configures. */
  readonly clientFeatureKey?: ClientFeatureKey;
  readonly enabled: boolean;
}

const panel = <const Id extends string>(
  id: Id,
  icon: IconName,
  gates: Partial<PanelOf<Id>> = {},
): PanelOf<Id> => ({
  id,
  labelKey: `clients.panels.${id}`,
  icon,
  requiresAssignment: true,
  enabled: true,
  ...gates,
});

/**
 * The panels of a client's workspace, by section and in display order. Each is contributed by the
 * feature that owns its subject. A section that shows a panel of an earlier one again names its id.
 */
const WORKSPACE = {
  overview: [panel('status', 'pulse', { requiresAssignment: false }), panel('notes', 'note')],
  planning: [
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
  ],
  history: [
    panel('workoutSessions', DOMAIN_ICONS.session_history, { clientFeatureKey: 'workout' }),
    panel('activities', DOMAIN_ICONS.activity),
    panel('nutritionDiary', 'apple', { clientFeatureKey: 'nutrition' }),
    panel('media', 'image'),
    panel('progress', DOMAIN_ICONS.metric, { clientFeatureKey: 'analytics' }),
    panel('health', 'heart'),
    'surveys',
    'habits',
    panel('supplementHistory', 'bottle', { clientFeatureKey: 'supplements' }),
    panel('analytics', DOMAIN_ICONS.analytics, { clientFeatureKey: 'analytics' }),
    panel('insightsPack', 'lightbulb'),
    panel('cycleTracking', 'sync', { clientFeatureKey: 'cycle_tracking' }),
    panel('steroidPlotter', 'chart-line', { clientFeatureKey: 'steroid_plotter' }),
  ],
  profile: [
    panel('information', DOMAIN_ICONS.profile, { requiresAssignment: false }),
    panel('contract', 'file-signature', {
      requiresAssignment: false,
      featureFlag: 'contract_panel',
    }),
    panel('profileData', 'tag'),
    panel('filesDocuments', 'folder', { featureFlag: 'files_panel' }),
    panel('featureSettings', 'toggle-right', { requiresAssignment: false }),
    panel('dashboardSettings', 'dashboard'),
  ],
} as const satisfies Record<ClientWorkspaceSection, readonly (PanelOf<string> | string)[]>;

type Listed = (typeof WORKSPACE)[ClientWorkspaceSection][number];
export type ClientPanelId = Exclude<Listed, string>['id'];
export type ClientPanelConfig = PanelOf<ClientPanelId>;

const idsOf = (listed: readonly Listed[]): readonly ClientPanelId[] =>
  listed.map((each) => (typeof each === 'string' ? each : each.id));

const { overview, planning, history, profile } = WORKSPACE;

/** Navigation only, in display order: access is decided elsewhere. */
export const SECTION_PANELS: Readonly<Record<ClientWorkspaceSection, readonly ClientPanelId[]>> = {
  overview: idsOf(overview),
  planning: idsOf(planning),
  history: idsOf(history),
  profile: idsOf(profile),
};

const LISTED: readonly Listed[] = [...overview, ...planning, ...history, ...profile];

export const CLIENT_PANELS: readonly ClientPanelConfig[] = LISTED.filter(
  (each) => typeof each !== 'string',
);

/** The nutrition plan owns the meal slots: a second editor would let the two disagree. */
const HIDDEN_PANEL_IDS: readonly ClientPanelId[] = ['mealSchedule'];

export const isPanelVisible = (id: ClientPanelId): boolean => !HIDDEN_PANEL_IDS.includes(id);

/** What staff can author before the client takes part: all but what the client's records fill. */
export const PREPARATION_PANEL_IDS: ReadonlySet<ClientPanelId> = new Set(
  [...SECTION_PANELS.overview, ...SECTION_PANELS.planning, ...SECTION_PANELS.profile].filter(
    isPanelVisible,
  ),
);

const DEFAULT_FLAGS = { files_panel: true, contract_panel: true };

export const enabledFlags = (flags: Readonly<Record<string, boolean>> = {}): ReadonlySet<string> =>
  new Set(Object.entries({ ...DEFAULT_FLAGS, ...flags }).flatMap(([flag, on]) => (on ? flag : [])));

/** Flags bind management too; only the assignment doesn't. */
export function getAccessiblePanels(
  roles: readonly string[],
  isAssigned: boolean,
  flags: ReadonlySet<string>,
): ClientPanelConfig[] {
  const hasAccess = isAssigned || roles.some(isManagementRole);
  return CLIENT_PANELS.filter(
    ({ enabled, featureFlag, requiresAssignment }) =>
      enabled && (!featureFlag || flags.has(featureFlag)) && (hasAccess || !requiresAssignment),
  );
}
