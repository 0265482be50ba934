// `npm run check`: format, lint, types and the fast tests, in the order of their speed.
import { installPackages, root, run } from './setup.mjs';

installPackages();
const bin = (name) => `${root}/node_modules/.bin/${name}`;
run(bin('biome'), ['check', '--error-on-warnings', '.']);
run(bin('tsc'), ['--noEmit', '-p', 'tsconfig.json']);
// CI runs them with `npm test`, together with those in windows.
if (!process.env.CI) {
  run(process.execPath, [
    `${root}/node_modules/vitest/vitest.mjs`,
    'run',
    '--project',
    'unit',
    '--project',
    'pages',
  ]);
}
