import { describe, expect, it } from 'vitest';
import type { Text, Words } from './catalogue';
import { words } from './words';

function texts(group: Words, path = ''): [string, Text][] {
  return Object.entries(group).flatMap(([key, entry]): [string, Text][] =>
    Array.isArray(entry)
      ? [[`${path}${key}`, entry as unknown as Text]]
      : texts(entry as Words, `${path}${key}.`),
  );
}

const placeholders = (text: string) => [...text.matchAll(/\{\{\s*(\w+)/g)].map(([, name]) => name);

describe('the words of both languages', () => {
  it('say something, and the same things', () => {
    const wrong = texts(words).filter(
      ([, [en, de]]) =>
        !en.trim() ||
        !de.trim() ||
        placeholders(en).sort().join() !== placeholders(de).sort().join(),
    );
    expect(wrong.map(([key]) => key)).toEqual([]);
  });

  it('address the reader informally in German', () => {
    const formal = texts(words).filter(([, [, de]]) => /\b(Ihre?[mnrs]?|Ihnen|Sie)\b/.test(de));
    expect(formal.map(([key]) => key)).toEqual([]);
  });
});
