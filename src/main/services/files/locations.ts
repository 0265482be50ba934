import { existsSync, realpathSync } from 'node:fs';
import { basename, dirname, isAbsolute, join, relative, resolve, sep } from 'node:path';

/** Compares names only. The folder itself doesn't count as inside. */
export function isInside(folder: string, path: string): boolean {
  const below = relative(folder, path);
  return below !== '' && below.split(sep)[0] !== '..' && !isAbsolute(below);
}

/** Resolves symbolic links, as far as the path exists. */
export function canonicalPath(path: string): string {
  const absolute = resolve(path);
  if (existsSync(absolute)) return realpathSync(absolute);
  const parent = dirname(absolute);
  if (parent === absolute) throw new Error('Invalid filesystem root');
  return join(canonicalPath(parent), basename(absolute));
}

/** Like `isInside`, but no symbolic link can lead out of the folder. */
export const liesWithin = (folder: string, path: string): boolean =>
  isInside(canonicalPath(folder), canonicalPath(path));
