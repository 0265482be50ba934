import { isFiniteNumber, isRecord, isText, type UnknownRecord } from '../core/guards';

/** Each daily target with the key that a day of the plan data stores it under. */
export const TARGET_WIRE_KEYS = {
  calories: 'calories',
  protein_g: 'protein',
  carbs_g: 'carbs',
  fat_g: 'fat',
  fiber_g: 'fiber',
  sugar_g: 'sugar',
  water_l: 'water',
  salt_g: 'salt',
} as const;

export type MacroTargetKey = keyof typeof TARGET_WIRE_KEYS;

export const MACRO_TARGET_KEYS = Object.keys(TARGET_WIRE_KEYS) as readonly MacroTargetKey[];

export interface MicronutrientTarget {
  /** Identifies the target; two spellings are two targets. */
  readonly name: string;
  readonly amount?: number | undefined;
  readonly unit?: string | undefined;
}

/** An absent field means no target, never a target of zero. */
export type MacroTargets = { readonly [Key in MacroTargetKey]?: number | undefined } & {
  readonly micronutrients?: readonly MicronutrientTarget[] | undefined;
};

/** A record of the keys for which `read` returns a finite number. */
export function numbersOf<Key extends string>(
  keys: readonly Key[],
  read: (key: Key) => unknown,
): Partial<Record<Key, number>> {
  const numbers: Partial<Record<Key, number>> = {};
  for (const key of keys) {
    const value = read(key);
    if (isFiniteNumber(value)) numbers[key] = value;
  }
  return numbers;
}

function readMicronutrient({ name, amount, unit }: UnknownRecord): MicronutrientTarget[] {
  if (!isText(name) || name === '') return [];
  return [{ name, ...(isFiniteNumber(amount) && { amount }), ...(isText(unit) && { unit }) }];
}

const micronutrientsOf = ({ micronutrients }: UnknownRecord): MacroTargets =>
  Array.isArray(micronutrients)
    ? { micronutrients: micronutrients.filter(isRecord).flatMap(readMicronutrient) }
    : {};

/** The targets of one day of a plan. */
export const wireDayToMacros = (day: UnknownRecord): MacroTargets => ({
  ...numbersOf(MACRO_TARGET_KEYS, (key) => day[TARGET_WIRE_KEYS[key]]),
  ...micronutrientsOf(day),
});

/** The targets in the nested `macros` of a template or an older plan. */
export const containerToMacros = (container: UnknownRecord): MacroTargets => ({
  ...numbersOf(MACRO_TARGET_KEYS, (key) => container[key]),
  ...micronutrientsOf(container),
});
