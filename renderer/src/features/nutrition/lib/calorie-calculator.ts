/*
 * Estimates a client's daily energy need and turns it into a calorie target with grams of each
 * macro. The measures are prefilled from the profile, and separate checks report what the chosen
 * formula lacks. The calculation itself doesn't reject bad input but bounds it, so callers must
 * run those checks first to know whether a result means anything.
 */
import { clamp, finiteOrNull } from '@shared/core/numbers';
import { dateOnly, dayParts } from '@shared/days/civil-day';
import { type EnergyMacro, gramsOfCalories } from '@shared/nutrition/macro-energy';
import type { TableRow } from '@shared/sdk/table-row';

export const ACTIVITY_MULTIPLIERS = {
  sedentary: 1.2,
  light: 1.375,
  moderate: 1.55,
  active: 1.725,
  veryActive: 1.9,
} as const;

/** As a share of the daily expenditure. */
export const GOAL_ADJUSTMENTS = {
  lose: -0.2,
  loseSlowly: -0.1,
  maintain: 0,
  gainSlowly: 0.1,
  gain: 0.15,
} as const;

/** Percent of the calories. */
export const MACRO_SPLITS = {
  balanced: { protein_g: 30, carbs_g: 40, fat_g: 30 },
  highProtein: { protein_g: 40, carbs_g: 35, fat_g: 25 },
  highCarb: { protein_g: 20, carbs_g: 55, fat_g: 25 },
  lowCarb: { protein_g: 35, carbs_g: 20, fat_g: 45 },
  keto: { protein_g: 25, carbs_g: 5, fat_g: 70 },
} as const;

/**
 * Both ends are allowed.
 */
export const CALC_BOUNDS = {
  age: [10, 120],
  weightKg: [20, 400],
  heightCm: [100, 250],
  bodyFat: [2, 70],
} as const;
export type CalcMeasure = keyof typeof CALC_BOUNDS;

/** A cleared measure is NaN, so that it is flagged rather than taken for 0. */
export interface CalcInput extends Readonly<Record<CalcMeasure, number>> {
  readonly formula: keyof typeof FORMULA_MEASURES;
  /** Empty until somebody has chosen. */
  readonly gender: 'female' | 'male' | '';
  readonly activity: keyof typeof ACTIVITY_MULTIPLIERS;
  readonly goal: keyof typeof GOAL_ADJUSTMENTS;
  readonly split: keyof typeof MACRO_SPLITS;
}

/**
 * Only these are checked, so a missing body fat doesn't matter to a formula that ignores it.
 */
export const FORMULA_MEASURES = {
  mifflin: ['age', 'weightKg', 'heightCm'],
  harris: ['age', 'weightKg', 'heightCm'],
  katch: ['weightKg', 'bodyFat'],
} as const;

export interface CalcResult {
  readonly bmr: number;
  readonly tdee: number;
  readonly targetCalories: number;
  readonly macros: Readonly<Record<EnergyMacro, number>>;
}

function ageOn(today: string, birthday: string): number {
  // Compares month and day as text. Born on 1990-12-01, somebody is 36 - 1 = 35 on 2026-10-06, as
  // "10-06" comes before "12-01".
  const isBefore = today.slice(5) < birthday.slice(5);
  return dayParts(today).year - dayParts(birthday).year - Number(isBefore);
}

/**
 * Turns whatever isn't a finite number into NaN, the mark of a cleared measure.
 */
const known = (value: unknown): number => finiteOrNull(value) ?? Number.NaN;

/** A client's own measures. What isn't known is left for the trainer to enter. */
export function measuresOf(
  client: Partial<TableRow<'profiles'>>,
  bodyFat: unknown,
  today: string,
): Partial<CalcInput> {
  const { gender } = client;
  const birthday = dateOnly(client.date_of_birth);
  return {
    gender: gender === 'female' || gender === 'male' ? gender : '',
    age: known(birthday && ageOn(today, birthday)),
    weightKg: known(client.weight_kg),
    heightCm: known(client.height_cm),
    bodyFat: known(bodyFat),
  };
}

export const invalidMeasures = (input: CalcInput): CalcMeasure[] =>
  FORMULA_MEASURES[input.formula].filter(
    (key) => !(input[key] >= CALC_BOUNDS[key][0] && input[key] <= CALC_BOUNDS[key][1]),
  );

/**
 * Katch works from weight and body fat alone and needs no gender.
 */
export const lacksGender = ({ formula, gender }: CalcInput): boolean =>
  gender === '' && formula !== 'katch';

export function calculateBMR(input: CalcInput): number {
  // A cleared or zero measure counts as 1, and a larger one stops at its upper bound, so the sum
  // stays finite while somebody is still typing.
  const measure = (key: CalcMeasure) => clamp(input[key] || 1, 1, CALC_BOUNDS[key][1]);
  const [age, kg, cm] = [measure('age'), measure('weightKg'), measure('heightCm')];
  // An empty gender falls to the female constants.
  const isMale = input.gender === 'male';
  // Based on lean mass: 80 kg with 20 % fat leave 64 kg, which gives 370 + 1382.4 = 1752.4.
  if (input.formula === 'katch') return 370 + 21.6 * kg * (1 - measure('bodyFat') / 100);
  // A man of 30 with 80 kg and 180 cm gets 800 + 1125 - 150 + 5 = 1780.
  if (input.formula === 'mifflin') return 10 * kg + 6.25 * cm - 5 * age + (isMale ? 5 : -161);
  // Harris-Benedict as revised in 1984.
  return isMale
    ? 88.362 + 13.397 * kg + 4.799 * cm - 5.677 * age
    : 447.593 + 9.247 * kg + 3.098 * cm - 4.33 * age;
}

export const calculateTDEE = (bmr: number, activity: CalcInput['activity']) =>
  bmr * ACTIVITY_MULTIPLIERS[activity];

/**
 * An expenditure of 2759 with the goal "lose" gives 2759 × 0.8 = 2207.2, rounded to 2207.
 */
export const calculateTargetCalories = (tdee: number, goal: CalcInput['goal']) =>
  Math.round(tdee * (1 + GOAL_ADJUSTMENTS[goal]));

export const calculateMacros = (calories: number, split: CalcInput['split']) =>
  gramsOfCalories(calories, MACRO_SPLITS[split]);

export function calculate(input: CalcInput): CalcResult {
  // Tiny measures at a high age can push the formula below zero.
  const bmr = Math.max(0, calculateBMR(input));
  const tdee = calculateTDEE(bmr, input.activity);
  const targetCalories = calculateTargetCalories(tdee, input.goal);
  // Rounded only now, so the expenditure is worked out from the exact rate. The macros do use the
  // rounded target, so they match the calories shown.
  return {
    bmr: Math.round(bmr),
    tdee: Math.round(tdee),
    targetCalories,
    macros: calculateMacros(targetCalories, input.split),
  };
}
