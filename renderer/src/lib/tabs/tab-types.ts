import type { IconName } from '@/styles/icon-names';

/** Every kind of screen that a tab can show, with its icon. */
const TAB_ICONS = {
  dashboard: 'chart-bar',
  notifications: 'bell',
  help: 'interrogation',
  settings: 'cog',

  'client-list': 'users',
  'client-detail': 'user',
  'staff-substitutions': 'repeat',

  'workout-template-list': 'clipboard',
  'workout-template': 'dumbbell',
  'program-studio': 'clipboard',
  'workout-session': 'stopwatch',
  'workout-occurrence': 'calendar',
  'exercise-library': 'dumbbell',
  'activity-catalog': 'run',

  'nutrition-template-list': 'clipboard',
  'nutrition-template': 'carrot',
  'nutrition-plan': 'carrot',
  'food-database': 'search',
  recipes: 'book',
  recipe: 'book',

  'supplement-template-list': 'clipboard',
  'supplement-template': 'bottle',
  'supplement-plan': 'bottle',
  'habit-template-list': 'check-circle',
  'habit-template': 'check-circle',
  'phase-template-list': 'calendar-clock',
  'phase-template': 'calendar-clock',

  'survey-list': 'clipboard',
  'survey-builder': 'edit',
  'survey-responses': 'chart-pie',
  'intake-inbox': 'tray-in',
  'kb-browser': 'book',

  'task-board': 'bookmark',
  'task-detail': 'check-square',
  'task-templates': 'file-copy',
  'task-epics': 'flag',
  'task-generators': 'refresh',
  'task-smart-lists': 'filter',
  'task-timeline': 'calendar',
  'task-reports': 'chart-bar',
  'task-custom-fields': 'hashtag',

  'chat-inbox': 'chat',
  'chat-conversation': 'chat',
  'chat-new': 'chat-text',
  'chat-create-group': 'users',
  'chat-broadcast': 'megaphone',

  'analytics-portfolio': 'chart-bar',
  'analytics-client': 'chart-line',
  'analytics-exercise': 'chart-line',
  'analytics-cohort': 'chart-bar',
  'analytics-funnel': 'chart-line',
  'analytics-churn': 'triangle-warning',
  'analytics-staff': 'users',
  'analytics-team-activity': 'clock',
  'analytics-volume': 'chart-bar',
  'analytics-prs': 'medal',
  'analytics-engagement': 'chart-line',
  'analytics-revenue': 'dollar',
  'analytics-communication': 'chat',
  'analytics-surveys': 'clipboard',
  'goals-rollup': 'bullseye-arrow',
  'goals-timeline': 'time-past',

  'contract-detail': 'file-signature',
  'contract-templates': 'copy',
  'contract-renewals': 'refresh',

  'admin-overview': 'dashboard',
  'admin-company': 'building',
  'admin-members': 'user-group-2',
  'admin-invitations': 'megaphone',
  'admin-contracts': 'file-edit',
  'admin-payments': 'sack-dollar',
  'admin-privacy': 'shield',
  'admin-audit': 'history',
  'admin-recycle-bin': 'trash',
  'admin-client-groups': 'user-group-3',
} as const satisfies Record<string, IconName>;

export type TabType = keyof typeof TAB_ICONS;

export const isTabType = (type: string): type is TabType => Object.hasOwn(TAB_ICONS, type);

export const TAB_TYPES: readonly TabType[] = Object.keys(TAB_ICONS).filter(isTabType);

export const tabIcon = (type: string): IconName => (isTabType(type) ? TAB_ICONS[type] : 'file');

const CHAT_TAB_TYPES: readonly string[] = TAB_TYPES.filter((type) => type.startsWith('chat-'));

export const isChatTab = (tab: { readonly type: string } | undefined): boolean =>
  tab !== undefined && CHAT_TAB_TYPES.includes(tab.type);
