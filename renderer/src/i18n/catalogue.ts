import { LANGUAGES, type Language } from '@shared/language';

/** Both languages of a text stand side by side: neither can be forgotten. */
export type Text = readonly [en: string, de: string];

export interface Words {
  readonly [key: string]: Text | Words;
}

/** One language of a catalogue, as the translation library wants it. */
export type Resource<W> = { [K in keyof W]: W[K] extends Text ? string : Resource<W[K]> };

const isText = (entry: Text | Words): entry is Text => Array.isArray(entry);

export function resourceFor<W extends Words>(words: W, language: Language): Resource<W>;
export function resourceFor(words: Words, language: Language): object {
  const index = LANGUAGES.indexOf(language);
  return Object.fromEntries(
    Object.entries(words).map(([key, entry]) => [
      key,
      isText(entry) ? entry[index] : resourceFor(entry, language),
    ]),
  );
}
