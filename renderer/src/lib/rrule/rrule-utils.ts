/** Recurrence rules: their text, their words and their occurrences. */
export * from './describe-rule';
export * from './describe-rule-english';
export * from './nominal-day';
export * from './occurrences';
export * from './presets';
export * from './rule-state';
export * from './rule-text';
export * from './scheduled-occurrences';
