// `npm run simulate`: random histories of two devices and one server, in search of a lost edit.
// `QUORVANDEL_HISTORIES` says how many, `QUORVANDEL_SEED` replays one.
import { join } from 'node:path';
import { installPackages, root, run } from './setup.mjs';

installPackages();
run(process.execPath, [join(root, 'scripts/build.mjs'), 'simulation']);
run(process.execPath, [join(root, 'out/simulation/index.js')]);
