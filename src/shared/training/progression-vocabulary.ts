/*
 * Settles which settings a progression rule may carry, reduces stored configs to those keys and
 * supplies starting values for each type of rule. The number keys feed both the key list and the
 * config type, and the rule types are read off the table of defaults, so an entry added in either
 * place widens what is derived from it.
 */
import { isOneOf, type UnknownRecord } from '../core/guards';
import { jsonRecord } from '../core/json-column';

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

/** The server refuses any other key. */
export const PROGRESSION_CONFIG_KEYS = [
  ...PROGRESSION_NUMBER_KEYS,
  'notes',
  'applyMode',
  'distanceStepM',
  'activityMetric',
] as const;

/**
 * Looks at keys alone: a value of the wrong type under a known key stays, which is why the result
 * is a plain record and not a `ProgressionConfig`.
 */
export const sanitizeProgressionConfig = (value: unknown): UnknownRecord =>
  Object.fromEntries(
    Object.entries(jsonRecord(value)).filter(([key]) => isOneOf(PROGRESSION_CONFIG_KEYS, key)),
  );

export type ProgressionNumberKey = (typeof PROGRESSION_NUMBER_KEYS)[number];

export type ProgressionConfig = { readonly [Key in ProgressionNumberKey]?: number } & {
  readonly notes?: string;
  readonly applyMode?: (typeof APPLY_MODES)[number];
};

const DEFAULTS = {
  linear: { weightIncrementKg: 2.5, repTarget: 10, setTarget: 3 },
  double_progressive: { minReps: 8, maxReps: 12, weightIncrementKg: 2.5 },
  periodized: { deloadPercent: 10, deloadFrequencyWeeks: 4 },
  rpe: { rpeTarget: 8, weightIncrementKg: 2.5, percentStep: 2.5 },
  custom: {},
} satisfies Record<string, ProgressionConfig>;

export type ProgressionRuleType = keyof typeof DEFAULTS;
export const PROGRESSION_RULE_TYPES = Object.keys(DEFAULTS) as readonly ProgressionRuleType[];

/** A trainer has to opt into automatic application. */
export const defaultConfigForType = (type: ProgressionRuleType): ProgressionConfig => ({
  ...DEFAULTS[type],
  applyMode: 'review',
});
