/*
 * Describes the changes to a nutrition plan that an assistant may propose, built up from food to
 * meal to day to the plan's data. The strict objects refuse unknown keys, so a misspelt field is
 * an error and not a silent loss. Nearly everything is optional because a payload is a patch: what
 * is absent stays absent in the output, apart from null. The German descriptions carry rules that
 * the schema itself doesn't check.
 */
import { z } from 'zod';
import { SNAPSHOT_KEYS } from '../../nutrition/food-snapshot';
import { isoDate, longText, name, planFields, reference, text, timeOfDay } from './fields';

const amount = z.number().min(0).max(100_000);
/**
 * `each(['fiber', 'salt'], kind)` gives both keys the schema `kind.optional()`. The keys are plain
 * strings to TypeScript, so the type doesn't know their names; only the parse enforces them.
 */
const each = <Amount extends z.ZodType>(keys: readonly string[], kind: Amount) =>
  Object.fromEntries(keys.map((key) => [key, kind.optional()]));
/** Only energy and macros can have a target of zero, for which phones would take any other. */
const removable = (max: number) => amount.max(max).describe('0 entfernt das Ziel.');

/** One that is stored is changed by its id. */
const distinct = <Item extends z.ZodType<{ readonly id: string }>>(item: Item, refusal: string) =>
  z.array(item).refine((all) => new Set(all.map(({ id }) => id)).size === all.length, refusal);

const food = z.strictObject({
  id: name.describe(
    'Frei gewählt und in der Mahlzeit eindeutig, oder die id eines alten Eintrags.',
  ),
  food_ref: reference.optional(),
  quantity: amount.positive(),
  unit: z.string().min(1).max(30).describe('g, ml oder serving'),
});
export type FoodPatch = z.output<typeof food>;

/**
 * The range is checked before rounding, and `optional` lies outside the transform, so 12.6 becomes
 * 13 while a missing value stays missing. The spread comes first, so the fields below it win over
 * a snapshot key of the same name.
 */
const meal = z.strictObject({
  ...each(SNAPSHOT_KEYS, amount.transform(Math.round)),
  id: name,
  name: name.optional(),
  time: timeOfDay.optional(),
  foods: distinct(food, 'Doppelte Lebensmittel-ID.')
    .max(100)
    .optional()
    .describe('Ersetzt die Lebensmittel der Mahlzeit.'),
});

/**
 * Meal ids must differ within one day: a, b, a makes a set of two against a list of three and is
 * refused. The same id may appear on another day, as each list is checked by itself.
 */
const day = z.strictObject({
  ...each(['calories', 'protein', 'carbs', 'fat'], amount),
  ...each(['fiber', 'sugar', 'salt'], removable(1000)),
  water: removable(20).optional().describe('In Litern. 0 entfernt das Ziel.'),
  meals: distinct(meal, 'Doppelte Mahlzeiten-ID.')
    .max(24)
    .optional()
    .describe('Ersetzt alle. Bleibt eine desselben Tages, genügt ihre id.'),
});
export type DayPatch = z.output<typeof day>;

/**
 * Extends a day, so targets and meals can also stand at the top level, beside `days` and
 * `overrides`. Those two extend `day` and not `data`, which keeps them from nesting further days.
 */
const data = day.extend({
  type: z
    .enum(['single-day', 'weekly-pattern', 'custom-daily'])
    .optional()
    .describe(
      'Nur bei einem neuen Plan. Mit eigenen Tagen nennt er sie alle in days. Die von custom-daily zählen ab dem Beginn und wiederholen sich nicht: Danach gilt der letzte weiter.',
    ),
  notes: longText.optional(),
  days: z
    .array(day.extend({ dayNumber: z.int().min(1).max(366) }))
    .max(366)
    .optional()
    .describe(
      'In einem bisherigen Plan nur Tage, die er schon hat. Im Wochenplan ist 1 der Montag.',
    ),
  overrides: z
    .array(day.extend({ date: isoDate }))
    .max(366)
    .optional()
    .describe('Nur Daten, die der Plan schon hat. Für andere gibt es schedule_change.'),
});
export type DataPatch = z.output<typeof data>;

export const nutritionPlan = z.strictObject({
  name: text.optional(),
  description: longText.optional(),
  data: data.optional(),
  ...planFields,
  schedule_start: isoDate.nullish(),
  is_active: z.boolean().optional(),
  activity_allowance_mode: z.enum(['off', 'add_active']).optional(),
  activity_allowance_percent: z.int().min(0).max(100).optional(),
});
