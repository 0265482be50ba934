/** The rules by which the server scores the risk that a client leaves. */

/** `tiers` gives the points of the highest tier reached; `flag` has a single one. */
export type ChurnShape = 'tiers' | 'flag';
/** The side of a tier's boundary, the boundary included, on which its points are given. */
export type ChurnDirection = 'above' | 'below';
export type ChurnUnit = 'days' | 'percent' | 'goals' | 'boolean';

export interface ChurnTier {
  readonly at: number;
  readonly points: number;
}

interface ChurnRule {
  readonly unit: ChurnUnit;
  readonly shape: ChurnShape;
  readonly direction: ChurnDirection;
  /** What the value is measured against. */
  readonly reference: 'today' | 'previous_30_days';
  /** A value of 0 or less never scores, even below a boundary. */
  readonly requiresPositive: boolean;
  /** Fewest points first. */
  readonly tiers: readonly ChurnTier[];
}

export const CHURN_FACTOR_KEYS = [
  'no_activity_days',
  'session_drop',
  'contract_days_left',
  'no_contact_days',
  'overdue_goals',
  'no_active_plan',
] as const;
export type ChurnFactorKey = (typeof CHURN_FACTOR_KEYS)[number];

export interface ChurnFactorSpec extends ChurnRule {
  readonly textKey: `analytics.churn.factors.${ChurnFactorKey}`;
  readonly maxPoints: number;
}

const factor = (
  key: ChurnFactorKey,
  unit: ChurnUnit,
  tiers: readonly (readonly [at: number, points: number])[],
  rule: Partial<ChurnRule> = {},
): ChurnFactorSpec => ({
  textKey: `analytics.churn.factors.${key}`,
  unit,
  shape: unit === 'boolean' ? 'flag' : 'tiers',
  direction: 'above',
  reference: 'today',
  requiresPositive: false,
  tiers: tiers.map(([at, points]) => ({ at, points })),
  maxPoints: Math.max(...tiers.map(([, points]) => points)),
  ...rule,
});

// biome-ignore format: one line a factor reads as a table
export const CHURN_FACTORS: Readonly<Record<ChurnFactorKey, ChurnFactorSpec>> = {
  no_activity_days: factor('no_activity_days', 'days', [[7, 10], [14, 20], [30, 30]]),
  session_drop: factor('session_drop', 'percent', [[25, 10], [50, 20]], { reference: 'previous_30_days' }),
  contract_days_left: factor('contract_days_left', 'days', [[30, 10], [14, 20]], { direction: 'below' }),
  no_contact_days: factor('no_contact_days', 'days', [[14, 8], [30, 15]]),
  overdue_goals: factor('overdue_goals', 'goals', [[1, 5], [2, 10]]),
  no_active_plan: factor('no_active_plan', 'boolean', [[1, 10]]),
};

export interface ChurnLevel {
  readonly key: 'low' | 'medium' | 'high' | 'critical';
  readonly minScore: number;
}

/** Highest first. */
export const CHURN_LEVELS: readonly ChurnLevel[] = [
  { key: 'critical', minScore: 70 },
  { key: 'high', minScore: 50 },
  { key: 'medium', minScore: 25 },
  { key: 'low', minScore: 0 },
];

export const CHURN_LEVEL_INSUFFICIENT_DATA = 'insufficient_data';

export const CHURN_MIN_DATA = {
  unit: 'days',
  count: 30,
  levelKey: CHURN_LEVEL_INSUFFICIENT_DATA,
  source: 'first_contract_start',
  rule: 'at_least',
} as const;

export const CHURN_SCORE_CAP = 95;
export const CHURN_SCORE_CALIBRATED: boolean = false;
