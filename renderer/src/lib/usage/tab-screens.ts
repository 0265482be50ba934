/** Which catalogue screen a tab counts as. No id of a tab or a client plays a part. */

import { isUsageScreen } from '@shared/usage/catalogue';
import type { UsageScreen } from '@shared/usage/screens';
import type { ClientWorkspaceSection } from '@/stores/client-detail-ui-store';
import { SETTINGS_SECTION_SCREENS, settingsSectionOf } from '../tabs/settings-sections';
import type { TabParams } from '../tabs/tab';
import { TAB_TYPES, type TabType } from '../tabs/tab-types';

/**
 * A full record: a new workspace section doesn't compile until it has a screen.
 */
export const CLIENT_SECTION_SCREENS: Readonly<Record<ClientWorkspaceSection, UsageScreen>> = {
  overview: 'client_detail_overview',
  planning: 'client_detail_planning',
  history: 'client_detail_history',
  profile: 'client_detail_profile',
};

export const settingsScreen = (section?: string): UsageScreen =>
  SETTINGS_SECTION_SCREENS[settingsSectionOf(section)];

export interface ScreenContext {
  readonly clientSection?: ClientWorkspaceSection | undefined;
}

type ScreenRule = UsageScreen | ((params: TabParams, context: ScreenContext) => UsageScreen);

/**
 * Types whose screen has another name or depends on params or context. The others fall through to
 * `screenNamedLike`.
 */
const EXCEPTIONS: Partial<Record<TabType, ScreenRule>> = {
  dashboard: 'home',
  settings: ({ section }) => settingsScreen(section),
  // The section comes from storage, where another build may have left one that we don't know.
  'client-detail': (_, { clientSection = 'overview' }) =>
    CLIENT_SECTION_SCREENS[clientSection] ?? CLIENT_SECTION_SCREENS.overview,
  'workout-template': ({ mode }) => (mode === 'plan' ? 'plan_editor' : 'training_template_editor'),
  'workout-occurrence': 'plan_editor',
  'nutrition-plan': (params) =>
    Object.keys(params).length > 0 ? 'nutrition_plan' : 'nutrition_templates',
};

/**
 * 'client-list' becomes 'client_list' and counts only if the catalogue has that screen; otherwise
 * the tab counts as 'other'.
 */
function screenNamedLike(type: TabType): UsageScreen {
  const name = type.replaceAll('-', '_');
  return isUsageScreen(name) ? name : 'other';
}

/**
 * Built once on import, so `EXCEPTIONS` must stand above it. An exception goes before the name.
 */
export const TAB_SCREENS: ReadonlyMap<string, ScreenRule> = new Map(
  TAB_TYPES.map((type) => [type, EXCEPTIONS[type] ?? screenNamedLike(type)]),
);

export function usageScreenForTab(
  type: string,
  params: TabParams = {},
  context: ScreenContext = {},
): UsageScreen {
  // A function rule runs on each call and so follows the current params: 'workout-template' gives
  // 'plan_editor' with mode 'plan' and 'training_template_editor' without it. A type outside the
  // map gives 'other'.
  const rule = TAB_SCREENS.get(type) ?? 'other';
  return typeof rule === 'function' ? rule(params, context) : rule;
}
