import { readdirSync, readFileSync } from 'node:fs';
import { parse, resolve } from 'node:path';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { type InlineConfig, normalizePath, type Plugin, runnerImport } from 'vite';
import { BRANDS, type FlavorId, isFlavorId } from '../src/shared/brand/brands.ts';
import { iconFont } from './icon-font.ts';
import { reportFonts } from './report-fonts.ts';

const root = resolve(import.meta.dirname, '..');
const at = (path: string) => resolve(root, path);

export const aliases = {
  '@shared': at('src/shared'),
  '@main': at('src/main'),
  '@': at('renderer/src'),
};

const chosenFlavor = process.env.QUORVANDEL_FLAVOR ?? 'quorvandel';
if (!isFlavorId(chosenFlavor)) throw new Error(`Unknown flavour: ${chosenFlavor}`);
const builtFlavor: FlavorId = chosenFlavor;

const aiSurfaces = process.env.QUORVANDEL_AI?.match(/\w+/g) ?? [];
const unknownSurface = aiSurfaces.find((name) => name !== 'mcp' && name !== 'chat');
if (unknownSurface) throw new Error(`QUORVANDEL_AI takes mcp and chat, not ${unknownSurface}`);

const errorReports = {
  collector: process.env.QUORVANDEL_ERROR_COLLECTOR ?? '',
  force: process.env.QUORVANDEL_ERROR_REPORTS_FORCE ?? '',
  version: JSON.parse(readFileSync(at('package.json'), 'utf8')).version,
  development: process.env.NODE_ENV === 'development',
};
if (errorReports.collector && !URL.canParse(errorReports.collector))
  throw new Error('QUORVANDEL_ERROR_COLLECTOR is not an address');

export const flavorDefine = {
  __ERROR_REPORTS__: JSON.stringify(errorReports),
  __FLAVOR__: JSON.stringify(builtFlavor),
  __AI_SURFACES__: JSON.stringify(aiSurfaces),
};

/** On a slow machine the bundler would print a timing report with every build. */
const checks = { bundlerTimings: false };

const base = {
  configFile: false,
  root,
  logLevel: 'warn',
  define: flavorDefine,
  resolve: { alias: aliases },
} satisfies InlineConfig;

/** Name and colours are in the page itself, so that its first paint already shows them. */
const brandedPage = (flavor: FlavorId): Plugin => ({
  name: 'branded-page',
  transformIndexHtml(html) {
    const { brandName, accentColor, onAccentColor } = BRANDS[flavor];
    const colours = `:root{--brand-accent:${accentColor};--brand-on-accent:${onAccentColor}}`;
    return {
      html: html
        .replaceAll('%BRAND_NAME%', brandName)
        .replaceAll('%FLAVOR%', flavor)
        // The first paint waits for the script that knows the user's theme.
        .replaceAll('<script type="module"', '<script type="module" blocking="render"'),
      tags: [{ tag: 'style', children: colours, injectTo: 'head' }],
    };
  },
});

/** What most screens share is compiled beside the first scripts, not only once those have run. */
const sharedCodeAhead: Plugin = {
  name: 'shared-code-ahead',
  transformIndexHtml: (_html, { bundle = {} }) =>
    Object.values(bundle)
      .filter(({ name = '' }) => /^(client-list(-page)?|common|texts-\w+)$/.test(name))
      .map(({ fileName }) => ({
        tag: 'link',
        attrs: { rel: 'modulepreload', crossorigin: true, href: `./${fileName}` },
        injectTo: 'head',
      })),
};

