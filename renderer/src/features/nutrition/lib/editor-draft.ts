/**
 * What the editor holds of a template or a plan, and what it writes back. Each day of a plan is
 * written into the object that it was read from; untouched days stay exactly as stored.
 */
import { asRecord, isRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonList, jsonRecord } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import { overlayOnWireRaw, WIRE_RAW } from '@shared/core/wire-raw';
import { type NutritionDayTemplate, readDayTemplates } from '@shared/nutrition/day-template';
import {
  MACRO_TARGET_KEYS,
  type MacroTargets,
  TARGET_WIRE_KEYS,
  wireDayToMacros,
} from '@shared/nutrition/macro-targets';
import { findPlanDay, resolveDailyTargets } from '@shared/nutrition/plan-data';
import { readTemplateMacros } from '@shared/nutrition/template-data';
import type { PlanEditorMode } from '@/hooks/use-editor-tab-title';
import { type MealSlot, slotToWireMeal, wireMealsToSlots } from './meal-slots';
import { macrosToWireDay } from './plan-data';

/**
 * Where a day is written back. `index` is the position in the stored `days` or `overrides` list,
 * while `number` is the plan's own day number and may differ from it.
 */
export type DayPlace =
  | { readonly kind: 'root' }
  | { readonly kind: 'weekday'; readonly index: number }
  | { readonly kind: 'numbered'; readonly index: number; readonly number: number }
  | { readonly kind: 'dated'; readonly index: number; readonly date: string };

export interface DayContent {
  readonly macros: MacroTargets;
  readonly meals: readonly MealSlot[];
}

/**
 * `stored` is the record the day was read from and stays the same through edits, as both the
 * lookup by date and the writing rely on it.
 */
export interface DraftDay extends DayContent {
  readonly key: string;
  readonly place: DayPlace;
  readonly stored: UnknownRecord;
  readonly isEdited: boolean;
}

/**
 * `stored` is the whole data as read. Edits change the other fields only, and saving lays them
 * over it.
 */
export interface NutritionDraft {
  readonly mode: PlanEditorMode;
  readonly name: string;
  readonly description: string;
  readonly category: string;
  readonly notes: string;
  readonly dayTemplates: readonly NutritionDayTemplate[];
  readonly days: readonly DraftDay[];
  readonly stored: UnknownRecord;
}

export interface DraftSource {
  readonly name?: string | null | undefined;
  readonly description?: string | null | undefined;
  readonly category?: string | null | undefined;
  readonly data?: unknown;
}

const DAYS_PER_WEEK = 7;

/**
 * An undefined `macros` argument selects the default, which reads the targets from the day itself;
 * `regularDays` relies on this for its root.
 */
const readDay = (
  key: string,
  place: DayPlace,
  stored: UnknownRecord,
  macros = wireDayToMacros(stored),
): DraftDay => ({
  key,
  place,
  stored,
  macros,
  meals: wireMealsToSlots(stored.meals),
  isEdited: false,
});

function regularDays(plan: UnknownRecord): DraftDay[] {
  const days = jsonList(plan.days);
  if (plan.type === 'weekly-pattern') {
    // A shorter stored list still gives seven days, so each weekday can be edited; the missing
    // ones start out empty.
    return Array.from({ length: DAYS_PER_WEEK }, (_, index) =>
      readDay(`day:${index}`, { kind: 'weekday', index }, asRecord(days[index])),
    );
  }
  if (plan.type === 'custom-daily') {
    // A plan without days starts with one, so the editor has something to show.
    return (days.length > 0 ? days : [{ dayNumber: 1 }]).map(asRecord).map((day, index) => {
      // A day without a usable number takes its position: the third one becomes 3.
      const number = finiteOrNull(day.dayNumber) ?? index + 1;
      return readDay(`day:${index}`, { kind: 'numbered', index, number }, day);
    });
  }
  // Other readers ignore targets without calories; the editor must show them, or it erases them.
  return [readDay('root', { kind: 'root' }, plan, resolveDailyTargets(plan) ?? undefined)];
}

const datedDays = (plan: UnknownRecord): DraftDay[] =>
  jsonList(plan.overrides).flatMap((day, index) => {
    // An entry without a date is left out of the draft but stays in the stored list. `index`
    // counts such entries too, so writing back hits the right one.
    const date = isRecord(day) && textOrNull(day.date);
    return date ? [readDay(`date:${date}`, { kind: 'dated', index, date }, day)] : [];
  });

/**
 * A template has a single root day, whereas a plan has its regular days followed by the dated
 * ones. Notes and day templates become fields of the draft, and `columnsOf` puts them back into
 * the data.
 */
export function readDraft(mode: PlanEditorMode, source: DraftSource): NutritionDraft {
  const stored = jsonRecord(source.data);
  return {
    mode,
    name: source.name ?? '',
    description: source.description ?? '',
    category: source.category ?? '',
    notes: textOrNull(stored.notes) ?? '',
    dayTemplates: readDayTemplates(stored),
    days:
      mode === 'template'
        ? [readDay('root', { kind: 'root' }, stored, readTemplateMacros(stored))]
        : [...regularDays(stored), ...datedDays(stored)],
    stored,
  };
}

