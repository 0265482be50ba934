import { pbkdf2, randomBytes } from 'node:crypto';
import { open } from 'node:fs/promises';
import { promisify } from 'node:util';

/** The engine's own figures, so that it opens the file with the passphrase too. */
const SALT_BYTES = 16;
const KEY_BYTES = 32;
const ROUNDS = 64_007;

/** An encrypted file begins with its salt; one that is still to be written gets ours. */
async function saltOf(path: string): Promise<Buffer> {
  const salt = randomBytes(SALT_BYTES);
  const file = await open(path).catch(() => null);
  if (!file) return salt;
  try {
    const start = await file.read(Buffer.alloc(SALT_BYTES), 0, SALT_BYTES, 0);
    return start.bytesRead === SALT_BYTES ? start.buffer : salt;
  } finally {
    await file.close();
  }
}

/**
 * The key that the engine derives from a passphrase when it opens a file. That would keep the main
 * loop busy for up to 80 ms; here another thread does it.
 */
export async function deriveFileKey(path: string, passphrase: string): Promise<string> {
  const salt = await saltOf(path);
  const key = await promisify(pbkdf2)(passphrase, salt, ROUNDS, KEY_BYTES, 'sha256');
  return `raw:${key.toString('hex')}${salt.toString('hex')}`;
}
