export const PROGRESSION_RULE_TYPES = [
  'linear',
  'double_progressive',
  'periodized',
  'rpe',
  'custom',
] as const;

export const APPLY_MODES = ['review', 'auto'] as const;

export const PROGRESSION_NUMBER_KEYS = [
  'weightIncrementKg',
  'repTarget',
  'setTarget',
  'minReps',
  'maxReps',
  'deloadPercent',
  'deloadFrequencyWeeks',
  'rpeTarget',
  'percentStep',
  'deloadTriggerFailures',
  'roundingKg',
  'maxIncreasePerStepKg',
] as const;
