/*
 * Compares the lists of names the app can show with the registries that hold their components. The
 * first test demands an exact match in both directions, the second that no section shown with a
 * sidebar lacks one.
 */
import { expect, it } from 'vitest';
import type { WorkspaceEmbeds } from '@/features/contribution';
import {
  DASHBOARD_COMPONENTS,
  PAGE_COMPONENTS,
  PANEL_COMPONENTS,
  RIGHT_SIDEBAR_COMPONENTS,
  SETTINGS_COMPONENTS,
  WORKSPACE_EMBEDS,
} from '@/features/registry';
import { CLIENT_PANELS } from '@/lib/client-panels';
import { hasContextSidebar, sectionForTab } from '@/lib/tabs/sections';
import { SETTINGS_SECTIONS } from '@/lib/tabs/settings-sections';
import { TAB_TYPES } from '@/lib/tabs/tab-types';
import { SIDEBARS } from './shell/sidebar';
import { SHELL_PAGES } from './tabs/shell-pages';

/**
 * The compiler rejects a name that is no key of `WorkspaceEmbeds`, but not the absence of one, so
 * a new embed has to be added by hand.
 */
const EMBEDS: (keyof WorkspaceEmbeds)[] = [
  'cockpit',
  'messageAction',
  'taskAction',
  'sessionPrescription',
  'setVideoChat',
  'sleepPerformance',
  'engagementRibbon',
];

// Each feature contributes only some screens, so the compiler can't tell when one is absent.
it.each<[string, readonly string[], object]>([
  ['tab type', TAB_TYPES.filter((type) => !SHELL_PAGES.has(type)), PAGE_COMPONENTS],
  ['workspace panel', CLIENT_PANELS.map(({ id }) => id), PANEL_COMPONENTS],
  ['place in the workspace', EMBEDS, WORKSPACE_EMBEDS],
  ['settings section', SETTINGS_SECTIONS, SETTINGS_COMPONENTS],
  ["role's dashboard", ['owner', 'manager', 'trainer'], DASHBOARD_COMPONENTS],
  ['right sidebar', ['ai', 'notifications'], RIGHT_SIDEBAR_COMPONENTS],
])('has a screen for every %s, and none besides', (_kind, names, screens) => {
  // Both sides are sorted, so the order of registration doesn't matter.
  expect(Object.keys(screens).sort()).toEqual(names.toSorted());
});

it('has a sidebar for every section that is shown with one', () => {
  // With empty params the section follows from the tab type alone.
  const sections = TAB_TYPES.map((type) => ({ type, params: {} }))
    .filter(hasContextSidebar)
    .map((tab) => [tab.type, sectionForTab(tab)] as const);
  // Only the palette leads to the team's section.
  const shown = [...sections, ['palette', 'team'] as const];
  // Keeps the pairs without a sidebar, so a failure prints the tab type and section concerned.
  expect(shown.filter(([, section]) => !(section in SIDEBARS))).toEqual([]);
});
