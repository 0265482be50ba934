// What every command does first, with nothing but Node.js: packages, system programs, build.
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');

/** Runs a program to its end; ends this process with its status when it fails. */
export function run(program, args, options = {}) {
  const { status, error } = spawnSync(program, args, { cwd: root, stdio: 'inherit', ...options });
  if (error) throw error;
  if (status !== 0) process.exit(status ?? 1);
}

export function onPath(program) {
  return (process.env.PATH ?? '')
    .split(process.platform === 'win32' ? ';' : ':')
    .some((folder) => folder !== '' && existsSync(join(folder, program)));
}

export function installPackages() {
  const major = Number(process.versions.node.split('.')[0]);
  if (major < 20) fail(`Node.js 20 or later is needed; this is ${process.version}.`);
  const installed = join(root, 'node_modules/.package-lock.json');
  const wanted = join(root, 'package-lock.json');
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync(wanted).mtimeMs) return;
  console.log('Installing packages (the first time takes some minutes) …');
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';
  run(npm, ['ci', '--no-audit', '--no-fund'], { shell: process.platform === 'win32' });
  const now = new Date();
  utimesSync(installed, now, now);
}

/** Linux programs that the windows, their display and the credential store come from. */
const systemPrograms = [
  { program: 'Xvfb', package: 'xvfb', needed: () => !process.env.DISPLAY },
  // Tests press real keys on the virtual display with it.
  { program: 'xdotool', package: 'xdotool', needed: () => !process.env.DISPLAY },
  { program: 'xdg-mime', package: 'xdg-utils', needed: () => !process.env.DISPLAY },
  {
    program: 'dbus-daemon',
    package: 'dbus',
    needed: () => !process.env.DBUS_SESSION_BUS_ADDRESS,
  },
  {
    program: 'gnome-keyring-daemon',
    package: 'gnome-keyring',
    needed: () => !process.env.DBUS_SESSION_BUS_ADDRESS,
  },
];

/** Returns the browser's path, having installed what is missing where that is possible. */
export async function installSystemPrograms() {
  const browser = await findBrowser();
  const missing =
    process.platform === 'linux'
      ? systemPrograms.filter((entry) => entry.needed() && !onPath(entry.program))
      : [];
  const packages = missing.map((entry) => entry.package);
  // A machine without a browser has no emoji for the chat either.
  if (!browser) packages.push('chromium', 'fonts-noto-color-emoji');
  if (packages.length === 0) return browser;

  if (!onPath('apt-get')) {
    const programs = missing.map((entry) => entry.program);
    if (!browser) {
      programs.unshift(
        'a browser of the Chromium family (Chromium, Chrome, Edge or Brave; ' +
          'QUORVANDEL_BROWSER names one in an unusual place)',
      );
    }
    fail(`Please install what is missing: ${programs.join(', ')}.`);
  }
  if (process.getuid?.() !== 0) {
    fail(`Some system programs are missing. Run: sudo apt-get install -y ${packages.join(' ')}`);
  }
  console.log(`Installing ${packages.join(', ')} …`);
  const quiet = { env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }, stdio: 'ignore' };
  run('apt-get', ['update'], quiet);
  run('apt-get', ['install', '-y', ...packages], quiet);
  return findBrowser();
}

/** The application's own finder, so that there is one list of places to look. */
async function findBrowser() {
  const { runnerImport } = await import('vite');
  const finder = join(root, 'src/main/platform/chromium/find-browser.ts');
  const { module } = await runnerImport(finder);
  return module.findBrowser();
}

/** Builds only when a source is newer than the last build of the same flavour and AI switches. */
export function buildWhenStale() {
  const flavor = process.env.QUORVANDEL_FLAVOR ?? 'quorvandel';
  const aiSurfaces = process.env.QUORVANDEL_AI?.match(/\w+/g) ?? [];
  const stamp = join(root, `out/.built-${[flavor, ...aiSurfaces].join('-')}`);
  const sources = [
    'src',
    'login',
    'renderer',
    'brand',
    'demo',
    'e2e/support',
    'scripts/bundles.ts',
  ];
  const newest = Math.max(...sources.map((path) => newestChange(join(root, path))));
  const builtAt = existsSync(stamp) ? statSync(stamp).mtimeMs : 0;
  const others = existsSync(join(root, 'out'))
    ? readdirSync(join(root, 'out')).filter((name) => name.startsWith('.built-'))
    : [];
  const lastFlavor = others.every((name) => statSync(join(root, 'out', name)).mtimeMs <= builtAt);
  if (builtAt > newest && lastFlavor) return;
  console.log('Building …');
  run(process.execPath, [join(root, 'scripts/build.mjs')], {
    stdio: ['ignore', 'ignore', 'inherit'],
  });
  writeFileSync(stamp, '');
}

/** For a release, whose version and settings are built in. No other command reuses this build. */
export function buildAnew() {
  rmSync(join(root, 'out'), { recursive: true, force: true });
  run(process.execPath, [join(root, 'scripts/build.mjs')]);
}

function newestChange(path) {
  if (!existsSync(path)) return 0;
  const stats = statSync(path);
  if (!stats.isDirectory()) return stats.mtimeMs;
  return Math.max(
    stats.mtimeMs,
    ...readdirSync(path).map((name) => newestChange(join(path, name))),
  );
}

function fail(message) {
  console.error(message);
  process.exit(1);
}
