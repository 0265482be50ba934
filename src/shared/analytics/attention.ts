/**
 * What makes a client need attention. The server and the clients' apps hold the same rules. A rule
 * reports what was measured and which threshold it crossed, never what to do about it.
 */

import { roundTo } from '../core/numbers';
import type { PhaseIntent } from '../habits/phase-intents';

export interface AttentionRule {
  readonly key: AttentionRuleKey;
  readonly nameDe: string;
  readonly nameEn: string;
  /**
   * Given in the rule's unit. A value equal to it already fires, in either direction.
   */
  readonly threshold: number;
  readonly unit: 'percent' | 'minutes' | 'days';
  readonly direction: 'at_or_above' | 'at_or_below';
  /** Compare the magnitude of the value. */
  readonly absolute: boolean;
  /** The window over which callers measure. */
  readonly windowDays: number;
  /**
   * A measurement that leaves out its sample count is taken as having 0, so any minimum above 0
   * obliges the caller to supply it. The denominator works the same way.
   */
  readonly minSamples: number;
  readonly minDenominator: number;
  readonly textKey: `attention.factor.${string}`;
  readonly computedBy: readonly ('pack' | 'alerts')[];
  /** The server's alert rule that this one feeds; empty for none. */
  readonly alertRuleKind: string;
  /** Silent while the value moves where the client's current phase aims. */
  readonly phaseExclusion: boolean;
  /**
   * Numbers that apply to single rules. The evaluation below reads only min_span_days, and a rule
   * without it needs no span.
   */
  readonly extras: Readonly<Record<string, number>>;
}

/** In the order in which factors are reported. */
export const ATTENTION_RULE_KEYS = [
  'checkin_completion',
  'client_response_latency',
  'contract_days_left',
  'habit_gap',
  'logging_gap',
  'training_miss',
  'weight_drift',
] as const;

export type AttentionRuleKey = (typeof ATTENTION_RULE_KEYS)[number];

/**
 * Defaults that each rule spreads first, so that its own fields can override them.
 */
const USUAL = {
  direction: 'at_or_above',
  absolute: false,
  minSamples: 0,
  minDenominator: 0,
  computedBy: ['pack'],
  alertRuleKind: '',
  phaseExclusion: false,
  extras: {},
} as const;

/**
 * Has to be spread after the defaults, since it replaces their computedBy and alertRuleKind;
 * placed before them it would have no effect.
 */
const feeds = (alertRuleKind: string) =>
  ({ computedBy: ['pack', 'alerts'], alertRuleKind }) as const;

/**
 * The type check at the end demands an entry for every rule key and that each entry's key equals
 * its property name, while the literal values stay visible to the type system.
 */
export const ATTENTION_RULES = {
  checkin_completion: {
    ...USUAL,
    key: 'checkin_completion',
    nameDe: 'Check-in-Erfüllung',
    nameEn: 'Check-in completion',
    threshold: 60,
    unit: 'percent',
    direction: 'at_or_below',
    windowDays: 28,
    minDenominator: 1,
    textKey: 'attention.factor.checkinCompletion',
  },
  client_response_latency: {
    ...USUAL,
    key: 'client_response_latency',
    nameDe: 'Antwortlatenz',
    nameEn: 'Reply latency',
    threshold: 720,
    unit: 'minutes',
    windowDays: 28,
    minSamples: 3,
    textKey: 'attention.factor.responseLatency',
  },
  contract_days_left: {
    ...USUAL,
    ...feeds('contract_expiring'),
    key: 'contract_days_left',
    nameDe: 'Vertragsende',
    nameEn: 'Contract ending',
    threshold: 14,
    unit: 'days',
    direction: 'at_or_below',
    windowDays: 28,
    textKey: 'attention.factor.contractEnding',
    extras: { grace_period_days: 14, urgent_days: 7 },
  },
  habit_gap: {
    ...USUAL,
    ...feeds('missed_habit_checkins'),
    key: 'habit_gap',
    nameDe: 'Habit-Lücke',
    nameEn: 'Habit gap',
    threshold: 3,
    unit: 'days',
    windowDays: 14,
    textKey: 'attention.factor.habitGap',
    extras: { max_alerts_per_contract: 3 },
  },
  logging_gap: {
    ...USUAL,
    key: 'logging_gap',
    nameDe: 'Erfassungslücke',
    nameEn: 'Logging gap',
    threshold: 4,
    unit: 'days',
    windowDays: 28,
    textKey: 'attention.factor.loggingGap',
  },
  training_miss: {
    ...USUAL,
    ...feeds('workout_adherence'),
    key: 'training_miss',
    nameDe: 'Trainingsausfall',
    nameEn: 'Missed training',
    threshold: 40,
    unit: 'percent',
    windowDays: 14,
    minDenominator: 3,
    textKey: 'attention.factor.trainingMiss',
  },
  weight_drift: {
    ...USUAL,
    ...feeds('weight_trend'),
    key: 'weight_drift',
    nameDe: 'Gewichtsdrift',
    nameEn: 'Weight drift',
    threshold: 2,
    unit: 'percent',
    absolute: true,
    windowDays: 14,
    minSamples: 2,
    textKey: 'attention.factor.weightDrift',
    phaseExclusion: true,
    extras: { min_span_days: 4 },
  },
} as const satisfies { readonly [Key in AttentionRuleKey]: AttentionRule & { readonly key: Key } };

