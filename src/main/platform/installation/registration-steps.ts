/*
 * Builds the list of steps that gives one user a menu entry, an icon and an address scheme, and
 * changes nothing itself. `registrationSteps` picks the builder for the platform, which returns
 * plain data: files to write or copy and programs to run, in the order in which `register` in
 * `settle-in.ts` performs them. That caller stores the list as JSON and skips the work while it is
 * unchanged, so a changed step here makes an installation register again at its next start.
 */
import { posix, win32 } from 'node:path';
import { launchCommand } from './layout';

/** An installation, as the system should know it. */
export interface Registrant {
  /** Also the address scheme and the window class. */
  readonly flavorId: string;
  readonly appName: string;
  readonly launcher: string;
  readonly icon: string;
}

export type RegistrationStep =
  | { readonly write: string; readonly text: string }
  | { readonly copy: string; readonly to: string }
  | { readonly run: string; readonly args: readonly string[] };

interface Account {
  readonly home: string;
  readonly env: Readonly<Record<string, string | undefined>>;
}

/** What gives the application its menu entry, icon and address scheme, for this user only. */
export function registrationSteps(
  platform: NodeJS.Platform,
  app: Registrant,
  account: Account,
): readonly RegistrationStep[] {
  if (platform === 'win32') return windowsSteps(app);
  return platform === 'darwin' ? macSteps(app, account) : linuxSteps(app, account);
}

function linuxSteps(app: Registrant, { home, env }: Account): RegistrationStep[] {
  // `||` rather than `??`, so that an empty XDG_DATA_HOME falls back to the home folder too.
  const data = env.XDG_DATA_HOME || posix.join(home, '.local/share');
  const icon = posix.join(data, 'icons/hicolor/512x512/apps', `${app.flavorId}.png`);
  const entry = `${app.flavorId}.desktop`;
  const scheme = `x-scheme-handler/${app.flavorId}`;
  const lines = [
    '[Desktop Entry]',
    'Type=Application',
    `Name=${app.appName}`,
    `Exec=${entryValue(execArgument(app.launcher))} %u`,
    `Icon=${entryValue(icon)}`,
    'Categories=Office;',
    `MimeType=${scheme};`,
    `StartupWMClass=${app.flavorId}`,
  ];
  return [
    { copy: app.icon, to: icon },
    { write: posix.join(data, 'applications', entry), text: `${lines.join('\n')}\n` },
    { run: 'xdg-mime', args: ['default', entry, scheme] },
  ];
}

/** Quoted only where it has to be: the plainest `xdg-open` doesn't understand quotes. */
const execArgument = (path: string) =>
  /^[\p{L}\p{N}_./+-]+$/u.test(path)
    ? path
    : `"${path.replace(/["`$\\]/g, '\\$&').replaceAll('%', '%%')}"`;

/**
 * Applied after the quoting in `execArgument`, because a reader of the entry undoes these escapes
 * first: `$x` becomes `\$x` there and `\\$x` here. An escaped newline can't begin another key.
 */
const entryValue = (text: string) => text.replaceAll('\\', '\\\\').replaceAll('\n', '\\n');

function windowsSteps({ flavorId, appName, launcher, icon }: Registrant): RegistrationStep[] {
  const [host] = launchCommand(launcher, 'win32');
  const key = `HKCU\\Software\\Classes\\${flavorId}`;
  const add = (...args: string[]) => ({ run: 'reg.exe', args: ['add', ...args, '/f'] });
  // PowerShell also takes curly quotes for the end of a single-quoted string, and reads a doubled
  // quote as the character itself: `Zoë's` becomes `'Zoë''s'`.
  const literal = (text: string) => `'${text.replace(/['‘’‚‛]/g, '$&$&')}'`;
  const shortcut = [
    `$path = Join-Path ([Environment]::GetFolderPath('Programs')) ${literal(`${appName}.lnk`)}`,
    '$link = (New-Object -ComObject WScript.Shell).CreateShortcut($path)',
    `$link.TargetPath = ${literal(host)}`,
    `$link.Arguments = ${literal(`"${launcher}"`)}`,
    `$link.WorkingDirectory = ${literal(win32.dirname(launcher))}`,
    `$link.IconLocation = ${literal(icon)}`,
    '$link.Save()',
  ];
  return [
    add(key, '/ve', '/d', `URL:${appName}`),
    add(key, '/v', 'URL Protocol', '/d', ''),
    add(`${key}\\DefaultIcon`, '/ve', '/d', icon),
    add(`${key}\\shell\\open\\command`, '/ve', '/d', `"${host}" "${launcher}" "%1"`),
    { run: 'powershell.exe', args: ['-NoProfile', '-Command', shortcut.join('; ')] },
  ];
}

const LAUNCH_SERVICES =
  '/System/Library/Frameworks/CoreServices.framework/Frameworks/LaunchServices.framework';

/** macOS hands a link over as an event, which a script applet can receive and the launcher can't. */
function macSteps(app: Registrant, { home }: Account): RegistrationStep[] {
  const bundle = posix.join(home, 'Applications', `${app.appName}.app`);
  // Two layers of quoting: the backslashes added here serve the AppleScript string, and `quoted
  // form of` quotes the path for the shell when the applet runs.
  const launch = `do shell script quoted form of "${app.launcher.replace(/["\\]/g, '\\$&')}"`;
  // `do shell script` waits as long as the command holds its output open, so the output is
  // discarded and the command runs in the background.
  const detached = '" >/dev/null 2>&1 &"';
  const script = [
    'on run',
    `${launch} & ${detached}`,
    'end run',
    'on open location theLink',
    `${launch} & " " & quoted form of theLink & ${detached}`,
    'end open location',
  ];
  const describe = (key: string, value: unknown) => ({
    run: '/usr/bin/plutil',
    args: ['-replace', key, '-json', JSON.stringify(value), `${bundle}/Contents/Info.plist`],
  });
  // `osacompile` creates the bundle, so the icon and the property list come after it. Signing
  // follows them, because a later change would break the signature, and Launch Services then reads
  // the finished bundle.
  return [
    { run: '/bin/mkdir', args: ['-p', posix.dirname(bundle)] },
    { run: '/usr/bin/osacompile', args: ['-o', bundle, ...script.flatMap((line) => ['-e', line])] },
    { copy: app.icon, to: `${bundle}/Contents/Resources/applet.icns` },
    describe('CFBundleIdentifier', `app.${app.flavorId}.desktop`),
    describe('CFBundleURLTypes', [{ CFBundleURLSchemes: [app.flavorId] }]),
    { run: '/usr/bin/codesign', args: ['--force', '--sign', '-', bundle] },
    { run: `${LAUNCH_SERVICES}/Support/lsregister`, args: ['-f', bundle] },
  ];
}
