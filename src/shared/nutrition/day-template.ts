import { isRecord, isText, isWhole, type UnknownRecord } from '../core/guards';
import { jsonList, jsonRecord } from '../core/json-column';
import type { MacroTargets } from './macro-targets';

export const DAY_TEMPLATE_MAX_ID_CODEPOINTS = 128;
export const DAY_TEMPLATE_MAX_NAME_CODEPOINTS = 120;

/** The largest calorie or gram target that a day can have. */
export const MAX_DAY_TARGET = 2 ** 30;

/** Named targets, such as "Rest day", that an override can put on a single day. */
export interface NutritionDayTemplate extends UnknownRecord {
  readonly id: string;
  readonly name: string;
  readonly calories: number;
  readonly protein: number;
  readonly carbs: number;
  readonly fat: number;
}

const isTextUpTo = (maxCodePoints: number, value: unknown): value is string =>
  isText(value) && [...value].length <= maxCodePoints;

const isTarget = (value: unknown): value is number => isWhole(value, 0, MAX_DAY_TARGET);

/** Null for anything invalid. Unknown keys are kept. */
export function readDayTemplate(raw: unknown): NutritionDayTemplate | null {
  if (!isRecord(raw)) return null;
  const { id, name, calories, protein, carbs, fat } = raw;
  if (!isTextUpTo(DAY_TEMPLATE_MAX_ID_CODEPOINTS, id) || id === '') return null;
  if (!isTextUpTo(DAY_TEMPLATE_MAX_NAME_CODEPOINTS, name) || name.trim() === '') return null;
  if (!isTarget(calories) || !isTarget(protein) || !isTarget(carbs) || !isTarget(fat)) return null;
  return { ...raw, id, name: name.trim(), calories, protein, carbs, fat };
}

/** The valid day templates in the data of a plan or a template. */
export const readDayTemplates = (data: unknown): NutritionDayTemplate[] =>
  jsonList(jsonRecord(data).day_templates).flatMap((raw) => readDayTemplate(raw) ?? []);

export const applyDayTemplate = (
  targets: MacroTargets | null,
  { calories, protein, carbs, fat }: NutritionDayTemplate,
): MacroTargets => ({ ...targets, calories, protein_g: protein, carbs_g: carbs, fat_g: fat });
