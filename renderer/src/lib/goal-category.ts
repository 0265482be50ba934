import { goalCategoryCatalogLabel, normalizeGoalCategory } from '@shared/goals/goal-category';

/** A category that the catalogue doesn't know, each of its words with a capital. */
export function prettyGoalCategory(raw: string | null | undefined): string {
  if (!raw) return '—';
  return raw
    .split('_')
    .map((piece) => piece.charAt(0).toUpperCase() + piece.slice(1))
    .join(' ');
}

export function goalCategoryLabel(raw: string | null | undefined, language: string): string {
  const category = normalizeGoalCategory(raw);
  return (category && goalCategoryCatalogLabel(category, language)) || prettyGoalCategory(raw);
}
