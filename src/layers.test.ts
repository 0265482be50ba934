import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join, resolve, sep } from 'node:path';
import { expect, it } from 'vitest';

const SERVICES = 'src/main/services';
const PERSISTENCE = `${SERVICES}/persistence`;
/** Represents every folder of `services/` that is not named below. */
const OTHER_SERVICES = `${SERVICES}/*`;
const CHROMIUM = 'src/main/platform/chromium';

/**
 * The layers, lowest first. A file may import from its own line and from those above it in this
 * list, so a lower layer can be read, tested and changed without knowing what depends on it. The
 * folders of one line may import each other.
 */
const STACKS: Readonly<Record<string, readonly (readonly string[])[]>> = {
  'main process': [
    ['src/shared'],
    ['src/main/logger'],
    ['src/main/platform'],
    ['src/main/platform/installation'],
    [`${CHROMIUM}/browser`, `${CHROMIUM}/page-scripts`],
    [`${CHROMIUM}/system`],
    [`${CHROMIUM}/pages`],
    [`${CHROMIUM}/windows`],
    [CHROMIUM],
    [SERVICES, `${SERVICES}/performance`],
    ['src/main/logs'],
    [`${PERSISTENCE}/schema`, `${PERSISTENCE}/store`],
    [`${PERSISTENCE}/query`],
    [`${PERSISTENCE}/daily-metrics`],
    [`${PERSISTENCE}/secrets`],
    [`${PERSISTENCE}/mirror`],
    [PERSISTENCE],
    [`${PERSISTENCE}/health`, `${PERSISTENCE}/scope`],
    [`${SERVICES}/sdk`],
    [`${SERVICES}/sdk/auth`],
    [`${SERVICES}/chat`],
    [`${SERVICES}/legal`, `${SERVICES}/metrics`, `${SERVICES}/sync`],
    [`${SERVICES}/realtime`],
    [`${SERVICES}/files`],
    [OTHER_SERVICES],
    ['src/main/windows'],
    ['src/main/session'],
    [`${SERVICES}/ipc`],
    ['src/main'],
  ],
  bridge: [['src/shared'], ['src/bridge']],
  pages: [
    ['src/shared'],
    ['renderer/src/lib', 'renderer/src/i18n', 'renderer/src/stores', 'renderer/src/styles'],
    ['renderer/src/hooks'],
    ['renderer/src/components'],
    ['renderer/src/features'],
    ['renderer/src/app'],
    ['renderer/src'],
  ],
};

const root = resolve(import.meta.dirname, '..');
const ALIASES = [
  ['@shared/', 'src/shared/'],
  ['@main/', 'src/main/'],
  ['@/', 'renderer/src/'],
] as const;

