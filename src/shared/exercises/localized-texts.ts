/*
 * Picks an exercise's name, description and instructions for a language. Both lookups walk the
 * same chain from the regional tag to the base language, and compare tags in lower case with
 * hyphens, so 'de_CH' and 'de-CH' are equal.
 */
import type { TableRow } from '../sdk/table-row';

const normalizeTag = (language: string) => language.toLowerCase().replaceAll('_', '-');

/** "de_CH" gives "de-ch", then "de". */
function languageChain(language: string): string[] {
  const tag = normalizeTag(language);
  // A tag without a region comes twice, which merely repeats a lookup.
  return [tag, tag.replace(/-.*/, '')];
}

export function exerciseDisplayName(
  exercise: {
    readonly name: string;
    readonly displayName?: string | null;
    readonly nameI18n?: Readonly<Record<string, string>>;
  },
  language: string,
): string {
  const names = Object.entries(exercise.nameI18n ?? {});
  // `find(Boolean)` also skips an empty regional name, so the base language gets its turn.
  const localized = languageChain(language)
    .map((tag) => names.find(([key]) => normalizeTag(key) === tag)?.[1])
    .find(Boolean);
  return localized || exercise.displayName || exercise.name;
}

type Texts = { readonly description?: string | null; readonly instructions?: string | null };

/** Each text falls back by itself: to the base language, then to the exercise's own. */
export function exerciseText(
  translations: readonly Omit<TableRow<'exercise_translations'>, 'id'>[],
  language: string,
  fallback: Texts,
): { displayDescription: string | null; displayInstructions: string | null } {
  const rows = languageChain(language).map((tag) =>
    translations.find((row) => !row.deleted_at && normalizeTag(row.language_code ?? '') === tag),
  );
  // A text that is blank after trimming counts as missing. The fallback is returned untrimmed.
  const pick = (field: keyof Texts) =>
    rows.map((row) => row?.[field]?.trim()).find(Boolean) ?? fallback[field] ?? null;
  return { displayDescription: pick('description'), displayInstructions: pick('instructions') };
}
