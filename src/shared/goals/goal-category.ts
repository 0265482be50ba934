import { ownEntry } from '../core/own-entry';
import { languageOf } from '../text/language';

/** The categories a client's goal can have, with their labels. */
const LABELS = {
  training: { en: 'Training', de: 'Training' },
  progress: { en: 'Progress', de: 'Fortschritt' },
  nutrition: { en: 'Nutrition', de: 'Ernährung' },
  health: { en: 'Health', de: 'Gesundheit' },
  personal: { en: 'Personal', de: 'Persönlich' },
} as const;

export type GoalCategory = keyof typeof LABELS;

export const GOAL_CATEGORY_VALUES = Object.keys(LABELS) as GoalCategory[];

/** Words that older goals were stored with. */
const LEGACY: Readonly<Record<string, GoalCategory>> = {
  strength: 'training',
  endurance: 'training',
  flexibility: 'training',
  weight: 'progress',
  body_composition: 'progress',
  habit: 'personal',
  other: 'personal',
};

const isGoalCategory = (value: string): value is GoalCategory => Object.hasOwn(LABELS, value);

/** The category a stored value maps to; free text maps to none. */
export function normalizeGoalCategory(stored: string | null | undefined): GoalCategory | null {
  const value = (stored ?? '').trim().toLowerCase();
  if (isGoalCategory(value)) return value;
  return ownEntry(LEGACY, value) ?? null;
}

/** English for a language without labels of its own. */
export function goalCategoryCatalogLabel(category: string, language: string): string | null {
  if (!isGoalCategory(category)) return null;
  return LABELS[category][languageOf(language)];
}
