import { z } from 'zod';
import { SNAPSHOT_KEYS } from '../../nutrition/food-snapshot';
import { TARGET_WIRE_KEYS } from '../../nutrition/macro-targets';
import {
  isoDate,
  longText,
  name,
  planFields,
  reference,
  scheduleFields,
  text,
  timeOfDay,
} from './fields';

const amount = z.number().min(0).max(100_000);
const amounts = (keys: readonly string[]) =>
  Object.fromEntries(keys.map((key) => [key, amount.optional()]));

const food = z.strictObject({
  id: name.describe(
    'Frei gewählt und in der Mahlzeit eindeutig, oder die id eines alten Eintrags.',
  ),
  food_ref: reference.optional(),
  quantity: amount.positive(),
  unit: z.string().min(1).max(30).describe('g, ml oder serving'),
});
export type FoodPatch = z.output<typeof food>;

const meal = z.strictObject({
  ...amounts(SNAPSHOT_KEYS),
  id: name,
  name: name.optional(),
  time: timeOfDay.optional(),
  foods: z.array(food).max(100).optional().describe('Ersetzt die Lebensmittel der Mahlzeit.'),
});

const day = z.strictObject({
  ...amounts(Object.values(TARGET_WIRE_KEYS)),
  water: z.number().min(0).max(20).optional().describe('In Litern.'),
  notes: longText.optional(),
  meals: z.array(meal).max(24).optional().describe('Ersetzt die Mahlzeiten des Tages.'),
});
export type DayPatch = z.output<typeof day>;

const data = day.extend({
  type: z.enum(['single-day', 'weekly-pattern', 'custom-daily']).optional(),
  days: z
    .array(day.extend({ dayNumber: z.int().min(1).max(366) }))
    .max(366)
    .optional()
    .describe('Im Wochenplan ist Tag 1 der Montag.'),
  overrides: z
    .array(day.extend({ date: isoDate }))
    .max(366)
    .optional(),
});
export type DataPatch = z.output<typeof data>;

export const nutritionPlan = z.strictObject({
  name: text.optional(),
  description: longText.optional(),
  data: data.optional(),
  ...planFields,
  is_active: z.boolean().optional(),
  ...scheduleFields,
  schedule_start: isoDate.nullish(),
  activity_allowance_mode: z.enum(['off', 'add_active']).optional(),
  activity_allowance_percent: z.int().min(0).max(100).optional(),
});