/** A page of the sandboxed windows: every address relative, no inline script. */
export function page(folder: string, out: string, flavor = builtFlavor): InlineConfig {
  return {
    ...base,
    define: { ...flavorDefine, __FLAVOR__: JSON.stringify(flavor) },
    root: at(folder),
    base: './',
    // The flavour's logo and icon are beside each page.
    publicDir: at(`brand/${flavor}`),
    plugins: [
      react(),
      tailwindcss(),
      iconFont(),
      reportFonts(),
      brandedPage(flavor),
      sharedCodeAhead,
      readyTexts(),
    ],
    build: {
      outDir: at(out),
      emptyOutDir: true,
      target: 'chrome120',
      modulePreload: { polyfill: false },
      // Read from the disk beside it, not over a network.
      chunkSizeWarningLimit: 4000,
      rolldownOptions: {
        checks,
        output: {
          // Left alone, the code is cut wherever screens share a module, into hundreds of files
          // that each cost a round trip to the main process.
          codeSplitting: {
            groups: [
              // Two files, which are compiled at the same time.
              { name: 'start-packages', tags: ['$initial'], test: /node_modules/, priority: 2 },
              { name: 'start', tags: ['$initial'], priority: 1 },
              // Windows often start on the list of clients, which needs little of what follows.
              { name: 'client-list', test: /client-list-page/, priority: 1 },
              { name: 'common', minShareCount: 3 },
            ],
          },
          // Screens are loaded ahead while the page rests. Their code is compiled then, too, and not
          // when they first open, which took a fifth of the time.
          postBanner: ({ isEntry, name }) =>
            isEntry || name.startsWith('start') ? '' : '//# allFunctionsCalledOnLoad',
        },
      },
    },
  };
}

/** Code for Node.js; packages stay outside the bundle. */
function program(entries: Record<string, string>, out: string): InlineConfig {
  return {
    ...base,
    // The exception: it has a hundred files, and reading each would delay the start.
    ssr: { noExternal: ['zod'] },
    build: {
      ssr: true,
      outDir: at(out),
      emptyOutDir: true,
      target: 'node20',
      sourcemap: true,
      rolldownOptions: {
        checks,
        input: Object.fromEntries(Object.entries(entries).map(([name, file]) => [name, at(file)])),
        output: { entryFileNames: '[name].js' },
      },
    },
  };
}

/** Runs these modules while building: pages get what they export, without what it is made from. */
function ready(...files: readonly string[]): Plugin {
  const ids = files.map((file) => normalizePath(at(file)));
  return {
    name: 'ready',
    async load(id) {
      if (!ids.includes(id)) return null;
      const { module } = await runnerImport<Record<string, unknown>>(id, {
        configFile: false,
        resolve: { alias: aliases },
      });
      return (
        Object.entries(module)
          // A text is compiled in a fraction of the time that an object takes.
          .map(([name, value]) => {
            const text = JSON.stringify(JSON.stringify(value));
            return `export const ${name} = JSON.parse(${text});`;
          })
          .join('\n')
      );
    },
  };
}

/** Merged, the texts of one language are one module instead of hundreds. */
export const readyTexts = (): Plugin =>
  ready('renderer/src/i18n/texts-en.ts', 'renderer/src/i18n/texts-de.ts');

/** The bridge script runs without module loading: one classic script. */
const bridgeScript: InlineConfig = {
  ...base,
  plugins: [ready('src/shared/sdk/table-lists.ts', 'src/shared/performance/usage-event-names.ts')],
  build: {
    outDir: at('out/bridge'),
    emptyOutDir: true,
    target: 'chrome120',
    rolldownOptions: { checks },
    lib: {
      entry: at('src/bridge/index.ts'),
      formats: ['iife'],
      name: 'bridge',
      fileName: () => 'bridge.js',
    },
  },
};

/** Each file of the folder is a program of its own. */
const programsIn = (folder: string) =>
  Object.fromEntries(
    readdirSync(at(folder))
      .filter((file) => file.endsWith('.ts'))
      .map((file) => [parse(file).name, `${folder}/${file}`]),
  );

/** Everything that a build writes, one line each. */
export const bundles: Readonly<Record<string, InlineConfig>> = {
  main: program(
    { index: 'src/main/index.ts', watchdog: 'src/main/services/performance/watchdog/main.ts' },
    'out/main',
  ),
  bridge: bridgeScript,
  login: page('login', 'out/login'),
  renderer: page('renderer', 'out/renderer'),
  demo: program({ index: 'demo/index.ts' }, 'out/demo'),
  simulation: program(
    { index: 'src/main/services/sdk/offline/simulation/main.ts' },
    'out/simulation',
  ),
  tour: program({ index: 'e2e/support/tour.ts' }, 'out/tour'),
  bench: program(programsIn('bench'), 'out/bench'),
  'bench-processes': program(programsIn('bench/processes'), 'out/bench-processes'),
  'bench-page': page('bench/end-to-end', 'out/bench-page'),
  'bench-charts': page('bench/charts', 'out/bench-charts'),
};
