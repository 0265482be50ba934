import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import opentype from 'opentype.js';
import subsetFont from 'subset-font';
import type { Plugin } from 'vite';
import type { Language } from '../src/shared/text/language.ts';

const VIRTUAL = 'virtual:date-letters.css';
const INTER = '@fontsource-variable/inter/files/inter-latin-wght-normal.woff2';
const resolve = createRequire(import.meta.url).resolve;

/** What the browser writes for day, month and year ("dd.mm.yyyy" or "tt.mm.jjjj"), and we show. */
const WRITTEN = ['dt', 'm', 'yj'];
const SHOWN: Readonly<Record<Language, string>> = { en: 'DMY', de: 'TMJ' };

async function interLetters(letters: string): Promise<opentype.Font> {
  const options = { targetFormat: 'truetype', variationAxes: { wght: 400 } } as const;
  const subset = await subsetFont(readFileSync(resolve(INTER)), letters, options);
  return opentype.parse(new Uint8Array(subset).buffer);
}

function fontOf(shown: string, inter: opentype.Font): Buffer {
  const { unitsPerEm, ascender, descender } = inter;
  const glyphs = [...shown].map((letter, part) => {
    const unicodes = [...(WRITTEN[part] ?? '')].map((written) => written.charCodeAt(0));
    const { path, advanceWidth = 0 } = inter.charToGlyph(letter);
    return new opentype.Glyph({ name: letter, unicodes, path, advanceWidth });
  });
  const missing = new opentype.Glyph({
    name: '.notdef',
    advanceWidth: 0,
    path: new opentype.Path(),
  });
  const font = new opentype.Font({
    familyName: `Date ${shown}`,
    styleName: 'Regular',
    unitsPerEm,
    ascender,
    descender,
    glyphs: [missing, ...glyphs],
  });
  return Buffer.from(font.toArrayBuffer());
}

async function styleSheet(): Promise<string> {
  const inter = await interLetters(Object.values(SHOWN).join(''));
  const faces = Object.entries(SHOWN).map(([language, shown]) => {
    const source = `url(data:font/otf;base64,${fontOf(shown, inter).toString('base64')})`;
    return `@font-face{font-family:date-letters-${language};src:${source};unicode-range:U+61-7A}`;
  });
  return faces.join('\n');
}

/**
 * Gives the pages `virtual:date-letters.css`. An empty date field abbreviates day, month and year in
 * the browser's own language, and no page can change that text. These fonts can: in the German one,
 * the letters of "dd.mm.yyyy" look like "TT.MM.JJJJ".
 */
export const dateLetters = (): Plugin => ({
  name: 'date-letters',
  resolveId: (id) => (id === VIRTUAL ? `\0${VIRTUAL}` : null),
  load: (id) => (id === `\0${VIRTUAL}` ? styleSheet() : null),
});
