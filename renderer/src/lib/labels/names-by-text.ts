import type { ParseKeys, TFunction } from 'i18next';
import { humanizeEnumValue } from '../enum-label';
import { NO_VALUE } from '../format';

/** Texts of the interface, each with the stored names that it stands for, separated by blanks. */
type NamesByText = { readonly [Text in ParseKeys]?: string };

/** Words for the names of tables or columns. One that the server adds tomorrow is made readable. */
export function wordsFor(names: NamesByText) {
  const texts = new Map<string, ParseKeys>();
  for (const [text, stored] of Object.entries(names) as [ParseKeys, string][]) {
    for (const name of stored.split(/\s+/)) {
      if (texts.has(name)) throw new Error(`"${name}" has two texts, the second one is ${text}`);
      texts.set(name, text);
    }
  }
  return {
    names: [...texts.keys()] as readonly string[],
    label(t: TFunction, name: string | null | undefined): string {
      if (!name) return NO_VALUE;
      const text = texts.get(name);
      return text ? t(text) : humanizeEnumValue(name);
    },
  };
}
