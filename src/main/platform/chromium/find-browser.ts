import { existsSync } from 'node:fs';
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
      return below([...(env.PATH ?? '').split(delimiter), '/snap/bin'], linuxPrograms);
  }
}

/**
 * The browser whose windows the application uses: the one that `QUORVANDEL_BROWSER` names,
 * else the first that is installed.
 */
export function findBrowser(): string | null {
  const { QUORVANDEL_BROWSER: chosen } = process.env;
  const places = chosen ? [chosen] : browserPlaces(process);
  return places.find((place) => existsSync(place)) ?? null;
}
