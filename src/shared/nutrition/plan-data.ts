/**
 * Reads the `data` column of a nutrition plan. Other apps and older builds write it too, so no
 * shape is an error: what can't be read has no targets.
 */
import {
  asArray,
  asRecord,
  isFiniteNumber,
  isRecord,
  isText,
  type UnknownRecord,
} from '../core/guards';
import { jsonRecord } from '../core/json-column';
import { daysBetween, isDayKey, isoWeekday, ymdUtc } from '../days/civil-day';
import {
  containerToMacros,
  type MacroTargets,
  TARGET_WIRE_KEYS,
  wireDayToMacros,
} from './macro-targets';

export type PlanDate = Date | string | number | null | undefined;

/** The first ten characters of a text, or the UTC day of an instant. */
export function toDateKey(value: PlanDate): string | null {
  if (value === null || value === undefined) return null;
  if (isText(value)) return value.length < 10 ? null : value.slice(0, 10);
  return ymdUtc(value) || null;
}

function weeklyDay(days: readonly unknown[], day: string | null): unknown {
  return days[day === null ? 0 : isoWeekday(day) - 1];
}

/** A plan that has run out repeats its last day. */
function numberedDay(days: readonly unknown[], day: string | null, start: string | null): unknown {
  if (!isDayKey(day) || !isDayKey(start)) return days.at(-1);
  if (day < start) return null;
  const number = daysBetween(start, day) + 1;
  return days.filter(isRecord).find(({ dayNumber }) => dayNumber === number) ?? days.at(-1);
}

function regularDay(plan: UnknownRecord, day: string | null, start: string | null): unknown {
  if (plan.type === 'weekly-pattern') return weeklyDay(asArray(plan.days), day);
  if (plan.type === 'custom-daily') return numberedDay(asArray(plan.days), day, start);
  return plan;
}

/**
 * The object of `plan` that holds the targets and meals of a date: a dated entry, a weekday, a
 * numbered day or the root. It is not a copy, so that a writer can find its place by identity.
 */
export function findPlanDay(
  plan: UnknownRecord,
  date?: PlanDate,
  startDate?: PlanDate,
): UnknownRecord | null {
  const day = toDateKey(date);
  const dated = asArray(plan.overrides)
    .filter(isRecord)
    .find((entry) => day !== null && entry.date === day);
  const found = dated ?? regularDay(plan, day, toDateKey(startDate));
  return isRecord(found) ? found : null;
}

function rootTargets(plan: UnknownRecord): MacroTargets | null {
  const flat = plan.calories === undefined || plan.calories === null ? null : wireDayToMacros(plan);
  const nested = isRecord(plan.macros) ? containerToMacros(plan.macros) : null;
  return plan.type === 'single-day' ? (flat ?? nested) : (nested ?? flat);
}

export function resolveDailyTargets(
  data: unknown,
  date?: PlanDate,
  startDate?: PlanDate,
): MacroTargets | null {
  const plan = jsonRecord(data);
  const day = findPlanDay(plan, date, startDate);
  if (day === null) return null;
  return day === plan ? rootTargets(plan) : wireDayToMacros(day);
}

/**
 * The data in the form that this program writes. Older ones keep the targets in a container, which hides
 * what an edit puts beside it, or is hidden by that.
 */
export function inTodaysForm(data: unknown): unknown {
  const { macros, daily_goals: _, ...plan } = jsonRecord(data);
  const { type = 'single-day', calories } = plan;
  if (type !== 'single-day' || !isRecord(macros)) return data;
  if (plan.type && isFiniteNumber(calories)) return plan;
  // In the present form, a day without calories has no targets.
  if (!isFiniteNumber(macros.calories)) return data;
  const { micronutrients } = macros;
  const targets = Object.entries(TARGET_WIRE_KEYS).map(([name, key]) => [key, macros[name]]);
  return { ...plan, type, ...Object.fromEntries(targets), micronutrients };
}

const TARGET_KEYS = new Set([
  ...['type', 'date', 'dayNumber', 'macros', 'micronutrients'],
  ...Object.values(TARGET_WIRE_KEYS),
]);

const withoutMeals = (day: unknown): UnknownRecord =>
  Object.fromEntries(Object.entries(asRecord(day)).filter(([key]) => TARGET_KEYS.has(key)));

/** The plan with nothing but what `resolveDailyTargets` reads. */
export function onlyTargets(data: unknown): UnknownRecord {
  const plan = jsonRecord(data);
  const days = (key: string) => ({ [key]: asArray(plan[key]).map(withoutMeals) });
  return { ...withoutMeals(plan), ...days('days'), ...days('overrides') };
}
