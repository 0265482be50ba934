/** The `data` of a company recipe. A save replaces it whole, so unknown keys are carried along. */
import { asRecord, isRecord, isText, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonList, jsonRecord } from '@shared/core/json-column';
import { finiteOrNull, sum } from '@shared/core/numbers';
import { overlayOnWireRaw, WIRE_RAW, type WireRawCarrier } from '@shared/core/wire-raw';
import {
  type MacroSnapshot,
  roundNutrient,
  SNAPSHOT_KEYS,
  type SnapshotKey,
} from '@shared/nutrition/food-snapshot';
import { numbersOf } from '@shared/nutrition/macro-targets';
import { parseInputNumber } from '@/lib/format';

export const RECIPE_CATEGORIES = [
  'breakfast',
  'lunch',
  'dinner',
  'snack',
  'dessert',
  'drink',
  'other',
] as const;
export const RECIPE_DIFFICULTIES = ['easy', 'medium', 'hard'] as const;

interface Line extends WireRawCarrier {
  /** Tells lines apart on screen; never stored. */
  readonly key: string;
}

export interface RecipeIngredient extends Line {
  readonly name: string;
  /** Text such as "1/2", and while it is typed. */
  readonly quantity?: number | string | undefined;
  readonly unit: string;
  readonly foodDatabaseId?: string | undefined;
  /** Of the whole line, not per serving. */
  readonly macros: MacroSnapshot;
  readonly notes?: string | undefined;
}

export interface RecipeStep extends Line {
  readonly text: string;
  readonly durationMinutes?: number | undefined;
  readonly imageMediaId?: string | undefined;
}

export interface CompanyRecipeData extends WireRawCarrier {
  readonly servings: number;
  readonly ingredients: readonly RecipeIngredient[];
  readonly steps: readonly RecipeStep[];
  readonly tags: readonly string[];
  /** Per serving, as typed. */
  readonly macros: MacroSnapshot;
}

const optionalText = (value: unknown) => textOrNull(value) ?? undefined;

const readMacros = (stored: unknown): MacroSnapshot =>
  numbersOf(SNAPSHOT_KEYS, (key) => finiteOrNull(asRecord(stored)[key]));

export const readIngredient = (wire: UnknownRecord): RecipeIngredient => ({
  [WIRE_RAW]: wire,
  key: crypto.randomUUID(),
  name: optionalText(wire.name) ?? '',
  quantity: finiteOrNull(wire.quantity) ?? optionalText(wire.quantity),
  unit: optionalText(wire.unit) ?? '',
  foodDatabaseId: optionalText(wire.foodDatabaseId),
  macros: readMacros(wire.macros),
  notes: optionalText(wire.notes),
});

/** Also of "1/2", "1 ½" and "1,5", as other apps store them; 0 for a text such as "some". */
export function amountIn(quantity: RecipeIngredient['quantity'] = ''): number {
  // Written out, 1.375 would read as a thousand.
  if (typeof quantity === 'number') return quantity;
  const text = quantity
    .replace(/[¼-¾⅐-⅞]/g, ' $&')
    .normalize('NFKC')
    .trim();
  const [, whole = 0, over, under] = /^(?:(\d+)\s+)?(\d+)[/⁄](\d+)$/.exec(text) ?? [];
  return over ? Number(whole) + Number(over) / Number(under) : (parseInputNumber(text) ?? 0);
}

export const readStep = (wire: UnknownRecord): RecipeStep => ({
  [WIRE_RAW]: wire,
  key: crypto.randomUUID(),
  text: optionalText(wire.text) ?? '',
  durationMinutes: finiteOrNull(wire.durationMinutes) ?? undefined,
  imageMediaId: optionalText(wire.imageMediaId),
});

export function parseCompanyRecipeData(data: unknown): CompanyRecipeData {
  const wire = jsonRecord(data);
  const recipe = {
    [WIRE_RAW]: wire,
    servings: Math.max(1, finiteOrNull(wire.servings) ?? 1),
    ingredients: jsonList(wire.ingredients).filter(isRecord).map(readIngredient),
    steps: jsonList(wire.steps).filter(isRecord).map(readStep),
    tags: jsonList(wire.tags).filter(isText),
    macros: {},
  };
  const stored = readMacros(wire.macros);
  const derived = derivedMacros(recipe);
  // What a save has summed up must not outlast the ingredients that it came from.
  const isSum = (key: SnapshotKey, value?: number) =>
    value !== undefined && roundNutrient(key, value) === derived[key];
  const typed = numbersOf(SNAPSHOT_KEYS, (key) => (isSum(key, stored[key]) ? null : stored[key]));
  return { ...recipe, macros: typed };
}

/** Not so for a line that was added once too often. */
export const saysSomething = (line: UnknownRecord): boolean =>
  Object.values(line).some((value) => (isText(value) ? value.trim() !== '' : value != null));

export const carriesNutrition = ({ macros }: RecipeIngredient) =>
  SNAPSHOT_KEYS.some((key) => macros[key] !== undefined);

/** Per serving. A nutrient that no ingredient states is absent. */
export const derivedMacros = ({ ingredients, servings }: CompanyRecipeData): MacroSnapshot =>
  numbersOf(SNAPSHOT_KEYS, (key) => {
    const values = ingredients.flatMap(({ macros }) => macros[key] ?? []);
    return values.length > 0 ? roundNutrient(key, sum(values) / servings) : null;
  });

export const effectiveMacros = (data: CompanyRecipeData): MacroSnapshot => ({
  ...data.macros,
  ...derivedMacros(data),
});

const writeMacros = (owner: WireRawCarrier, macros: MacroSnapshot) => ({
  ...asRecord(owner[WIRE_RAW]?.macros),
  ...Object.fromEntries(SNAPSHOT_KEYS.map((key) => [key, macros[key] ?? null])),
});

/** A typed "1.500" is stored as 1500, which other apps would take for one and a half. */
export const storedQuantity = (quantity: RecipeIngredient['quantity']) =>
  isText(quantity) ? parseInputNumber(quantity) || quantity || undefined : quantity;

function writeIngredient(line: RecipeIngredient): UnknownRecord {
  const { name, quantity, unit, foodDatabaseId, notes } = line;
  const macros = carriesNutrition(line) && { macros: writeMacros(line, line.macros) };
  return overlayOnWireRaw(line, {
    name,
    quantity: storedQuantity(quantity),
    unit,
    foodDatabaseId,
    notes: notes || undefined,
    ...macros,
  });
}

function writeStep(step: RecipeStep): UnknownRecord {
  const { text, durationMinutes, imageMediaId } = step;
  return overlayOnWireRaw(step, { text, durationMinutes, imageMediaId });
}

export const composeEditorRecipe = (data: CompanyRecipeData, macros: MacroSnapshot) =>
  overlayOnWireRaw(data, {
    servings: data.servings,
    ingredients: data.ingredients.map(writeIngredient).filter(saysSomething),
    steps: data.steps.map(writeStep).filter(saysSomething),
    tags: data.tags,
    macros: writeMacros(data, macros),
  });