/** Code that ships; tests and what helps them may look at everything. */
const filesBelow = (folder: string): string[] =>
  readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    .map((path) => `${folder}/${path.split(sep).join('/')}`)
    .filter((path) => /\.tsx?$/.test(path) && !/\.test\.|\/test(ing)?\/|\/simulation\//.test(path));

function importsOf(file: string): string[] {
  const names = readFileSync(join(root, file), 'utf8').matchAll(
    /^.*?\b(?:from|import)\b[ (]'(.+?)'/gm,
  );
  return [...names].flatMap(([, name = '']) => {
    if (name.startsWith('.')) return join(dirname(file), name);
    const alias = ALIASES.find(([short]) => name.startsWith(short));
    return alias ? name.replace(alias[0], alias[1]) : [];
  });
}

/** The place of the closest folder that the stack names; -1 when there is none. */
function heightOf(path: string, stack: readonly (readonly string[])[]): number {
  const named = stack.flat().filter((folder) => `${path}/`.startsWith(`${folder}/`));
  const [closest = ''] = named.sort((a, b) => b.length - a.length);
  const isOtherService = closest === SERVICES && path.slice(SERVICES.length + 1).includes('/');
  return stack.findIndex((folders) => folders.includes(isOtherService ? OTHER_SERVICES : closest));
}

it.each(Object.entries(STACKS))('nothing in the %s imports from above itself', (_, stack) => {
  const top = stack.at(-1) ?? [];
  const upward = top.flatMap(filesBelow).flatMap((file) =>
    importsOf(file)
      .filter((path) => {
        const height = heightOf(path, stack);
        return height < 0 || height > heightOf(file, stack);
      })
      .map((path) => `${file} → ${path}`),
  );
  expect(upward).toEqual([]);
});

const FEATURES = 'renderer/src/features';

/**
 * Each folder may know those before it in its list, so that a change reaches only what follows.
 * Another feature's component from further down is shown through its contribution.
 */
const FOLDER_ORDERS = {
  'src/shared': `
    core text brand days matching sdk contracts clients people rrule supplements cycle training
    habits exercises nutrition analytics metrics health mirror activity tasks goals surveys media
    chat insights legal programs library ai usage performance error-reports updates bridge
    notifications`,
  [FEATURES]: `
    tasks session-review metrics legal exercises phases plans day-overrides cycle-tracking settings
    chat surveys analytics ai admin payments knowledge-base programs notifications contracts
    dashboards habits nutrition recipes cockpit calendar insights supplements medication workouts
    sessions clients reports help`,
};

/** The folder directly in `parent` that holds the file, if one does. */
const folderOf = (path: string, parent: string) =>
  path.match(new RegExp(`^${parent}/([^/]+)/`))?.[1];

const featureOf = (path: string) => folderOf(path, FEATURES);

it.each(Object.entries(FOLDER_ORDERS))(
  'lets a folder of %s know only those before it',
  (parent, list) => {
    const order = list.trim().split(/\s+/);
    const folders = readdirSync(join(root, parent), { withFileTypes: true });
    const names = folders.filter((each) => each.isDirectory()).map(({ name }) => name);
    expect(order.toSorted()).toEqual(names.sort());
    const placeOf = (path: string) => order.indexOf(folderOf(path, parent) ?? '');
    const upward = filesBelow(parent)
      .filter((file) => folderOf(file, parent))
      .flatMap((file) =>
        importsOf(file)
          .filter((path) => placeOf(path) > placeOf(file))
          .map((path) => `${file.slice(parent.length + 1)} → ${folderOf(path, parent)}`),
      );
    expect(upward).toEqual([]);
  },
);

it("reaches a feature's pages and panels through its contribution only", () => {
  const direct = filesBelow('renderer/src').flatMap((file) =>
    importsOf(file)
      // Not their texts, whose types are listed in one place.
      .filter((path) => path.startsWith(FEATURES) && /\/(pages|panels)\/[^.]+$/.test(path))
      .filter((path) => featureOf(path) !== featureOf(file))
      .map((path) => `${file} → ${path}`),
  );
  expect(direct).toEqual([]);
});

it('loads no feature before one of its screens is shown', () => {
  const allowed = ['@/components/lazy', '@/features/contribution'];
  const eager = filesBelow(FEATURES)
    .filter((file) => featureOf(file) && file.endsWith('/contribution.ts'))
    .flatMap((file) =>
      [...readFileSync(join(root, file), 'utf8').matchAll(/\b(?:from|import) '(.+?)'/g)]
        .filter(([, name = '']) => !allowed.includes(name))
        .map(([, name]) => `${file} → ${name}`),
    );
  expect(eager).toEqual([]);
});

/** What a file needs before it can run; types and what it loads later aren't among it. */
const neededBy = (file: string) =>
  [
    ...readFileSync(join(root, file), 'utf8').matchAll(
      /^(?:import|export)(?! type\b)(?:[^;'=]*from)? '(.+?)';/gm,
    ),
  ].map(([, name = '']) => {
    const alias = ALIASES.find(([short]) => name.startsWith(short));
    if (!alias && !name.startsWith('.')) return name;
    const path = alias ? name.replace(alias[0], alias[1]) : join(dirname(file), name);
    const files = ['.ts', '.tsx', '/index.ts', ''].map((ending) => path + ending);
    return files.find((each) => existsSync(join(root, each))) ?? path;
  });

it.each([
  ['src/main/index.ts', 'src/main/services/performance/error-reports/reporting.ts'],
  ['renderer/src/main.tsx', 'renderer/src/stores/layout-store.ts'],
  ['renderer/src/features/clients/pages/client-list-page.tsx', 'src/shared/core/guards.ts'],
])('reads no package of schemas before the first screen, for %s', (start, part) => {
  const needed = new Set([start]);
  for (const file of needed) {
    if (/\.tsx?$/.test(file)) for (const name of neededBy(file)) needed.add(name);
  }
  expect(needed).toContain(part);
  expect([...needed].filter((name) => /^zod\b/.test(name))).toEqual([]);
});
