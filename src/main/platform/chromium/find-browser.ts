import { existsSync, readFileSync, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Programs on the path, best known first. */
const linuxPrograms = [
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge-stable',
  'microsoft-edge',
  'brave-browser',
  'vivaldi-stable',
];

const macApplications = ['Google Chrome', 'Chromium', 'Microsoft Edge', 'Brave Browser', 'Vivaldi'];

const windowsPrograms = [
  'Google/Chrome/Application/chrome.exe',
  'Microsoft/Edge/Application/msedge.exe',
  'Chromium/Application/chrome.exe',
  'BraveSoftware/Brave-Browser/Application/brave.exe',
  'Vivaldi/Application/vivaldi.exe',
];

/** Every place where this system keeps a browser of the Chromium family. */
function browserPlaces({ platform, env }: NodeJS.Process): readonly string[] {
  const below = (folders: readonly (string | undefined)[], names: readonly string[]) =>
    names.flatMap((name) =>
      folders.flatMap((folder) => (folder ? [join(folder, ...name.split('/'))] : [])),
    );
  switch (platform) {
    case 'darwin':
      return below(
        ['/Applications', env.HOME && join(env.HOME, 'Applications')],
        macApplications.map((name) => `${name}.app/Contents/MacOS/${name}`),
      );
    case 'win32':
      return below([env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA], windowsPrograms);
    default:
      return below((env.PATH ?? '').split(delimiter), linuxPrograms);
  }
}

/**
 * One from a snap may not touch hidden folders of the home, where ours is. Ubuntu has a small script
 * elsewhere, too, that starts it and stays when the snap is removed.
 */
function isUsable(place: string): boolean {
  try {
    const isScript = statSync(place).size < 10_000;
    return !`${place} ${isScript && readFileSync(place, 'utf8')}`.includes('/snap/bin/');
  } catch {
    return false; // nothing there, or a folder
  }
}

/**
 * The browsers whose windows the application could use, best first: the one that
 * `QUORVANDEL_BROWSER` names, else all that are installed.
 */
export function findBrowsers(): readonly string[] {
  const { QUORVANDEL_BROWSER: chosen } = process.env;
  if (chosen) return existsSync(chosen) ? [chosen] : [];
  return browserPlaces(process).filter(isUsable);
}
