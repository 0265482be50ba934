import { chmodSync, lstatSync, mkdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** macOS allows 104 bytes and Linux 108; Node.js refuses a longer path, or cuts it. */
const MAX_PATH_BYTES = 100;

/**
 * Where other programs of this user reach the application: a socket in the folder, or in the
 * temporary one where its path would be too long. `name` tells it from those of other folders
 * there, and among the pipes of Windows, which all share one name space.
 */
export function socketAddress(
  folder: string,
  file: string,
  name: string,
  temporary = tmpdir(),
): string {
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`;
  const preferred = join(folder, file);
  if (Buffer.byteLength(preferred) <= MAX_PATH_BYTES) return preferred;
  const own = join(temporary, name);
  makePrivateFolder(own);
  return join(own, file);
}

/** Throws where it belongs to somebody else. */
export function makePrivateFolder(folder: string): void {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // In a shared temporary folder, somebody else could have left a link under this name.
  if (!lstatSync(folder).isDirectory()) throw new Error(`${folder} is not a folder`);
  chmodSync(folder, 0o700);
}
