/*
 * Holds the table of tab types and answers questions about a type from it. The table's keys form
 * the type union, the runtime list and the guard, so one new row reaches all three. The lookups
 * for icon, work area and chat accept a plain string, because a restored tab may carry a type that
 * this build doesn't know. They pass it through the guard or a list made from the table, and an
 * unknown type gets a fallback instead of an error.
 */
import type { FeatureArea } from '@shared/analytics/trainer-reports';
import type { IconName } from '@/styles/icon-names';

/** Every kind of screen that a tab can show, with its icon and the work that time in it counts as. */
const TABS = {
  dashboard: ['chart-bar', 'admin'],
  notifications: ['bell', 'admin'],
  help: ['interrogation', 'admin'],
  settings: ['cog', 'admin'],

  'client-list': ['users', 'admin'],
  'client-detail': ['user', 'progress_review'],
  'staff-substitutions': ['repeat', 'admin'],

  'workout-template-list': ['clipboard', 'plan_management'],
  'workout-template': ['dumbbell', 'plan_management'],
  'program-studio': ['clipboard', 'plan_management'],
  'workout-session': ['stopwatch', 'session_delivery'],
  'workout-occurrence': ['calendar', 'session_delivery'],
  'exercise-library': ['dumbbell', 'plan_management'],
  'activity-catalog': ['run', 'plan_management'],

  'nutrition-template-list': ['clipboard', 'nutrition_management'],
  'nutrition-template': ['carrot', 'nutrition_management'],
  'nutrition-plan': ['carrot', 'nutrition_management'],
  'food-database': ['search', 'nutrition_management'],
  recipes: ['book', 'nutrition_management'],
  recipe: ['book', 'nutrition_management'],

  'supplement-template-list': ['clipboard', 'nutrition_management'],
  'supplement-template': ['bottle', 'nutrition_management'],
  'supplement-plan': ['bottle', 'nutrition_management'],
  'habit-template-list': ['check-circle', 'plan_management'],
  'habit-template': ['check-circle', 'plan_management'],
  'phase-template-list': ['calendar-clock', 'plan_management'],
  'phase-template': ['calendar-clock', 'plan_management'],

  'survey-list': ['clipboard', 'plan_management'],
  'survey-builder': ['edit', 'plan_management'],
  'survey-responses': ['chart-pie', 'progress_review'],
  'intake-inbox': ['tray-in', 'admin'],
  'kb-browser': ['book', 'plan_management'],

  'task-board': ['bookmark', 'admin'],
  'task-detail': ['check-square', 'admin'],
  'task-templates': ['file-copy', 'admin'],
  'task-epics': ['flag', 'admin'],
  'task-generators': ['refresh', 'admin'],
  'task-smart-lists': ['filter', 'admin'],
  'task-timeline': ['calendar', 'admin'],
  'task-reports': ['chart-bar', 'admin'],
  'task-custom-fields': ['hashtag', 'admin'],

  'chat-inbox': ['chat', 'communication'],
  'chat-conversation': ['chat', 'communication'],
  'chat-new': ['chat-text', 'communication'],
  'chat-create-group': ['users', 'communication'],
  'chat-broadcast': ['megaphone', 'communication'],

  'analytics-portfolio': ['chart-bar', 'analytics'],
  'analytics-client': ['chart-line', 'analytics'],
  'analytics-exercise': ['chart-line', 'analytics'],
  'analytics-cohort': ['chart-bar', 'analytics'],
  'analytics-funnel': ['chart-line', 'analytics'],
  'analytics-churn': ['triangle-warning', 'analytics'],
  'analytics-staff': ['users', 'analytics'],
  'analytics-team-activity': ['clock', 'analytics'],
  'analytics-volume': ['chart-bar', 'analytics'],
  'analytics-prs': ['medal', 'analytics'],
  'analytics-engagement': ['chart-line', 'analytics'],
  'analytics-revenue': ['dollar', 'analytics'],
  'analytics-communication': ['chat', 'analytics'],
  'analytics-surveys': ['clipboard', 'analytics'],
  'goals-rollup': ['bullseye-arrow', 'goals'],
  'goals-timeline': ['time-past', 'goals'],

  'contract-detail': ['file-signature', 'admin'],
  'contract-templates': ['copy', 'admin'],
  'contract-renewals': ['refresh', 'admin'],

  'admin-overview': ['dashboard', 'admin'],
  'admin-company': ['building', 'admin'],
  'admin-members': ['user-group-2', 'admin'],
  'admin-invitations': ['megaphone', 'admin'],
  'admin-contracts': ['file-edit', 'admin'],
  'admin-payments': ['sack-dollar', 'admin'],
  'admin-privacy': ['shield', 'admin'],
  'admin-audit': ['history', 'admin'],
  'admin-recycle-bin': ['trash', 'admin'],
  'admin-client-groups': ['user-group-3', 'admin'],
} as const satisfies Record<string, readonly [IconName, FeatureArea]>;

/**
 * Derived from the rows, so adding or removing one changes the union. Tables typed as a full
 * `Record<TabType, …>`, such as the one in usage/feature-areas.ts, then stop compiling until they
 * match.
 */
export type TabType = keyof typeof TABS;

/**
 * `hasOwn` rather than `in`: a name such as 'toString', which every object inherits, must not pass
 * as a tab type.
 */
export const isTabType = (type: string): type is TabType => Object.hasOwn(TABS, type);

/**
 * In the order of the rows. The filter drops nothing; it only narrows the `string[]` that
 * `Object.keys` returns.
 */
export const TAB_TYPES: readonly TabType[] = Object.keys(TABS).filter(isTabType);

/**
 * The first entry of the row: 'client-detail' gives 'user', an unknown type gives 'file'.
 */
export const tabIcon = (type: string): IconName => (isTabType(type) ? TABS[type][0] : 'file');

/**
 * The second entry of the row: 'survey-responses' gives 'progress_review', an unknown type gives
 * 'admin'.
 */
export const featureAreaForTab = (type = ''): FeatureArea =>
  isTabType(type) ? TABS[type][1] : 'admin';

/**
 * Chosen by prefix, so a new type named 'chat-…' joins without a change here.
 * 'analytics-communication' has the chat icon but stays out. Typed as strings so that `includes`
 * accepts any type name.
 */
const CHAT_TAB_TYPES: readonly string[] = TAB_TYPES.filter((type) => type.startsWith('chat-'));

/**
 * Takes undefined too, so a caller without a tab gets false.
 */
export const isChatTab = (tab: { readonly type: string } | undefined): boolean =>
  tab !== undefined && CHAT_TAB_TYPES.includes(tab.type);
