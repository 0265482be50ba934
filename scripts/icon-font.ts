/*
 * Builds one style sheet holding just the glyphs that `ICONS` names, with their fonts inlined as
 * base64 WOFF2. The first load of the virtual module reads the code points from each set's own
 * CSS, cuts each font down to the glyphs in use and joins the rules. The plugin keeps the promise
 * of that sheet, so later loads share one result.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import subsetFont from 'subset-font';
import type { Plugin } from 'vite';
import { ICONS } from '../renderer/src/styles/icon-names.ts';

const VIRTUAL = 'virtual:icon-font.css';
const resolve = createRequire(import.meta.url).resolve;

/** The outline set, and its filled twin for glyphs too small or too urgent for an outline. */
const SETS = [
  { family: 'icons', file: 'tabler-icons', suffix: '' },
  { family: 'icons-filled', file: 'tabler-icons-filled', suffix: '-filled' },
];

/** The code point of every glyph of a set, from its own style sheet. */
function codePoints({ file, suffix }: (typeof SETS)[number]): Map<string, string> {
  const css = readFileSync(resolve(`@tabler/icons-webfont/dist/${file}.css`), 'utf8');
  // A rule `.ti-x:before{content:"\ea01"}` gives `x` → `ea01`. In the filled set the key is
  // `x-filled`, which keeps equal names of the two sets apart.
  const rules = css.matchAll(/\.ti-([\w-]+):before\s*\{\s*content:\s*"\\([0-9a-f]+)"/g);
  return new Map([...rules].map(([, glyph = '', code = '']) => [glyph + suffix, code]));
}

async function styleSheet(): Promise<string> {
  const sets = SETS.map((set) => ({ ...set, codes: codePoints(set) }));
  // Without this check an unknown glyph would vanish silently, since the `flatMap` below skips
  // names that a set lacks.
  const missing = Object.values(ICONS).filter(
    (glyph) => !sets.some(({ codes }) => codes.has(glyph)),
  );
  if (missing.length > 0) throw new Error(`The icon set has no glyph ${missing.join(', ')}`);

  const sheets = sets.map(async ({ family, file, codes }) => {
    const icons = Object.entries(ICONS).flatMap(([name, glyph]) => {
      const code = codes.get(glyph);
      return code ? [{ name, code }] : [];
    });
    const text = icons.map(({ code }) => String.fromCodePoint(Number.parseInt(code, 16))).join('');
    const whole = readFileSync(resolve(`@tabler/icons-webfont/dist/fonts/${file}.ttf`));
    const font = await subsetFont(whole, text, { targetFormat: 'woff2' });
    return [
      `@font-face{font-family:${family};src:url(data:font/woff2;base64,${font.toString('base64')})}`,
      `${icons.map(({ name }) => `.icon-${name}`).join()}{font-family:${family}}`,
      ...icons.map(({ name, code }) => `.icon-${name}::before{content:"\\${code}"}`),
    ];
  });
  const rules = (await Promise.all(sheets)).flat();
  return ['.icon{font-style:normal;font-weight:400;line-height:1}', ...rules].join('\n');
}

/** Gives the pages `virtual:icon-font.css`: the icons of `icon-names` as one small font. */
export function iconFont(): Plugin {
  let sheet: Promise<string> | undefined;
  return {
    name: 'icon-font',
    // The leading `\0` is Rollup's convention for virtual modules: other plugins then don't look
    // for a file of that name.
    resolveId: (id) => (id === VIRTUAL ? `\0${VIRTUAL}` : null),
    load(id) {
      if (id !== `\0${VIRTUAL}`) return null;
      sheet ??= styleSheet();
      return sheet;
    },
  };
}
