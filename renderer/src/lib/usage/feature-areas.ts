import type { FeatureArea } from '@shared/usage/staff-time';

/** The first rule that fits a tab's type decides. */
const AREAS: readonly (readonly [type: RegExp, area: FeatureArea])[] = [
  [/^chat-/, 'communication'],
  [/^(?:nutrition|food|recipe|supplement)/, 'nutrition_management'],
  [/^workout-(?:session|occurrence)$/, 'session_delivery'],
  [/^(?:client-detail|survey-responses)$/, 'progress_review'],
  [/^(?:workout|exercise|activity|program|habit|phase|survey|kb)-/, 'plan_management'],
  [/^goals-/, 'goals'],
  [/^analytics-/, 'analytics'],
];

export const featureAreaForTab = (type = ''): FeatureArea =>
  AREAS.find(([rule]) => rule.test(type))?.[1] ?? 'admin';
