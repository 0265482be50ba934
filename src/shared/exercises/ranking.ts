import { foldExerciseSearchText } from './search-text';

export const EXERCISE_SEARCH_BANDS = {
  none: 0,
  meta: 1,
  weak: 2,
  word: 3,
  prefix: 4,
  exact: 5,
} as const;

export const {
  none: BAND_NONE,
  meta: BAND_META,
  weak: BAND_WEAK,
  word: BAND_WORD,
  prefix: BAND_PREFIX,
  exact: BAND_EXACT,
} = EXERCISE_SEARCH_BANDS;

export interface ExerciseNames {
  readonly name: string;
  readonly displayName?: string | null;
  readonly aliases?: readonly string[];
  readonly localizedNames?: readonly string[];
}

export interface RankableExercise extends ExerciseNames {
  readonly isFoundational?: boolean;
}

/** An exercise with its texts folded, for callers that search the same list again and again. */
export interface SearchEntry<T> {
  readonly item: T;
  readonly isFoundational: boolean;
  readonly names: readonly string[];
  /** One line for each text. A folded query has no line break, so it can't match across two. */
  readonly meta: string;
}

const foldedNames = ({ name, displayName, aliases = [], localizedNames = [] }: ExerciseNames) =>
  [...new Set([name, displayName ?? '', ...aliases, ...localizedNames])].map(
    foldExerciseSearchText,
  );

export const toSearchEntry = <T extends RankableExercise>(
  item: T,
  metaTexts: readonly string[] = [],
): SearchEntry<T> => ({
  item,
  isFoundational: item.isFoundational === true,
  names: foldedNames(item),
  meta: metaTexts.map(foldExerciseSearchText).join('\n'),
});

function foldedBand(surface: string, query: string): number {
  if (!surface.includes(query)) return BAND_NONE;
  if (surface === query) return BAND_EXACT;
  if (surface.startsWith(query)) return BAND_PREFIX;
  return surface.includes(` ${query}`) ? BAND_WORD : BAND_WEAK;
}

const bestBand = (surfaces: readonly string[], query: string) =>
  surfaces.reduce<number>((best, surface) => Math.max(best, foldedBand(surface, query)), BAND_NONE);

export const fieldBand = (field: string, foldedQuery: string): number =>
  foldedBand(foldExerciseSearchText(field), foldedQuery);

/** The best band over the exercise's names. A blank query matches everything exactly. */
export function exerciseMatchBand(exercise: ExerciseNames, query: string): number {
  const folded = foldExerciseSearchText(query);
  return folded === '' ? BAND_EXACT : bestBand(foldedNames(exercise), folded);
}

/** By band, foundational exercises first within one, and otherwise in the caller's order. */
export function rankSearchEntries<T>(entries: readonly SearchEntry<T>[], query: string): T[] {
  const folded = foldExerciseSearchText(query);
  if (folded === '') return entries.map((entry) => entry.item);

  const buckets = Array.from({ length: (BAND_EXACT - BAND_NONE) * 2 }, (): T[] => []);
  for (const { item, isFoundational, names, meta } of entries) {
    const band = bestBand(names, folded) || (meta.includes(folded) ? BAND_META : BAND_NONE);
    if (band !== BAND_NONE) buckets[(BAND_EXACT - band) * 2 + (isFoundational ? 0 : 1)]?.push(item);
  }
  return buckets.flat();
}

export const rankExercises = <T extends RankableExercise>(
  items: readonly T[],
  query: string,
  metaTextsOf?: (item: T) => readonly string[],
): T[] =>
  rankSearchEntries(
    items.map((item) => toSearchEntry(item, metaTextsOf?.(item))),
    query,
  );

/** The order without a query: the viewer's own, then foundational ones, each by its label. */
export function browseOrderExercises<
  T extends { readonly isOwn?: boolean; readonly isFoundational?: boolean },
>(items: readonly T[], labelOf: (item: T) => string): T[] {
  const groupOf = (item: T) => {
    if (item.isOwn) return 0;
    return item.isFoundational ? 1 : 2;
  };
  const { compare } = new Intl.Collator(undefined, { numeric: true });
  return items
    .map((item) => ({ item, group: groupOf(item), label: labelOf(item) }))
    .sort((a, b) => a.group - b.group || compare(a.label, b.label))
    .map(({ item }) => item);
}
