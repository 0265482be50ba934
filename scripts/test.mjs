// `npm test`: sets up whatever is missing, builds, then runs every test, windows included.
// Arguments go to Vitest: `npm test -- src/main/services/persistence`.
import { buildWhenStale, installPackages, installSystemPrograms, runPackage } from './setup.mjs';

// Tests never use the user's display or keyring, so the virtual ones must be installed.
for (const name of ['DISPLAY', 'DBUS_SESSION_BUS_ADDRESS']) delete process.env[name];

installPackages();
await installSystemPrograms();
buildWhenStale();

const vitest = (...args) => runPackage('vitest/vitest.mjs', 'run', ...args);

const wanted = process.argv.slice(2);
if (wanted.length > 0) {
  vitest(...wanted);
} else {
  vitest('--project', 'unit', '--project', 'pages');
  vitest('--project', 'windows', '--project', 'timed');
}
