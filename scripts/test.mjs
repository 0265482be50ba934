// `npm test`: sets up whatever is missing, builds, then runs every test, windows included.
// Arguments go to Vitest: `npm test -- src/main/services/persistence`.
import { buildWhenStale, installPackages, installSystemPrograms, root, run } from './setup.mjs';

installPackages();
await installSystemPrograms();
buildWhenStale();
run(process.execPath, [`${root}/node_modules/vitest/vitest.mjs`, 'run', ...process.argv.slice(2)]);
