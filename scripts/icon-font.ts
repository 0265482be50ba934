import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import subsetFont from 'subset-font';
import type { Plugin } from 'vite';
import { ICONS } from '../renderer/src/styles/icon-names.ts';

const VIRTUAL = 'virtual:icon-font.css';
const resolve = createRequire(import.meta.url).resolve;

/** The code point of every glyph, as the set's own style sheet tells it. */
function codePoints(): Map<string, string> {
  const css = readFileSync(resolve('@tabler/icons-webfont/dist/tabler-icons.css'), 'utf8');
  const rules = css.matchAll(/\.ti-([\w-]+):before\s*\{\s*content:\s*"\\([0-9a-f]+)"/g);
  return new Map([...rules].map(([, glyph = '', code = '']) => [glyph, code]));
}

async function styleSheet(): Promise<string> {
  const known = codePoints();
  const missing = Object.values(ICONS).filter((glyph) => !known.has(glyph));
  if (missing.length > 0) throw new Error(`The icon set has no glyph ${missing.join(', ')}`);
  const code = (glyph: string) => known.get(glyph) ?? '';

  const text = Object.values(ICONS)
    .map((glyph) => String.fromCodePoint(Number.parseInt(code(glyph), 16)))
    .join('');
  const whole = readFileSync(resolve('@tabler/icons-webfont/dist/fonts/tabler-icons.ttf'));
  const font = await subsetFont(whole, text, { targetFormat: 'woff2' });

  const rules = Object.entries(ICONS).map(
    ([name, glyph]) => `.icon-${name}::before{content:"\\${code(glyph)}"}`,
  );
  return [
    `@font-face{font-family:icons;src:url(data:font/woff2;base64,${font.toString('base64')})}`,
    '.icon{font-family:icons;font-style:normal;font-weight:400;line-height:1}',
    ...rules,
  ].join('\n');
}

/** Gives the pages `virtual:icon-font.css`: the icons of `icon-names` as one small font. */
export function iconFont(): Plugin {
  let sheet: Promise<string> | undefined;
  return {
    name: 'icon-font',
    resolveId: (id) => (id === VIRTUAL ? `\0${VIRTUAL}` : null),
    load(id) {
      if (id !== `\0${VIRTUAL}`) return null;
      sheet ??= styleSheet();
      return sheet;
    },
  };
}
