// `npm run bench`: every measurement of `bench/`, as ratios taken side by side in one run.
// Arguments choose among them: `npm run bench -- store outbox`.
import { spawn } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { join, parse } from 'node:path';
import { pathToFileURL } from 'node:url';
import { buildWhenStale, installPackages, installSystemPrograms, root, run } from './setup.mjs';

installPackages();
await installSystemPrograms();
buildWhenStale();
const bundles = ['bench', 'bench-processes', 'bench-page', 'bench-charts'];
run(process.execPath, [join(root, 'scripts/build.mjs'), ...bundles], {
  stdio: ['ignore', 'ignore', 'inherit'],
});

/** In a process of its own: no measurement pays for what another has left behind. */
function measure(name) {
  const program = pathToFileURL(join(root, `out/bench/${name}.js`));
  const script = `import { run } from '${program}'; process.send(await run(), () => process.exit());`;
  const child = spawn(process.execPath, ['--input-type=module', '--eval', script], {
    cwd: root,
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
  });
  return new Promise((resolve, reject) => {
    child.once('message', resolve);
    child.once('exit', () => reject(new Error(`The measurement "${name}" broke off`)));
  });
}

const wanted = process.argv.slice(2);
const names = readdirSync(join(root, 'bench'))
  .filter((file) => file.endsWith('.ts'))
  .map((file) => parse(file).name)
  .filter((name) => wanted.length === 0 || wanted.some((word) => `-${name}`.includes(`-${word}`)));
if (names.length === 0) {
  console.error(`No measurement is called "${wanted.join(' ')}": see bench/`);
  process.exit(1);
}

let slow = 0;
console.log('\n      ratio  at most');
for (const measurement of names) {
  for (const { name, ratio, limit, note = '' } of await measure(measurement)) {
    const within = limit === undefined || ratio <= limit;
    if (!within) slow += 1;
    const figures = `${ratio.toFixed(2).padStart(6)}  ${String(limit ?? '').padStart(7)}`;
    console.log(`${within ? 'ok  ' : 'SLOW'} ${figures}  ${name.padEnd(47)}  ${note}`);
  }
}
process.exit(slow > 0 ? 1 : 0);
