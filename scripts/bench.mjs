// `npm run bench`: every measurement of `bench/`, as ratios taken side by side in one run.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { buildWhenStale, installPackages, installSystemPrograms, root } from './setup.mjs';

installPackages();
await installSystemPrograms();
buildWhenStale();

const { runnerImport } = await import('vite');
const { module: bundles } = await runnerImport(join(root, 'scripts/bundles.ts'));
const wanted = process.argv.slice(2);
const files = readdirSync(join(root, 'bench'))
  .filter((name) => name.endsWith('.ts'))
  .filter((name) => wanted.length === 0 || wanted.some((word) => name.includes(word)));

let slow = 0;
for (const file of files) {
  const { module } = await runnerImport(join(root, 'bench', file), {
    configFile: false,
    resolve: { alias: bundles.aliases },
    define: bundles.flavorDefine,
  });
  for (const { name, ratio, limit, note } of await module.run()) {
    const within = limit === undefined || ratio <= limit;
    if (!within) slow += 1;
    const allowed = limit === undefined ? '' : ` (at most ${limit})`;
    console.log(
      `${within ? 'ok  ' : 'SLOW'} ${ratio.toFixed(2)}×${allowed}  ${name}${note ? `: ${note}` : ''}`,
    );
  }
}
process.exit(slow > 0 ? 1 : 0);
