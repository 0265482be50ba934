import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import subsetFont from 'subset-font';
import type { Plugin } from 'vite';

const VIRTUAL = 'virtual:report-fonts';
const PACKAGE = '@fontsource-variable/inter';
const resolve = createRequire(import.meta.url).resolve;

/** The package ships one file per script. Where two hold a letter, the first one sets it. */
const SCRIPTS = ['latin', 'vietnamese', 'latin-ext', 'cyrillic', 'cyrillic-ext', 'greek'];

/** "U+0041-0043,U+0061" holds "ABCa". */
const lettersOf = (ranges: string): string =>
  ranges
    .split(',')
    .flatMap((range) => {
      const [first = 0, last = first] = range
        .slice(2)
        .split('-')
        .map((hex) => Number.parseInt(hex, 16));
      return Array.from({ length: last - first + 1 }, (_, i) => String.fromCodePoint(first + i));
    })
    .join('');

async function source(): Promise<string> {
  const ranges: Record<string, string> = JSON.parse(
    readFileSync(resolve(`${PACKAGE}/unicode.json`), 'utf8'),
  );
  const fonts = SCRIPTS.map(async (name) => {
    const letters = lettersOf(ranges[name] ?? '');
    const whole = readFileSync(resolve(`${PACKAGE}/files/inter-${name}-wght-normal.woff2`));
    const options = { targetFormat: 'truetype', variationAxes: { wght: 400 } } as const;
    return {
      name,
      letters,
      base64: (await subsetFont(whole, letters, options)).toString('base64'),
    };
  });
  return `export default ${JSON.stringify(await Promise.all(fonts))};`;
}

/** Gives the pages `virtual:report-fonts`: the application's font in a form that a PDF can embed. */
export const reportFonts = (): Plugin => ({
  name: 'report-fonts',
  resolveId: (id) => (id === VIRTUAL ? `\0${VIRTUAL}` : null),
  load: (id) => (id === `\0${VIRTUAL}` ? source() : null),
});
