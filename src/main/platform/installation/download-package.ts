import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { createGunzip } from 'node:zlib';
import { fetchFresh } from '../fetch-fresh';
import { VERSIONS_FOLDER } from './layout';
import type { PackageClaim } from './package-signature';

/** Downloads a package into a folder, verifies it and unpacks it. Returns the version's folder. */
export async function downloadPackage(
  url: string,
  claim: PackageClaim,
  folder: string,
  onProgress: (percent: number) => void,
): Promise<string> {
  const archive = join(folder, 'package.tar.gz');
  await writeFile(archive, verified(await fetchFresh(url), claim, onProgress));
  const { extract } = await import('tar');
  // tar would inflate on the main thread.
  await pipeline(createReadStream(archive), createGunzip(), extract({ cwd: folder, strict: true }));
  return join(folder, claim.flavorId, VERSIONS_FOLDER, claim.version);
}

/** Passes the body on, and throws if it isn't what was signed. */
async function* verified(
  { body }: Response,
  { size, digest }: PackageClaim,
  onProgress: (percent: number) => void,
): AsyncGenerator<Uint8Array> {
  const hash = createHash('sha512');
  let received = 0;
  let reported = 0;
  for await (const chunk of body ?? []) {
    received += chunk.length;
    if (received > size) throw new Error('The package is larger than its manifest says');
    hash.update(chunk);
    yield chunk;
    const percent = Math.floor((received / size) * 100);
    if (percent > reported) onProgress(percent);
    reported = percent;
  }
  if (hash.digest('base64') !== digest) {
    throw new Error("The package's digest differs from its manifest");
  }
}
