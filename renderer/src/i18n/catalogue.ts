import { ownEntry } from '@shared/core/own-entry';
import { LANGUAGES, type Language } from '@shared/text/language';

/** Both languages of a text are side by side: neither can be forgotten. */
export type Text = readonly [en: string, de: string];

export interface Words {
  readonly [key: string]: Text | Words;
}

type Intersection<Union> = (Union extends unknown ? (each: Union) => void : never) extends (
  all: infer All,
) => void
  ? All
  : never;

type Resource<W> = { [K in keyof W]: W[K] extends Text ? string : Resource<W[K]> };

/** The texts of all files in one language, as i18next sees them. */
export type Translations<Files> = Resource<Intersection<Files>>;

interface TextTree {
  [key: string]: string | TextTree;
}

const isText = (entry: Text | Words): entry is Text => Array.isArray(entry);

/** Merges word files, by path, into one language. They may share a group, but never a key. */
export function resourceFor(files: Readonly<Record<string, Words>>, language: Language): TextTree {
  const index = LANGUAGES.indexOf(language);

  function merge(tree: TextTree, words: Words, file: string, prefix = ''): TextTree {
    for (const [key, entry] of Object.entries(words)) {
      const taken = ownEntry(tree, key);
      if (typeof taken === 'string' || (taken && isText(entry))) {
        throw new Error(`The text "${prefix}${key}" is defined twice, again in ${file}`);
      }
      tree[key] = isText(entry)
        ? (entry[index] ?? '')
        : merge(taken ?? {}, entry, file, `${prefix}${key}.`);
    }
    return tree;
  }

  const resource: TextTree = {};
  for (const [file, words] of Object.entries(files)) merge(resource, words, file);
  return resource;
}
