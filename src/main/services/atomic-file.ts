import { closeSync, fsyncSync, openSync, renameSync, writeFileSync } from 'node:fs';

/**
 * Writes a temporary file, then renames: whatever happens meanwhile, the path holds the old content
 * or the new one, whole. Only the user may read it.
 */
export function writeFileAtomically(path: string, content: string | Uint8Array): void {
  const unfinished = `${path}.new`;
  const file = openSync(unfinished, 'w', 0o600);
  try {
    writeFileSync(file, content);
    fsyncSync(file);
  } finally {
    closeSync(file);
  }
  renameSync(unfinished, path);
}
