/** A page names the file to upload, so only paths that this process handed to it are accepted. */
import { realpathSync } from 'node:fs';
import { isAbsolute, join, resolve, sep } from 'node:path';
import { isText } from '@shared/core/guards';
import { desktop } from '../../platform/current';

export const MAX_ISSUED = 500;

/** Oldest first. */
const issued = new Set<string>();

/** Links are followed, or one could lead from an accepted path to any file. */
function keyOf(path: string): string {
  try {
    return realpathSync.native(path);
  } catch {
    return resolve(path);
  }
}

/** Only the cached media: the database and the credentials lie right beside them. */
export const appDataRoot = (): string => join(desktop().app.userData, 'file-cache');

export function rememberIssuedPaths(paths: readonly unknown[]): void {
  for (const key of paths.filter(isText).filter(Boolean).map(keyOf)) {
    issued.delete(key);
    issued.add(key);
  }
  for (const key of [...issued].slice(0, -MAX_ISSUED)) issued.delete(key);
}

export function forgetIssuedPaths(): void {
  issued.clear();
}

/** Why the file may not be uploaded; null when it may. */
export function uploadPathError(filePath: unknown): string | null {
  if (!isText(filePath) || filePath === '') return 'File path is required';
  if (!isAbsolute(filePath)) return 'File path must be absolute';
  const key = keyOf(filePath);
  if (issued.has(key) || key.startsWith(keyOf(appDataRoot()) + sep)) return null;
  return 'File path was not chosen in a file dialog';
}
