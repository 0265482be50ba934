// `npm run demo`: the demo's coaching server alone, until it is stopped.
import { buildWhenStale, installPackages, root, run } from './setup.mjs';

installPackages();
buildWhenStale({ anySettings: true });
run(process.execPath, [`${root}/out/demo/index.js`]);
