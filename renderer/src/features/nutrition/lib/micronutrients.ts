/*
 * Lists the known micronutrients with their usual units and handles the target rows that are
 * edited with them. A nested table is flattened into the catalogue, which `defaultUnitFor`
 * searches when a row is named or renamed. Rows without a name may exist while someone is typing,
 * but they are left out when rows are stored or compared, and are added back after stored rows are
 * loaded.
 */
import type { MicronutrientTarget } from '@shared/nutrition/macro-targets';

export const MICRONUTRIENT_UNITS = ['mg', 'mcg', 'g', 'IU', '%'] as const;
export type MicronutrientUnit = (typeof MICRONUTRIENT_UNITS)[number];

export interface MicronutrientDefinition {
  readonly name: string;
  readonly defaultUnit: MicronutrientUnit;
  readonly category: string;
}

/**
 * The order here is the order of the catalogue, as its entries are read off category by category.
 */
const UNITS_BY_CATEGORY: Record<string, Record<string, MicronutrientUnit>> = {
  'Fat-soluble vitamins': {
    'Vitamin A': 'mcg',
    'Vitamin D': 'mcg',
    'Vitamin E': 'mg',
    'Vitamin K': 'mcg',
  },
  'Water-soluble vitamins': {
    'Vitamin C': 'mg',
    'Vitamin B1 (Thiamine)': 'mg',
    'Vitamin B2 (Riboflavin)': 'mg',
    'Vitamin B3 (Niacin)': 'mg',
    'Vitamin B5 (Pantothenic Acid)': 'mg',
    'Vitamin B6 (Pyridoxine)': 'mg',
    'Vitamin B7 (Biotin)': 'mcg',
    'Vitamin B9 (Folate)': 'mcg',
    'Vitamin B12 (Cobalamin)': 'mcg',
  },
  'Major minerals': {
    Calcium: 'mg',
    Phosphorus: 'mg',
    Magnesium: 'mg',
    Sodium: 'mg',
    Potassium: 'mg',
    Chloride: 'mg',
  },
  'Trace minerals': {
    Iron: 'mg',
    Zinc: 'mg',
    Copper: 'mg',
    Manganese: 'mg',
    Selenium: 'mcg',
    Iodine: 'mcg',
    Chromium: 'mcg',
    Molybdenum: 'mcg',
    Fluoride: 'mg',
  },
  'Other nutrients': {
    Choline: 'mg',
    'Omega-3': 'g',
    'Omega-6': 'g',
    Fiber: 'g',
    Caffeine: 'mg',
    Alcohol: 'g',
  },
};

/** Never translated: the clients' apps match a target by exactly this spelling. */
export const MICRONUTRIENT_CATALOG: readonly MicronutrientDefinition[] = Object.entries(
  UNITS_BY_CATEGORY,
).flatMap(([category, units]) =>
  Object.entries(units).map(([name, defaultUnit]) => ({ name, defaultUnit, category })),
);

/**
 * Ignores case and outer spaces, so ` iodine ` gives mcg. An unknown or empty name gives mg.
 */
export const defaultUnitFor = (name: string): MicronutrientUnit =>
  MICRONUTRIENT_CATALOG.find((entry) => entry.name.toLowerCase() === name.trim().toLowerCase())
    ?.defaultUnit ?? 'mg';

/** The unit follows the name, unless somebody chose it or an amount was entered in it. */
export function renameMicronutrient(row: MicronutrientTarget, name: string): MicronutrientTarget {
  // Has to come from the old name: it shows whether the present unit was merely the default.
  const usual = defaultUnitFor(row.name);
  const { unit = usual } = row;
  // Iron in mg without an amount turns into iodine in mcg. With an amount of 14 it stays in mg,
  // since switching the unit would change the amount a thousandfold.
  const follows = row.amount === undefined && unit === usual;
  return { ...row, name, unit: follows ? defaultUnitFor(name) : unit };
}

type Rows = readonly MicronutrientTarget[] | undefined;

export const isPersistableMicronutrient = ({ name }: MicronutrientTarget) => name.trim() !== '';

export const persistableMicronutrients = (rows: Rows = []) =>
  rows.filter(isPersistableMicronutrient);

/**
 * Arrays fix the order of the fields, and JSON writes an undefined amount or unit as null. The
 * order of the rows counts, other fields don't.
 */
const asStored = (rows: Rows) =>
  JSON.stringify(
    persistableMicronutrients(rows).map(({ name, amount, unit }) => [name.trim(), amount, unit]),
  );

/**
 * Adding a row without a name, or spaces around a name, makes no difference.
 */
export const micronutrientsDiffer = (a: Rows, b: Rows): boolean => asStored(a) !== asStored(b);

/** The stored rows, then the rows on screen that have no name yet and so can't be stored. */
export const mergeInProgressMicronutrients = (hydrated: Rows = [], current: Rows = []) => [
  ...hydrated,
  ...current.filter((row) => !isPersistableMicronutrient(row)),
];
