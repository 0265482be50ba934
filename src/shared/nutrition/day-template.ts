import { z } from 'zod';
import { jsonList, jsonRecord } from '../core/json-column';
import type { MacroTargets } from './macro-targets';

export const DAY_TEMPLATE_MAX_ID_CODEPOINTS = 128;
export const DAY_TEMPLATE_MAX_NAME_CODEPOINTS = 120;

/** The largest calorie or gram target that a day can have. */
export const MAX_DAY_TARGET = 2 ** 30;

const text = (maxCodePoints: number) =>
  z.string().refine((value) => [...value].length <= maxCodePoints);

const target = z.int().min(0).max(MAX_DAY_TARGET);

const schema = z.looseObject({
  id: text(DAY_TEMPLATE_MAX_ID_CODEPOINTS).min(1),
  name: text(DAY_TEMPLATE_MAX_NAME_CODEPOINTS).trim().min(1),
  calories: target,
  protein: target,
  carbs: target,
  fat: target,
});

/** Named targets, such as "Rest day", that an override can put on a single day. */
export type NutritionDayTemplate = Readonly<z.output<typeof schema>>;

/** Null for anything invalid. Unknown keys are kept. */
export const readDayTemplate = (raw: unknown): NutritionDayTemplate | null =>
  schema.safeParse(raw).data ?? null;

/** The valid day templates in the data of a plan or a template. */
export const readDayTemplates = (data: unknown): NutritionDayTemplate[] =>
  jsonList(jsonRecord(data).day_templates).flatMap((raw) => readDayTemplate(raw) ?? []);

export const applyDayTemplate = (
  targets: MacroTargets | null,
  { calories, protein, carbs, fat }: NutritionDayTemplate,
): MacroTargets => ({ ...targets, calories, protein_g: protein, carbs_g: carbs, fat_g: fat });
