/*
 * Maps a tab's type to the area of staff work that it counts as. The table must have a row for
 * each member of `TabType`: a type added in tab-types.ts doesn't compile here until it gets an
 * area, and a row for a removed type is rejected too. The lookup checks the name with `isTabType`
 * before it indexes the table. tab-types.ts keeps areas in its own table and exports a function of
 * the same name, so the import path decides which table answers, and a change to one doesn't reach
 * the other.
 */
import type { FeatureArea } from '@shared/usage/staff-time';
import { isTabType, type TabType } from '../tabs/tab-types';

/** Lists every tab type, so that a new one can't be booked as administration by oversight. */
const AREAS: Readonly<Record<TabType, FeatureArea>> = {
  dashboard: 'admin',
  notifications: 'admin',
  help: 'admin',
  settings: 'admin',

  'client-list': 'admin',
  'client-detail': 'progress_review',
  'staff-substitutions': 'admin',

  'workout-template-list': 'plan_management',
  'workout-template': 'plan_management',
  'program-studio': 'plan_management',
  'workout-session': 'session_delivery',
  'workout-occurrence': 'session_delivery',
  'exercise-library': 'plan_management',
  'activity-catalog': 'plan_management',

  'nutrition-template-list': 'nutrition_management',
  'nutrition-template': 'nutrition_management',
  'nutrition-plan': 'nutrition_management',
  'food-database': 'nutrition_management',
  recipes: 'nutrition_management',
  recipe: 'nutrition_management',

  'supplement-template-list': 'nutrition_management',
  'supplement-template': 'nutrition_management',
  'supplement-plan': 'nutrition_management',
  'habit-template-list': 'plan_management',
  'habit-template': 'plan_management',
  'phase-template-list': 'plan_management',
  'phase-template': 'plan_management',

  'survey-list': 'plan_management',
  'survey-builder': 'plan_management',
  'survey-responses': 'progress_review',
  'intake-inbox': 'admin',
  'kb-browser': 'plan_management',

  'task-board': 'admin',
  'task-detail': 'admin',
  'task-templates': 'admin',
  'task-epics': 'admin',
  'task-generators': 'admin',
  'task-smart-lists': 'admin',
  'task-timeline': 'admin',
  'task-reports': 'admin',
  'task-custom-fields': 'admin',

  'chat-inbox': 'communication',
  'chat-conversation': 'communication',
  'chat-new': 'communication',
  'chat-create-group': 'communication',
  'chat-broadcast': 'communication',

  'analytics-portfolio': 'analytics',
  'analytics-client': 'analytics',
  'analytics-exercise': 'analytics',
  'analytics-cohort': 'analytics',
  'analytics-funnel': 'analytics',
  'analytics-churn': 'analytics',
  'analytics-staff': 'analytics',
  'analytics-team-activity': 'analytics',
  'analytics-volume': 'analytics',
  'analytics-prs': 'analytics',
  'analytics-engagement': 'analytics',
  'analytics-revenue': 'analytics',
  'analytics-communication': 'analytics',
  'analytics-surveys': 'analytics',
  'goals-rollup': 'goals',
  'goals-timeline': 'goals',

  'contract-detail': 'admin',
  'contract-templates': 'admin',
  'contract-renewals': 'admin',

  'admin-overview': 'admin',
  'admin-company': 'admin',
  'admin-members': 'admin',
  'admin-invitations': 'admin',
  'admin-contracts': 'admin',
  'admin-payments': 'admin',
  'admin-privacy': 'admin',
  'admin-audit': 'admin',
  'admin-recycle-bin': 'admin',
  'admin-client-groups': 'admin',
};

/**
 * Takes any string, as a restored tab may have a type from another build. The guard comes first,
 * so such a type gives 'admin' instead of undefined, and the result is a valid area in either
 * case. For example, 'workout-session' gives 'session_delivery' and 'no-such-tab' gives 'admin'.
 */
export const featureAreaForTab = (type = ''): FeatureArea =>
  isTabType(type) ? AREAS[type] : 'admin';
