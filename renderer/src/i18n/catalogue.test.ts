/*
 * Checks the real word files for gaps, mismatched placeholders and formal German, then the merging
 * of files with small made-up ones. The first part flattens all groups into pairs of a dotted key
 * and its text, so that a failure lists the offending keys.
 */
import { describe, expect, it } from 'vitest';
import { resourceFor, type Text, type Words } from './catalogue';
import { wordFiles } from './word-files';

function texts(group: Words, path = ''): [string, Text][] {
  // `flatMap` removes one level of array, hence the extra brackets around each pair.
  return Object.entries(group).flatMap(([key, entry]): [string, Text][] =>
    Array.isArray(entry)
      ? [[`${path}${key}`, entry as unknown as Text]]
      : texts(entry as Words, `${path}${key}.`),
  );
}

const allTexts = Object.values(wordFiles).flatMap((words) => texts(words));

const placeholders = (text: string) => [...text.matchAll(/\{\{\s*(\w+)/g)].map(([, name]) => name);

describe('the words of both languages', () => {
  it('are non-empty, with the same placeholders', () => {
    // Names are sorted before comparing because word order differs between the languages; a
    // placeholder used twice must appear twice in both.
    const wrong = allTexts.filter(
      ([, [en, de]]) =>
        !en.trim() ||
        !de.trim() ||
        placeholders(en).sort().join() !== placeholders(de).sort().join(),
    );
    expect(wrong.map(([key]) => key)).toEqual([]);
  });

  it('address the reader informally in German', () => {
    // Case matters: "sie" passes, but "Sie" is refused even where it merely begins a sentence.
    const formal = allTexts.filter(([, [, de]]) => /\b(Ihre?[mnrs]?|Ihnen|Sie)\b/.test(de));
    expect(formal.map(([key]) => key)).toEqual([]);
  });
});

describe('merging word files', () => {
  const first: Words = { notes: { add: ['Add', 'Neu'] } };

  it('lets several files fill one group', () => {
    const second: Words = { notes: { pin: ['Pin', 'Anheften'] } };
    expect(resourceFor({ first, second }, 'de')).toEqual({
      notes: { add: 'Neu', pin: 'Anheften' },
    });
  });

  // The clashes are a text over a text, a group over a text and a text over a group.
  it.each<[string, Words]>([
    ['notes.add', { notes: { add: ['New', 'Neu'] } }],
    ['notes.add', { notes: { add: { short: ['New', 'Neu'] } } }],
    ['notes', { notes: ['Notes', 'Notizen'] }],
  ])('refuses a second "%s" and names its file', (key, second) => {
    expect(() => resourceFor({ first, second }, 'en')).toThrow(
      `"${key}" is defined twice, again in second`,
    );
  });
});
