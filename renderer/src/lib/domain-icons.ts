import type { IconName } from '@/styles/icon-names';

/**
 * The glyph of each thing of the trade. The companion mobile app draws the same picture for the
 * same thing, so the table changes only together with it.
 */
export const DOMAIN_ICONS = {
  workout: 'dumbbell',
  exercise: 'dumbbell',
  session_history: 'history',
  nutrition: 'cutlery',
  supplement: 'flask',
  metric: 'chart-bar',
  analytics: 'chart-line-up',
  goal: 'flag',
  habit: 'check-circle',
  check_in: 'clipboard',
  knowledge_base: 'book',
  chat: 'chat',
  calendar: 'calendar',
  activity: 'run',
  profile: 'user',
  notification: 'bell',
  streak: 'flame',
  weight_scale: 'scale',
  timer: 'clock',
  edit: 'edit',
  delete: 'trash',
  add: 'plus',
  search: 'search',
  filter: 'filter',
  warning: 'alert-triangle',
  info: 'info-circle',
} as const satisfies Record<string, IconName>;

export type DomainConcept = keyof typeof DOMAIN_ICONS;
