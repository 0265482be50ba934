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

export type ProgressionRuleType = (typeof PROGRESSION_RULE_TYPES)[number];
export type ProgressionNumberKey = (typeof PROGRESSION_NUMBER_KEYS)[number];

export type ProgressionConfig = { readonly [Key in ProgressionNumberKey]?: number } & {
  readonly notes?: string;
  readonly applyMode?: (typeof APPLY_MODES)[number];
};

const DEFAULTS: Readonly<Record<ProgressionRuleType, ProgressionConfig>> = {
  linear: { weightIncrementKg: 2.5, repTarget: 10, setTarget: 3 },
  double_progressive: { minReps: 8, maxReps: 12, weightIncrementKg: 2.5 },
  periodized: { deloadPercent: 10, deloadFrequencyWeeks: 4 },
  rpe: { rpeTarget: 8, weightIncrementKg: 2.5, percentStep: 2.5 },
  custom: {},
};

/** A trainer has to opt into automatic application. */
export const defaultConfigForType = (type: ProgressionRuleType): ProgressionConfig => ({
  ...DEFAULTS[type],
  applyMode: 'review',
});
