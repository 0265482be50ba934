/*
 * Lays an installation out in a temporary folder, packs it as a gzipped tar and writes a manifest
 * with the archive's size and SHA-512 digest beside it. The caller's `fill` runs once the
 * launcher, the version pointer and `package.json` are in place, and must have finished before the
 * files are listed. With a private key, the public half goes into that `package.json` and a
 * signature into the manifest. The manifest comes last because it describes the finished archive's
 * bytes.
 */
import { createHash, createPrivateKey, createPublicKey, type KeyObject } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { basename, join, relative } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { createGzip } from 'node:zlib';
import { launcherName, POINTER_FILE, VERSIONS_FOLDER } from '@main/platform/installation/layout';
import { signPackage } from '@main/platform/installation/package-signature';
import type { FlavorId } from '@shared/brand/brands';
import { formatManifest, manifestName } from '@shared/updates/manifest';
import { isReleaseVersion } from '@shared/updates/version';
import { create } from 'tar';
import { launcherScript } from './launcher';

export interface ReleaseOptions {
  readonly flavorId: FlavorId;
  readonly version: string;
  /** Ed25519, as PEM. It signs the package, and its public half is built in. */
  readonly privateKey?: string;
  /** The folder to write to. */
  readonly feed: string;
  /** Of gzip, 0 to 9. */
  readonly compression?: number;
}

export interface ReleaseFiles {
  readonly archive: string;
  readonly manifest: string;
}

/** Writes an installation's archive and its manifest. `fill` supplies the version's files. */
export async function writeRelease(
  { flavorId, version, privateKey, feed, compression }: ReleaseOptions,
  fill: (folder: string) => Promise<void>,
): Promise<ReleaseFiles> {
  // Version and key are checked before anything is written; the version also becomes part of a
  // folder and a file name.
  if (!isReleaseVersion(version)) throw new Error(`Not a release version: ${version}`);
  const key = privateKey === undefined ? undefined : signingKey(privateKey);
  const archive = join(feed, `${flavorId}-${version}-${process.platform}-${process.arch}.tar.gz`);
  const staging = await mkdtemp(join(tmpdir(), 'package-'));
  try {
    const folder = await layOut(join(staging, flavorId), flavorId, version, key);
    await fill(folder);
    await mkdir(feed, { recursive: true });
    // Last, since the launcher takes a version without it for half unpacked.
    const description = relative(staging, join(folder, 'package.json'));
    // These paths are relative to `staging`, like `description`, so the filter below can match
    // that one and move it to the end.
    const files = await readdir(staging, { recursive: true });
    // The list already names every file and folder. Without `noDirRecurse` tar would descend into
    // each folder as well, adding files twice and `package.json` too early. `portable` leaves out
    // details of this machine, such as the owner's name.
    await pipeline(
      create({ cwd: staging, portable: true, noDirRecurse: true }, [
        ...files.filter((file) => file !== description),
        description,
      ]),
      createGzip({ level: compression }),
      createWriteStream(archive),
    );
  } finally {
    // Runs after a failure too, so a broken `fill` leaves no staging folder behind.
    await rm(staging, { recursive: true, force: true });
  }

  const bytes = await readFile(archive);
  const facts = { size: bytes.length, digest: createHash('sha512').update(bytes).digest('base64') };
  // Without a key this is undefined, and spreading it below adds no `signature` field.
  const signed = key && { signature: signPackage({ flavorId, version, ...facts }, key) };
  const manifest = join(feed, manifestName(process.platform));
  const path = basename(archive);
  await writeFile(manifest, formatManifest({ version, path, ...facts, ...signed }));
  return { archive, manifest };
}

function signingKey(pem: string): KeyObject {
  const key = createPrivateKey(pem);
  // `createPrivateKey` also accepts other kinds, such as RSA, so the type is checked here.
  if (key.asymmetricKeyType !== 'ed25519') throw new Error('The signing key must be Ed25519');
  return key;
}

/** Returns the version's folder. */
async function layOut(folder: string, flavorId: FlavorId, version: string, key?: KeyObject) {
  const root = join(folder, VERSIONS_FOLDER, version);
  // Without a key this is undefined, and `JSON.stringify` drops the field.
  const updateKey = key && createPublicKey(key).export({ type: 'spki', format: 'pem' });
  const description = { name: `${flavorId}-desktop`, version, type: 'module', updateKey };
  const launcher = join(folder, launcherName(flavorId, process.platform));
  // Creates `folder` as well, which the pointer and the launcher are then written to.
  await mkdir(root, { recursive: true });
  await writeFile(join(root, 'package.json'), JSON.stringify(description, null, 2));
  // Holds just the version, say `1.2.3`, which the launcher appends to the versions folder's path
  // to find what to start.
  await writeFile(join(folder, POINTER_FILE), version);
  await writeFile(launcher, launcherScript, { mode: 0o755 });
  return root;
}
