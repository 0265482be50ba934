// `npm run simulate`: random histories of two devices and one server, in search of a lost edit, and
// of a client's plans and contracts, in search of screens that contradict each other.
// `QUORVANDEL_HISTORIES` and `QUORVANDEL_LIVES` say how many, `QUORVANDEL_SEED` replays one.
import { join } from 'node:path';
import { installPackages, root, run, runPackage } from './setup.mjs';

installPackages();
run(process.execPath, [join(root, 'scripts/build.mjs'), 'simulation']);
run(process.execPath, [join(root, 'out/simulation/index.js')]);
process.env.QUORVANDEL_LIVES ??= '100';
runPackage('vitest/vitest.mjs', 'run', '--project', 'unit', './simulation');