export function draftDayOn(
  { days, stored }: NutritionDraft,
  date: string,
  startDate: string | null,
) {
  // The match is by identity, so the days must hold the very objects found in `stored`; a copy
  // would never match, and the first day would be returned instead.
  const found = findPlanDay(stored, date, startDate);
  return days.find((day) => day.stored === found) ?? days[0];
}

/**
 * Lays fields over a stored object, so that keys the editor doesn't know survive; `removed` names
 * keys to drop.
 */
const overlay = (stored: UnknownRecord, fields: UnknownRecord, removed?: readonly string[]) =>
  overlayOnWireRaw({ [WIRE_RAW]: stored }, fields, removed);

const wireDay = ({ macros, meals }: DayContent): UnknownRecord => ({
  ...macrosToWireDay(macros),
  meals: meals.map(slotToWireMeal),
});

/** Returns the same draft when the change would store nothing new. */
export function editDraftDay(
  draft: NutritionDraft,
  key: string,
  change: (day: DayContent) => Partial<DayContent>,
): NutritionDraft {
  const day = draft.days.find((each) => each.key === key);
  if (!day) return draft;
  const next = { ...day, ...change(day), isEdited: true };
  // Compares what would be stored, not the slots. A `salt_g` of 0 where there was none is not
  // written, so the draft stays the same object and doesn't count as changed.
  if (JSON.stringify(wireDay(next)) === JSON.stringify(wireDay(day))) return draft;
  return { ...draft, days: draft.days.map((each) => (each === day ? next : each)) };
}

/**
 * A template keeps its targets in a `macros` container under the app's own keys, such as `fat_g`,
 * whereas a plan's day has `fat` beside its meals. So the wire day is translated back here.
 */
function writeTemplateDay(data: UnknownRecord, day: DraftDay): UnknownRecord {
  const wire = wireDay(day);
  // Names every target, with undefined for those the day lacks, so that an old value in the
  // container doesn't outlive its removal.
  const targets = Object.fromEntries(
    MACRO_TARGET_KEYS.map((key) => [key, wire[TARGET_WIRE_KEYS[key]]]),
  );
  const macros = overlay(asRecord(data.macros), {
    ...targets,
    micronutrients: wire.micronutrients,
  });
  return { ...data, macros, meals: wire.meals };
}

/**
 * One step of the reduce in `columnsOf`: it takes the data with the earlier days already written
 * and returns a copy with this day in place.
 */
function writePlanDay(data: UnknownRecord, day: DraftDay): UnknownRecord {
  const { place } = day;
  // Only the older format has targets without calories.
  if (place.kind === 'root' && isRecord(data.macros) && day.macros.calories === undefined)
    return writeTemplateDay(data, day);
  // A leftover container of the older format would win over the targets beside it.
  if (place.kind === 'root')
    return overlay(data, { type: data.type ?? 'single-day', ...wireDay(day) }, [
      'macros',
      'daily_goals',
    ]);
  const column = place.kind === 'dated' ? 'overrides' : 'days';
  // Read from the data so far, not from the draft's `stored`, or a second edited day would undo
  // the first.
  const list = jsonList(data[column]);
  // Grows a list that is too short: with 3 stored days and an edit at index 5, it gets 6 entries,
  // and those at 3 and 4 are empty objects.
  const length = Math.max(list.length, place.index + 1);
  const written = overlay(day.stored, wireDay(day));
  return {
    ...data,
    [column]: Array.from({ length }, (_, index) =>
      index === place.index ? written : (list[index] ?? {}),
    ),
  };
}

/**
 * Builds the columns for saving and for the fingerprint alike; the two differ only in the days
 * they pass. With no days, the data starts from `stored` unchanged.
 */
function columnsOf(draft: NutritionDraft, days: readonly DraftDay[]) {
  const { mode, notes, dayTemplates } = draft;
  const data = days.reduce(mode === 'template' ? writeTemplateDay : writePlanDay, draft.stored);
  return {
    name: draft.name.trim(),
    description: draft.description || null,
    ...(mode === 'template' && { category: draft.category || null }),
    data: overlay(data, {
      notes: notes || undefined,
      day_templates: dayTemplates.length > 0 ? dayTemplates : undefined,
    }),
  };
}

/** The columns to save, as plain JSON. The root is always written, which updates an older format. */
export const draftColumns = (draft: NutritionDraft) =>
  columnsOf(
    draft,
    draft.days.filter(({ isEdited, place }) => isEdited || place.kind === 'root'),
  );

/** Untouched days count as stored, so that the ids made up for their meals survive a refetch. */
export const draftFingerprint = (draft: NutritionDraft): string =>
  JSON.stringify(
    columnsOf(
      draft,
      draft.days.filter(({ isEdited }) => isEdited),
    ),
  );
