/** Recurrence rules: their text, their words and their occurrences. */

export { DAY_MS } from '@shared/days/civil-day';
export { parseScheduledTime, type TimeOfDay } from '@shared/days/time-of-day';
export * from '@shared/rrule/nominal-day';
export * from '@shared/rrule/occurrences';
export * from '@shared/rrule/rule-state';
export * from '@shared/rrule/rule-text';
export * from '@shared/rrule/scheduled-occurrences';
export * from './describe-rule';
export * from './describe-rule-english';
export * from './local-occurrences';
export * from './presets';
