// `npm test`: sets up whatever is missing, builds, then runs every test, windows included.
// Arguments go to Vitest: `npm test -- src/main/services/persistence`.
import { buildWhenStale, installPackages, installSystemPrograms, root, run } from './setup.mjs';

installPackages();
await installSystemPrograms();
buildWhenStale();

const vitest = (...args) =>
  run(process.execPath, [`${root}/node_modules/vitest/vitest.mjs`, 'run', ...args]);

const wanted = process.argv.slice(2);
if (wanted.length > 0) {
  vitest(...wanted);
} else {
  vitest('--project', 'unit', '--project', 'pages');
  // By themselves: they measure what somebody who sits before the windows waits for.
  vitest('--project', 'windows');
}
