import { randomUUID } from 'node:crypto';
import { chmod, open, realpath, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { Readable } from 'node:stream';
import { asRecord } from '@shared/core/guards';

/** The permissions of a file that may be replaced; undefined when there is none yet. */
async function replaceableMode(path: string): Promise<number | undefined> {
  try {
    // Renaming would also replace a protected file, and one that is open in a spreadsheet.
    const file = await open(path, 'r+');
    return await file
      .stat()
      .then(({ mode }) => mode)
      .finally(() => file.close());
  } catch (error) {
    if (asRecord(error).code === 'ENOENT') return undefined;
    throw error;
  }
}

/**
 * Saves a file where the user has chosen. One that is there already stays until the new one is
 * whole: a full disk or a lost share must not cost the old one.
 */
export async function saveFile(
  path: string,
  content: string | Uint8Array | Readable,
): Promise<void> {
  const target = await realpath(path).catch(() => path);
  const mode = await replaceableMode(target);
  const unfinished = join(dirname(target), `.${randomUUID()}.part`);
  try {
    await writeFile(unfinished, content, { flush: true });
    // Some shares know no permissions.
    if (mode !== undefined) await chmod(unfinished, mode).catch(() => {});
    await rename(unfinished, target);
  } finally {
    await rm(unfinished, { force: true });
  }
}