/**
 * Rounding applies only to what is reported. A weight drift of 1.96 percent would round to 2 but
 * stays silent, because the unrounded value is compared with the threshold.
 */
export const ATTENTION_RANK = {
  minTenureDays: 7,
  valueRoundDigits: 1,
  ratioRoundDigits: 2,
} as const;

export interface AttentionMeasurement {
  /** Null when it could not be measured. A 0 in its place would flag every client. */
  readonly value: number | null;
  readonly samples?: number;
  readonly denominator?: number;
  readonly spanDays?: number;
  /**
   * Only rules with phaseExclusion look at this. Null, absent or unlisted intents exclude nothing.
   */
  readonly phaseIntent?: string | null;
  readonly detail?: string;
}

export interface AttentionFactor
  extends Pick<AttentionRule, 'key' | 'unit' | 'threshold' | 'direction' | 'textKey'> {
  readonly value: number;
  /** How far past the threshold the value is. */
  readonly ratio: number;
  readonly detail: string;
}

export interface AttentionResult {
  readonly factors: readonly AttentionFactor[];
  readonly triggeredCount: number;
  /**
   * Is 0 when nothing fired, but also when the only factor sits exactly on an at_or_below
   * threshold; triggeredCount tells the two apart.
   */
  readonly worstRatio: number;
  /** The client is too new to be judged. */
  readonly suppressedByMinData: boolean;
}

/** The sign of the change in body weight that a phase intends. */
const INTENDED_DRIFT: ReadonlyMap<string, number> = new Map<PhaseIntent, number>([
  ['cut', -1],
  ['bulk', 1],
  ['hypertrophy', 1],
]);

/**
 * A drift of -2.5 matches a cut, since both signs are -1. A drift of 0 matches no phase, and an
 * unknown intent yields undefined, which equals no sign.
 */
export const attentionDriftMatchesPhase = (drift: number, intent?: string | null): boolean =>
  INTENDED_DRIFT.get(intent ?? '') === Math.sign(drift);

/**
 * An unknown tenure counts as unlimited, so such a client is judged. Day 7 itself is enough.
 */
export const attentionHasEnoughTenure = (tenureDays?: number | null): boolean =>
  (tenureDays ?? Infinity) >= ATTENTION_RANK.minTenureDays;

/**
 * All three minimums must hold. Missing figures count as 0, which still passes a rule whose
 * minimum is 0.
 */
const hasEnoughData = (rule: AttentionRule, measured: AttentionMeasurement): boolean =>
  (measured.samples ?? 0) >= rule.minSamples &&
  (measured.denominator ?? 0) >= rule.minDenominator &&
  (measured.spanDays ?? 0) >= (rule.extras.min_span_days ?? 0);

/**
 * Returns one factor or an empty list, so that flatMap can drop the silent rules.
 */
function factorOf(rule: AttentionRule, measured?: AttentionMeasurement): AttentionFactor[] {
  // Null is tested explicitly because 0 is a real value: a check-in completion of 0 percent must
  // be able to fire.
  if (!measured || measured.value === null || !hasEnoughData(rule, measured)) return [];
  const { value, phaseIntent, detail = '' } = measured;
  // Needs the signed value, so it comes before the magnitude is taken; afterwards a loss and a
  // gain would look alike.
  if (rule.phaseExclusion && attentionDriftMatchesPhase(value, phaseIntent)) return [];

  const { key, unit, threshold, direction, textKey } = rule;
  const compared = rule.absolute ? Math.abs(value) : value;
  const isAbove = direction === 'at_or_above';
  // Negating the whole comparison also keeps NaN silent, as it fails either test.
  if (!(isAbove ? compared >= threshold : compared <= threshold)) return [];
  // Above a threshold the ratio is a multiple that starts at 1: 50 against 40 gives 1.25. Below
  // one it is the missing share and starts at 0: 45 against 60 gives 0.25. It passes 1 only for
  // negative values, such as days after a contract's end.
  const ratio = (isAbove ? compared : threshold - compared) / threshold;
  return [
    {
      key,
      value: roundTo(value, ATTENTION_RANK.valueRoundDigits),
      unit,
      threshold,
      direction,
      ratio: roundTo(ratio, ATTENTION_RANK.ratioRoundDigits),
      textKey,
      detail,
    },
  ];
}

/** The rules that fire. A rule without a measurement never does. */
export function evaluateAttention(
  measurements: { readonly [Key in AttentionRuleKey]?: AttentionMeasurement },
  tenureDays?: number | null,
): AttentionResult {
  const suppressedByMinData = !attentionHasEnoughTenure(tenureDays);
  // Goes through the fixed key list, so the order of the factors doesn't depend on how the caller
  // built the measurements.
  const factors = suppressedByMinData
    ? []
    : ATTENTION_RULE_KEYS.flatMap((key) => factorOf(ATTENTION_RULES[key], measurements[key]));
  // The 0 in the maximum covers an empty list, for which Math.max alone would return -Infinity.
  return {
    factors,
    triggeredCount: factors.length,
    worstRatio: Math.max(0, ...factors.map(({ ratio }) => ratio)),
    suppressedByMinData,
  };
}
