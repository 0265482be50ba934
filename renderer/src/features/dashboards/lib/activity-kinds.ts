/** Action types and feature areas keep one colour wherever they are drawn. */
import type { ActionType, FeatureArea } from '@shared/analytics/trainer-reports';

const BLUE = 'var(--color-info-ink)';
const GREEN = 'var(--color-success-ink)';
const PURPLE = 'var(--color-purple-ink)';
const INDIGO = '#5f6fd0';
const TEAL = '#3aa6a6';
const YELLOW = '#c9b037';
const PINK = '#d070a8';
const ORANGE = '#d5803f';

/**
 * The Map is built over the two union types, so a misspelt key fails to compile, while the wider
 * annotation lets activityColour look up a plain string. Colours repeat across the list:
 * 'workout_session' and 'session_delivery' are both blue.
 */
const COLOURS: ReadonlyMap<string, string> = new Map<ActionType | FeatureArea, string>([
  ['workout_session', BLUE],
  ['workout_plan', INDIGO],
  ['nutrition_plan', GREEN],
  ['supplement_plan', TEAL],
  ['goal_update', PURPLE],
  ['note_added', YELLOW],
  ['message_sent', PINK],
  ['progress_reviewed', ORANGE],
  ['session_delivery', BLUE],
  ['plan_management', INDIGO],
  ['nutrition_management', GREEN],
  ['communication', PINK],
  ['analytics', PURPLE],
  ['goals', YELLOW],
  ['progress_review', ORANGE],
  ['admin', 'var(--color-edge)'],
]);

/**
 * A key outside the map gets the muted foreground colour, never undefined.
 */
export const activityColour = (key: string): string =>
  COLOURS.get(key) ?? 'var(--color-foreground-muted)';
