// What every command does first, with nothing but Node.js: packages, system programs, build.
import { spawnSync } from 'node:child_process';
import {
  existsSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');

/** Runs a program to its end; ends this process with its status when it fails. */
export function run(program, args, options = {}) {
  const { status, error } = spawnSync(program, args, { cwd: root, stdio: 'inherit', ...options });
  if (error) throw error;
  if (status !== 0) process.exit(status ?? 1);
}

/** By its file, since Windows can't start what npm links in `.bin` without a shell. */
export const runPackage = (file, ...args) =>
  run(process.execPath, [join(root, 'node_modules', file), ...args]);

export function onPath(program) {
  return (process.env.PATH ?? '')
    .split(process.platform === 'win32' ? ';' : ':')
    .some((folder) => folder !== '' && existsSync(join(folder, program)));
}

/** What the packages need of the older Node.js releases; they never support 21 and 23. */
const OLDEST_MINOR = { 20: 19, 22: 13 };

export function installPackages() {
  // Where it says `production`, for other programs, no test could render a page.
  delete process.env.NODE_ENV;
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  if (major < 24 && !(minor >= OLDEST_MINOR[major])) {
    fail(`Node.js 20.19, 22.13, or 24 and later is needed; this is ${process.version}.`);
  }
  const installed = join(root, 'node_modules/.package-lock.json');
  const wanted = join(root, 'package-lock.json');
  const isCurrent =
    existsSync(installed) && statSync(installed).mtimeMs >= statSync(wanted).mtimeMs;
  if (isCurrent && packagesFit()) return;
  console.log('Installing packages (the first time takes some minutes) …');
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';
  const args = ['ci', '--include=dev', '--no-audit', '--no-fund'];
  run(npm, args, { shell: process.platform === 'win32' });
  const now = new Date();
  utimesSync(installed, now, now);
}

/** Whoever has installed them may have left some out, or had another release of Node.js. */
function packagesFit() {
  // Node.js would remember for the rest of this run that it wasn't there.
  if (!existsSync(join(root, 'node_modules/vite'))) return false;
  try {
    new (createRequire(import.meta.url)('better-sqlite3-multiple-ciphers'))(':memory:').close();
    return true;
  } catch {
    return false;
  }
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

const ABOUT_BROWSERS =
  'Chromium, Chrome, Edge or Brave will do as the browser, but not from a snap; ' +
  'QUORVANDEL_BROWSER names one in an unusual place.';

/**
 * Among the packages already. It installs Google Chrome, which has a sandbox on Ubuntu, too: that
 * distribution has its own Chromium only as a snap.
 */
const CHROME_INSTALLER = 'node_modules/playwright-core/bin/reinstall_chrome_stable_linux.sh';

/** Installs what is missing where that is possible, and else says how. */
export async function installSystemPrograms() {
  const hasBrowser = await findsBrowser();
  const named = process.env.QUORVANDEL_BROWSER;
  if (!hasBrowser && named) fail(`QUORVANDEL_BROWSER names ${named}, which doesn't exist.`);
  const missing =
    process.platform === 'linux'
      ? systemPrograms.filter((entry) => entry.needed() && !onPath(entry.program))
      : [];
  if (hasBrowser && missing.length === 0) return;

  if (!onPath('apt-get')) {
    const programs = missing.map((entry) => entry.program);
    if (!hasBrowser) programs.unshift('a browser');
    fail(`Please install what is missing: ${programs.join(', ')}. ${ABOUT_BROWSERS}`);
  }
  const isRoot = process.getuid?.() === 0;
  // One unreachable source among many is no reason to stop.
  if (isRoot) runQuietly('apt-get update');
  const packages = missing.map((entry) => entry.package);
  const commands = [];
  if (!hasBrowser) {
    // Such a machine has no emoji for the chat either.
    packages.push('fonts-noto-color-emoji');
    if (isOffered('chromium')) packages.push('chromium');
    else commands.push(`bash ${CHROME_INSTALLER}`);
  }
  commands.unshift(`apt-get install -y ${packages.join(' ')}`);
  if (!isRoot) {
    const line = commands.map((command) => `sudo ${command}`).join(' && ');
    fail(`Some system programs are missing. Run: sudo apt-get update; ${line}`);
  }
  const line = commands.join(' && ');
  console.log(`Installing what is missing: ${line}`);
  const { status, stderr } = runQuietly(line);
  if (status === 0) return;
  const reasons = stderr.match(/(?:E|curl): .+/g) ?? [];
  fail([...reasons, `Please install it yourself. ${ABOUT_BROWSERS}`].join('\n'));
}

const runQuietly = (command) =>
  spawnSync(command, {
    shell: true,
    cwd: root,
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive', LC_ALL: 'C' },
    encoding: 'utf8',
    maxBuffer: Number.POSITIVE_INFINITY,
  });

/** Whether one of the distribution's sources has the package, and not only its name. */
const isOffered = (name) =>
  /Candidate: (?!\(none\))/.test(runQuietly(`apt-cache policy ${name}`).stdout);

/** By the application's own finder, so that there is one list of places to look. */
async function findsBrowser() {
  const { runnerImport } = await import('vite');
  const finder = join(root, 'src/main/platform/chromium/find-browser.ts');
  const { module } = await runnerImport(finder);
  return module.findBrowsers().length > 0;
}

/** What a build is made from. The lock file stands for the packages inside the bundles. */
const SOURCES = [
  'src',
  'login',
  'renderer',
  'brand',
  'demo',
  'e2e/support',
  'scripts',
  'package-lock.json',
];

/** Settings that `scripts/bundles.ts` builds in. */
const BUILT_IN = ['FLAVOR', 'AI', 'ERROR_COLLECTOR', 'ERROR_REPORTS_FORCE'];

/**
 * Builds only when a source or a built-in setting has changed since the last build. With
 * `anySettings` a build of other settings will do, which may belong to a running application.
 */
export function buildWhenStale({ anySettings = false } = {}) {
  const stamp = join(root, 'out/.built-with');
  const settings = BUILT_IN.map((name) => `${name}=${process.env[`QUORVANDEL_${name}`] ?? ''}\n`);
  const isCurrent =
    existsSync(stamp) &&
    (anySettings || readFileSync(stamp, 'utf8') === settings.join('')) &&
    statSync(stamp).mtimeMs > Math.max(...SOURCES.map((path) => newestChange(join(root, path))));
  if (isCurrent) return;
  console.log('Building …');
  const begun = new Date();
  run(process.execPath, [join(root, 'scripts/build.mjs')], {
    stdio: ['ignore', 'ignore', 'inherit'],
  });
  writeFileSync(stamp, settings.join(''));
  // What was edited meanwhile may not be in this build.
  utimesSync(stamp, begun, begun);
}

/** For a release, whose version and settings are built in. No other command reuses this build. */
export function buildAnew() {
  rmSync(join(root, 'out'), { recursive: true, force: true });
  run(process.execPath, [join(root, 'scripts/build.mjs')]);
}

function newestChange(path) {
  if (!existsSync(path)) return 0; // a dangling link, as editors leave them
  const stats = statSync(path);
  if (!stats.isDirectory()) return stats.mtimeMs;
  return Math.max(
    stats.mtimeMs,
    ...readdirSync(path).map((name) => newestChange(join(path, name))),
  );
}

export function fail(message) {
  console.error(message);
  process.exit(1);
}
