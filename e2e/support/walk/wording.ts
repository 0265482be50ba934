import type { Locator } from 'playwright-core';
import { resourceFor } from '@/i18n/catalogue';
import { wordFiles } from '@/i18n/word-files';

const KEY_GROUPS = Object.keys(resourceFor(wordFiles, 'en')).join('|');

const NEVER = {
  'translation key': new RegExp(
    `(?<![\\w@./-])(${KEY_GROUPS})(\\.\\w+)+(?![\\w@.])|\\{\\{|\\$t\\(`,
  ),
  'missing value': /\b(NaN|undefined|null|Infinity|Invalid Date)\b|\[object /,
};

/** A tooltip may name these, to tell apart two things of one name. */
const ONLY_IN_TOOLTIPS = {
  id: /[\da-f]{8}-[\da-f]{4}-[\da-f]{4}/i,
  'stored token': /(?<![\w@./-])[a-z]+(_[a-z\d]+)+(?![\w@]|\.\w)|\d{4}-\d\d-\d\dT\d\d/,
};

/** Dates and versions have more dots, and thousands have three digits after theirs. */
const NEVER_IN_GERMAN = {
  'English decimal': /(?<![\w.,])(0\.\d+|\d+\.(\d\d?|\d{4,}))(?![\w.]|,\d)/,
};

const matches = (patterns: Readonly<Record<string, RegExp>>, texts: readonly string[]) =>
  Object.entries(patterns).flatMap(([kind, pattern]) =>
    texts.filter((text) => pattern.test(text)).map((text) => `${kind}: ${text}`),
  );

/** What is meant for the program, but is shown to the reader or read aloud. */
export async function leaksIn(screen: Locator): Promise<string[]> {
  const { language, texts, tooltips } = await screen.evaluate((root) => {
    const shown = [...root.querySelectorAll('*')].filter((each) => each.checkVisibility());
    const attribute = (name: string) => shown.flatMap((each) => each.getAttribute(name) ?? []);
    const written = shown.flatMap(({ childNodes }) =>
      [...childNodes].flatMap((node) => (node instanceof Text ? node.data : [])),
    );
    const typed = shown.flatMap((each) =>
      each instanceof HTMLInputElement && each.type === 'text' ? each.value : [],
    );
    return {
      language: document.documentElement.lang,
      texts: [...written, ...typed, ...['aria-label', 'placeholder', 'alt'].flatMap(attribute)],
      tooltips: attribute('title'),
    };
  });
  return [
    ...matches(NEVER, [...texts, ...tooltips]),
    ...(language === 'de' ? matches(NEVER_IN_GERMAN, [...texts, ...tooltips]) : []),
    ...matches(ONLY_IN_TOOLTIPS, texts),
  ];
}
