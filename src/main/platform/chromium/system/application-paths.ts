/*
 * Finds the application folder and derives the version, the packaged state and the standard
 * folders from it and the platform. The other functions take the root as an argument, so they also
 * work on a folder made for a test.
 */
import { existsSync, readFileSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { isRecord } from '@shared/core/guards';
import type { AppPaths } from '../../desktop';

/** The folder that holds `package.json` and `out/`, above wherever this code runs. */
export function applicationRoot(from = import.meta.dirname): string {
  if (existsSync(join(from, 'package.json'))) return from;
  const above = dirname(from);
  // The top of a file system is its own parent; without this check the recursion would never end.
  if (above === from) throw new Error('The application folder has no package.json');
  return applicationRoot(above);
}

export function applicationVersion(root: string): string {
  const description: unknown = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'));
  return isRecord(description) ? String(description.version) : '';
}

/** A release carries no sources. */
export const isPackaged = (root: string) => !existsSync(join(root, 'src'));

export function applicationPaths(root: string): AppPaths {
  const home = homedir();
  return {
    appData: appData(home),
    downloads: join(home, 'Downloads'),
    temporary: tmpdir(),
    root,
  };
}

function appData(home: string): string {
  switch (process.platform) {
    case 'darwin':
      return join(home, 'Library', 'Application Support');
    case 'win32':
      // `||` rather than `??`, so a variable that is set but empty also falls back to the folder
      // below home.
      return process.env.APPDATA || join(home, 'AppData', 'Roaming');
    default:
      return process.env.XDG_CONFIG_HOME || join(home, '.config');
  }
}
