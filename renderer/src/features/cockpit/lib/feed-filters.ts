/*
 * Maps the feed's icon slugs to icon names and sorts its event types under filter chips. Both
 * tables are constants without logic. The type of a chip is derived from the table itself, so an
 * edit to an entry reaches the code that uses the type.
 */
import type { ActivityEventType, ActivityIconSlug } from '@shared/activity/activity-feed';
import type { SharingCategory } from '@shared/sdk/health-consent';
import { DOMAIN_ICONS } from '@/lib/domain-icons';
import type { IconName } from '@/styles/icon-names';

/**
 * Being a `Record` over `ActivityIconSlug`, it fails to compile when a slug has no icon here.
 */
export const ICON_SLUG_TO_UICON: Readonly<Record<ActivityIconSlug, IconName>> = {
  workout: DOMAIN_ICONS.workout,
  metric: 'chart-line',
  habit: DOMAIN_ICONS.habit,
  survey: DOMAIN_ICONS.check_in,
  goal: DOMAIN_ICONS.goal,
  'goal-reached': 'trophy',
  note: 'file',
  meal: DOMAIN_ICONS.nutrition,
  phase: 'calendar-clock',
  cycle: 'moon',
  activity: DOMAIN_ICONS.activity,
  supplement: DOMAIN_ICONS.supplement,
  photo: 'image',
};

interface FilterChoice {
  readonly key: string;
  readonly types: readonly ActivityEventType[];
  /** Without it the client shows none of these. */
  readonly consent?: SharingCategory;
}

/** A chip shows the icon of its first type. Photos aren't mirrored, so no chip names them. */
export const FILTER_GROUPS = [
  { key: 'training', types: ['workout_session'] },
  { key: 'activity', types: ['external_activity'], consent: 'activity' },
  { key: 'nutrition', types: ['nutrition_meal'] },
  { key: 'supplements', types: ['supplement_day'] },
  {
    key: 'tracking',
    types: ['body_metric', 'habit_checkin', 'survey_completed', 'cycle_period', 'cycle_log'],
  },
  {
    key: 'coaching',
    types: ['client_note', 'goal_created', 'goal_completed', 'phase_started', 'phase_ended'],
  },
] as const satisfies readonly FilterChoice[];

/**
 * A union of the literal entries, not `FilterChoice`: only the `activity` member has `consent`, so
 * reading it takes a check such as `'consent' in group`.
 */
export type FilterGroup = (typeof FILTER_GROUPS)[number];
