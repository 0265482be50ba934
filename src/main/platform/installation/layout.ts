/**
 * An installation is one folder, wherever the user unpacked it:
 *
 *   quorvandel        the launcher; it starts the version that `current` names
 *   current           a version number
 *   versions/1.2.3/   one complete version: Node.js, the built application, its modules
 *   latest            a link to the version that ran last, for paths that other programs store
 *
 * A version gets its name only when it is complete, and `current` is replaced by a rename.
 * So the launcher finds a whole version, whenever the process is killed.
 *
 * A person who unpacks the next archive over this folder may be cut short, and on a full disk `tar`
 * even goes on with the next file. So a version's `package.json` comes last, and as long as it is
 * missing or empty the launcher starts `latest`.
 */
export const POINTER_FILE = 'current';
export const VERSIONS_FOLDER = 'versions';
export const LATEST_LINK = 'latest';

export const launcherName = (flavorId: string, platform: NodeJS.Platform) =>
  platform === 'win32' ? `${flavorId}.wsf` : flavorId;

export const nodeName = (platform: NodeJS.Platform) => (platform === 'win32' ? 'node.exe' : 'node');

export function iconName(platform: NodeJS.Platform): string {
  if (platform === 'win32') return 'icon.ico';
  return platform === 'darwin' ? 'icon.icns' : 'icon.png';
}

/** The program and arguments that run a launcher. */
export function launchCommand(launcher: string, platform: NodeJS.Platform): [string, ...string[]] {
  if (platform !== 'win32') return [launcher];
  return [`${process.env.SystemRoot ?? 'C:\\Windows'}\\System32\\wscript.exe`, launcher];
}
