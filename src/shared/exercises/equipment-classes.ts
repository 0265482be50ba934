/*
 * Keeps one bilingual list of equipment classes, from which the key type, the guard, the labels
 * and the normaliser are all derived. A new entry therefore reaches them together, and its
 * position decides where normalised lists put it. Unknown keys fail the guard and are dropped by
 * the normaliser, but a label falls back to the key itself.
 */
import { jsonList } from '../core/json-column';
import { languageOf } from '../text/language';

/** In the order of the filter's chips. */
export const EQUIPMENT_CLASSES = [
  { key: 'BODYWEIGHT', en: 'Bodyweight', de: 'Körpergewicht' },
  { key: 'FREE_WEIGHTS', en: 'Free weights', de: 'Freie Gewichte' },
  { key: 'CABLE', en: 'Cable', de: 'Kabelzug' },
  { key: 'SELECTORIZED', en: 'Weight-stack machine', de: 'Steckgewicht-Maschine' },
  { key: 'PLATE_LOADED', en: 'Plate-loaded machine', de: 'Scheiben-Maschine' },
  { key: 'BENCH_RACK', en: 'Bench & rack', de: 'Bank & Rack' },
  { key: 'FUNCTIONAL', en: 'Bands & small equipment', de: 'Bänder & Kleingeräte' },
  { key: 'CARDIO', en: 'Cardio machine', de: 'Cardiogerät' },
] as const;

export type EquipmentClass = (typeof EQUIPMENT_CLASSES)[number]['key'];

const find = (key: unknown) => EQUIPMENT_CLASSES.find((entry) => entry.key === key);

export const isEquipmentClass = (key: unknown): key is EquipmentClass => find(key) !== undefined;

export const equipmentClassLabel = (key: string, language: string): string =>
  find(key)?.[languageOf(language)] ?? key;

/** The known classes of a list or of its JSON, each once and in catalogue order. */
export function normalizeEquipmentClasses(value: unknown): EquipmentClass[] {
  const listed = jsonList(value);
  // Walking the catalogue instead of the input removes duplicates and unknown keys: `['CABLE',
  // 'x', 'BODYWEIGHT', 'CABLE']` becomes `['BODYWEIGHT', 'CABLE']`.
  return EQUIPMENT_CLASSES.map(({ key }) => key).filter((key) => listed.includes(key));
}
