// `npm run check`: format, lint, types and the fast tests, in the order of their speed.
import { installPackages, root, run } from './setup.mjs';

installPackages();
// By their files, since Windows can't start what npm links in `.bin` without a shell.
const runPackage = (file, ...args) =>
  run(process.execPath, [`${root}/node_modules/${file}`, ...args]);
runPackage('@biomejs/biome/bin/biome', 'check', '--error-on-warnings', '.');
runPackage('typescript/bin/tsc', '--noEmit', '-p', 'tsconfig.json');
// CI runs them with `npm test`, together with those in windows.
if (!process.env.CI) {
  runPackage('vitest/vitest.mjs', 'run', '--project', 'unit', '--project', 'pages');
}
