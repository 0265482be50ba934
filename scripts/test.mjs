// `npm test`: sets up whatever is missing, then runs every test, those in windows last.
// Arguments go to Vitest: `npm test -- src/main/services/persistence`.
import { buildWhenStale, installPackages, installSystemPrograms, runPackage } from './setup.mjs';

// No test uses the user's display or keyring: those in windows start virtual ones.
for (const name of ['DISPLAY', 'DBUS_SESSION_BUS_ADDRESS']) delete process.env[name];

const vitest = (...args) => runPackage('vitest/vitest.mjs', 'run', ...args);

async function prepareWindows() {
  await installSystemPrograms();
  buildWhenStale();
}

/** Vitest takes any part of a path: only one that begins with such a folder names no window test. */
const needsNoWindow = (word) => /^(src|renderer|login|demo|scripts|simulation)\//.test(word);

installPackages();
const wanted = process.argv.slice(2);
if (wanted.length > 0) {
  if (!wanted.every(needsNoWindow)) await prepareWindows();
  vitest(...wanted);
} else {
  vitest('--project', 'unit', '--project', 'pages');
  await prepareWindows();
  vitest('--project', 'windows', '--project', 'timed');
}
