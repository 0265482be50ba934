import type { IconName } from '@/styles/icon-names';

/** The areas of a client's app that can be switched, in display order. The server knows the same keys. */
export const CLIENT_FEATURE_DEFINITIONS = [
  { key: 'exercise_library', icon: 'lightning' },
  { key: 'workout', icon: 'lightning' },
  { key: 'nutrition', icon: 'apple' },
  { key: 'meal_schedule', icon: 'calendar-clock' },
  { key: 'supplements', icon: 'flask' },
  { key: 'habits', icon: 'list-multiple-choice' },
  { key: 'cycle_tracking', icon: 'sync' },
  { key: 'analytics', icon: 'chart-bar' },
  { key: 'steroid_plotter', icon: 'chart-line' },
] as const satisfies readonly { key: string; icon: IconName }[];

export type ClientFeatureKey = (typeof CLIENT_FEATURE_DEFINITIONS)[number]['key'];

export const clientFeatureLabelKey = (key: ClientFeatureKey) =>
  `clients.featureSettings.features.${key}.label` as const;

export const clientFeatureDescriptionKey = (key: ClientFeatureKey) =>
  `clients.featureSettings.features.${key}.description` as const;
