import { clamp, finiteOrNull } from '../core/numbers';
import { gramsOfCalories } from './macro-energy';
import { type MacroTargets, numbersOf } from './macro-targets';

export const ALLOWANCE_OFF = 'off';
export const ALLOWANCE_ADD_ACTIVE = 'add_active';
export const DEFAULT_ALLOWANCE_PERCENT = 100;

/** Replaces a recording in the preview, labelled as an example. */
export const PREVIEW_ACTIVITY_KCAL = 400;

/** Percent of the credited energy. */
export const DEFAULT_ACTIVITY_MACROS = { protein_g: 15, carbs_g: 65, fat_g: 20 } as const;

/** One setting in two columns, which are always written together. */
export interface ActivityAllowance {
  readonly mode: typeof ALLOWANCE_OFF | typeof ALLOWANCE_ADD_ACTIVE;
  readonly percent: number;
}

export const normalizeAllowanceMode = (value: unknown): ActivityAllowance['mode'] =>
  value === ALLOWANCE_ADD_ACTIVE ? ALLOWANCE_ADD_ACTIVE : ALLOWANCE_OFF;

export const normalizeAllowancePercent = (value: unknown): number =>
  clamp(Math.round(finiteOrNull(value) ?? DEFAULT_ALLOWANCE_PERCENT), 0, 100);

export function resolveActivityAllowance(
  { mode, percent }: ActivityAllowance,
  baseCalories: number | null,
  activeKcal: number,
) {
  const credit = mode === ALLOWANCE_ADD_ACTIVE ? Math.round((activeKcal * percent) / 100) : 0;
  return { credit, target: baseCalories === null ? null : baseCalories + credit };
}

export const activityMacroGrams = (creditKcal: number) =>
  gramsOfCalories(creditKcal, DEFAULT_ACTIVITY_MACROS);

/** What a client's devices recorded by day, in kilocalories. */
export type ActiveEnergy = ReadonlyMap<string, number>;

interface AllowanceColumns {
  readonly activity_allowance_mode?: unknown;
  readonly activity_allowance_percent?: unknown;
}

/** Raises the targets that a day has by the share of its activity that the plan credits. 0 is none. */
export function withActivity(
  targets: MacroTargets | null,
  plan: AllowanceColumns | null,
  activeKcal = 0,
): MacroTargets | null {
  const mode = normalizeAllowanceMode(plan?.activity_allowance_mode);
  const percent = normalizeAllowancePercent(plan?.activity_allowance_percent);
  const { credit } = resolveActivityAllowance({ mode, percent }, null, activeKcal);
  if (!targets?.calories || credit === 0) return targets;
  const added = { calories: credit, ...activityMacroGrams(credit) };
  const raised = numbersOf(['calories', 'protein_g', 'carbs_g', 'fat_g'], (key) => {
    const target = targets[key];
    return target ? target + added[key] : null;
  });
  return { ...targets, ...raised };
}
