// `npm run package`: writes this platform's archive and its feed manifest to `release/<flavour>/`.
// `QUORVANDEL_SIGNING_KEY` names the file of the publisher's Ed25519 private key (PEM).
import { readFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { buildAnew, installPackages, root } from './setup.mjs';

installPackages();
buildAnew();

const { runnerImport } = await import('vite');
const { module: bundles } = await runnerImport(join(root, 'scripts/bundles.ts'));
const { module } = await runnerImport(join(root, 'scripts/packaging/package-application.ts'), {
  resolve: { alias: bundles.aliases },
});

const flavorId = process.env.QUORVANDEL_FLAVOR ?? 'quorvandel';
const keyFile = process.env.QUORVANDEL_SIGNING_KEY;
const files = await module.packageApplication({
  root,
  flavorId,
  version: JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')).version,
  privateKey: keyFile ? readFileSync(keyFile, 'utf8') : undefined,
  feed: join(root, 'release', flavorId),
});
for (const file of Object.values(files)) console.log(`wrote ${relative(root, file)}`);
if (!keyFile) {
  console.warn('Unsigned, as QUORVANDEL_SIGNING_KEY is not set: it will never update in place.');
}
