// `npm run package`: writes this platform's archive and its feed manifest to `release/<flavour>/`.
// `QUORVANDEL_SIGNING_KEY` names the file of the publisher's Ed25519 private key (PEM).
import { readFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { buildAnew, fail, installPackages, root } from './setup.mjs';

/** The last security update of a Node.js release, which every package contains. */
const SUPPORTED_UNTIL = { 20: '2026-04-30', 22: '2027-04-30', 24: '2028-04-30' };

const keyFile = process.env.QUORVANDEL_SIGNING_KEY;
const [major] = process.versions.node.split('.');
const isOutdated = Date.parse(SUPPORTED_UNTIL[major]) < Date.now();
const outdated = `Node.js ${process.version}, which gets no more security updates`;
if (isOutdated && keyFile) fail(`Not signed: the package would contain ${outdated}.`);

installPackages();
buildAnew();

const { runnerImport } = await import('vite');
const { module: bundles } = await runnerImport(join(root, 'scripts/bundles.ts'));
const { module } = await runnerImport(join(root, 'scripts/packaging/package-application.ts'), {
  resolve: { alias: bundles.aliases },
});

const flavorId = process.env.QUORVANDEL_FLAVOR ?? 'quorvandel';
const files = await module.packageApplication({
  root,
  flavorId,
  version: JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')).version,
  privateKey: keyFile ? readFileSync(keyFile, 'utf8') : undefined,
  feed: join(root, 'release', flavorId),
});
for (const file of Object.values(files)) console.log(`wrote ${relative(root, file)}`);
if (isOutdated) console.warn(`Not for trainers: it contains ${outdated}.`);
if (!keyFile) {
  console.warn('Unsigned, as QUORVANDEL_SIGNING_KEY is not set: it will never update in place.');
}
