import { isAbsolute, join } from 'node:path';
import { forgetOldest } from '@shared/core/forget-oldest';
import { desktop } from '../../platform/current';
import { canonicalPath, liesWithin } from './locations';

export const MAX_ISSUED = 500;

/** Oldest first. */
const issued = new Set<string>();

/** Real paths, or a link put in place of an issued file could lead to any other. */
const normalise = (path: string): string =>
  process.platform === 'win32' ? canonicalPath(path).toLowerCase() : canonicalPath(path);

/** Only the cached media: the database and the credentials are right beside them. */
export const appDataRoot = (): string => join(desktop().app.userData, 'file-cache');

/** Admits paths for upload: those that the user chose in a dialog, or that we wrote ourselves. */
export function rememberIssuedPaths(paths: readonly string[]): void {
  for (const key of paths.filter(Boolean).map(normalise)) {
    issued.delete(key);
    issued.add(key);
  }
  forgetOldest(issued, MAX_ISSUED);
}

export function forgetIssuedPaths(): void {
  issued.clear();
}

/** Why a page may not upload this path, or null. It keeps a page from sending any file it likes. */
export function uploadPathError(filePath: string): string | null {
  if (!filePath) return 'File path is required';
  if (!isAbsolute(filePath)) return 'File path must be absolute';
  if (issued.has(normalise(filePath)) || liesWithin(appDataRoot(), filePath)) return null;
  return 'File path was not chosen in a file dialog';
}
