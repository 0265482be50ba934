/*
 * Files tabs under the sections of the activity bar and decides whether a tab gets the context
 * sidebar. LIBRARY_SECTIONS is the source for the library: its section type is derived from the
 * list, and ActivitySection adds the remaining destinations. sectionForTab asks for fixed types
 * first, then for a client or contract among the params, then the pattern table. The order within
 * that table matters, because later patterns also match types that earlier ones claim.
 */
import type { ParseKeys } from 'i18next';
import type { TabRequest } from './tab';
import type { TabType } from './tab-types';

/** The destinations that the activity bar groups under "Library". */
export const LIBRARY_SECTIONS = [
  { section: 'program-library', titleKey: 'programStudio.title', type: 'program-studio' },
  { section: 'workouts', titleKey: 'nav.workouts', type: 'workout-template-list' },
  { section: 'nutrition', titleKey: 'nav.nutrition', type: 'nutrition-template-list' },
  { section: 'supplements', titleKey: 'nav.supplements', type: 'supplement-template-list' },
  { section: 'phases', titleKey: 'nav.phases', type: 'phase-template-list' },
  { section: 'habits', titleKey: 'nav.habits', type: 'habit-template-list' },
  { section: 'surveys', titleKey: 'nav.surveys', type: 'survey-list' },
  { section: 'task-library', titleKey: 'tasks.sidebar.templatesTabTitle', type: 'task-templates' },
  {
    section: 'contract-library',
    titleKey: 'contracts.templates.title',
    type: 'contract-templates',
  },
  { section: 'knowledge', titleKey: 'nav.knowledgeBase', type: 'kb-browser' },
] as const satisfies readonly { section: string; titleKey: ParseKeys; type: TabType }[];

/**
 * Follows the list, so a new entry there extends this union; `as const` keeps the names literal
 * instead of widening them to string.
 */
export type LibrarySection = (typeof LIBRARY_SECTIONS)[number]['section'];

/** The company's contracts are written by its leaders. */
export const libraryFor = (isManagement: boolean) =>
  LIBRARY_SECTIONS.filter(({ section }) => isManagement || section !== 'contract-library');

export type ActivitySection =
  | LibrarySection
  | 'overview'
  | 'notifications'
  | 'help'
  | 'clients'
  | 'tasks'
  | 'chat'
  | 'analytics'
  | 'team'
  | 'settings'
  | 'admin';

/**
 * Looks in the same list that the type comes from, so the check and the type can't drift apart.
 */
export const isLibrarySection = (section: ActivitySection): section is LibrarySection =>
  LIBRARY_SECTIONS.some((entry) => entry.section === section);

/** The first pattern that matches a tab's type decides. */
const SECTION_BY_TYPE: readonly (readonly [RegExp, ActivitySection])[] = [
  [/^(client-(detail|list)|workout-(session|occurrence)|(nutrition|supplement)-plan)$/, 'clients'],
  [/^task-templates$/, 'task-library'],
  [/^contract-templates$/, 'contract-library'],
  [/^program-studio$/, 'program-library'],
  [/^kb-browser$/, 'knowledge'],
  [/^(workout-template|exercise-library$|activity-catalog$)/, 'workouts'],
  [/^(nutrition-template|food-database$|recipes?$)/, 'nutrition'],
  [/^supplement-template/, 'supplements'],
  [/^habit-template/, 'habits'],
  [/^phase-template/, 'phases'],
  [/^(survey-|intake-inbox$)/, 'surveys'],
  [/^task-/, 'tasks'],
  [/^chat-/, 'chat'],
  [/^(analytics|goals)-/, 'analytics'],
  [/^settings$/, 'settings'],
  [/^(admin-|contract-|staff-substitutions$)/, 'admin'],
];

/**
 * For example, `task-templates` reaches its own pattern before the one for `task-`, which would
 * file it under tasks, as it does `task-epics`. `contract-templates` likewise comes before the
 * `contract-` pattern of the admin section.
 */
export function sectionForTab(
  tab: Pick<TabRequest, 'type' | 'params'> | undefined,
): ActivitySection {
  // Without an open tab the overview counts as the current section.
  if (!tab || tab.type === 'dashboard') return 'overview';
  // Has to come before the params, or help opened with a clientId would move to the clients.
  if (tab.type === 'notifications' || tab.type === 'help') return tab.type;
  // A client's plan belongs to the client, although it shares its editor with the templates.
  if (tab.params.clientId || tab.params.contractId) return 'clients';
  // A type that no pattern knows ends in the overview, so a tab from another build still has a
  // section.
  return SECTION_BY_TYPE.find(([pattern]) => pattern.test(tab.type))?.[1] ?? 'overview';
}

/** These pages bring their own navigation, or the sidebar would repeat them. */
const WITHOUT_SIDEBAR: ReadonlySet<TabType> = new Set([
  'dashboard',
  'client-list',
  'chat-inbox',
  'kb-browser',
  'program-studio',
  'notifications',
  'help',
]);

/**
 * A type that is not in the set gets the sidebar, so a new page with its own navigation has to be
 * added there.
 */
export const hasContextSidebar = (tab: Pick<TabRequest, 'type'> | undefined): boolean =>
  tab !== undefined && !WITHOUT_SIDEBAR.has(tab.type);
