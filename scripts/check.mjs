// `npm run check`: format, lint, types and the fast tests, in the order of their speed.
import { installPackages, runPackage } from './setup.mjs';

installPackages();
runPackage('@biomejs/biome/bin/biome', 'check', '--error-on-warnings', '.');
runPackage('typescript/bin/tsc', '--noEmit', '--incremental', '-p', 'tsconfig.json');
// CI runs them with `npm test`, together with those in windows.
if (!process.env.CI) {
  runPackage('vitest/vitest.mjs', 'run', '--project', 'unit', '--project', 'pages');
}
