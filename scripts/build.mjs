// Builds every bundle, or only those named: `npm run build -- main renderer`.
import { join } from 'node:path';
import { installPackages, root } from './setup.mjs';

installPackages();
const { build, runnerImport } = await import('vite');

// Set explicitly, since importing the table below would leave it at `development`.
process.env.NODE_ENV = 'production';
const { module } = await runnerImport(join(root, 'scripts/bundles.ts'));
const wanted = process.argv.slice(2);
const names = wanted.length > 0 ? wanted : Object.keys(module.bundles);
for (const name of names) {
  const bundle = module.bundles[name];
  if (!bundle)
    throw new Error(`No bundle named ${name}; there are ${Object.keys(module.bundles).join(', ')}`);
  const started = performance.now();
  await build(bundle);
  console.log(`built ${name} in ${Math.round(performance.now() - started)} ms`);
}
