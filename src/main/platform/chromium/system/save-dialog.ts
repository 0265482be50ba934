import { execFile } from 'node:child_process';
import { basename, dirname } from 'node:path';
import { promisify } from 'node:util';
import { asRecord } from '@shared/core/guards';
import type { FileFilter } from '../../desktop';

export interface SaveQuestion {
  /** Empty for the system's own. */
  readonly title: string;
  /** Absolute. */
  readonly path: string;
  readonly filters: readonly FileFilter[];
}

/** Texts travel as arguments or in the environment, never inside a script. */
interface DialogProgram {
  readonly program: string;
  readonly args: readonly string[];
  readonly env?: Readonly<Record<string, string>>;
}

const MAC_SCRIPT = `on run {heading, fileName, folderPath}
  activate
  try
    POSIX path of (choose file name with prompt heading default name fileName default location (POSIX file folderPath))
  on error number -128
    ""
  end try
end run`;

const WINDOWS_SCRIPT = `$ErrorActionPreference = 'Stop'
[Console]::OutputEncoding = New-Object Text.UTF8Encoding $false
Add-Type -AssemblyName System.Windows.Forms
$dialog = New-Object Windows.Forms.SaveFileDialog -Property @{ Title = $env:SAVE_TITLE; FileName = $env:SAVE_NAME; InitialDirectory = $env:SAVE_FOLDER; Filter = $env:SAVE_FILTER }
$owner = New-Object Windows.Forms.Form -Property @{ TopMost = $true }
if ($dialog.ShowDialog($owner) -eq 'OK') { $dialog.FileName }`;

const patterns = ({ extensions }: FileFilter) =>
  extensions.map((extension) => (extension === '*' ? '*' : `*.${extension}`));

function dialogPrograms({ title, path, filters }: SaveQuestion): DialogProgram[] {
  const [name, folder] = [basename(path), dirname(path)];
  if (process.platform === 'darwin')
    return [{ program: 'osascript', args: ['-e', MAC_SCRIPT, '--', title, name, folder] }];
  if (process.platform === 'win32') {
    const filter = filters.map((each) => `${each.name}|${patterns(each).join(';')}`).join('|');
    const env = { SAVE_TITLE: title, SAVE_NAME: name, SAVE_FOLDER: folder, SAVE_FILTER: filter };
    const args = ['-NoProfile', '-STA', '-Command', WINDOWS_SCRIPT];
    return [{ program: 'powershell.exe', args, env }];
  }
  const heading = title ? [`--title=${title}`] : [];
  const gnome = filters.map((each) => `--file-filter=${each.name} | ${patterns(each).join(' ')}`);
  const kde = filters.map((each) => `${each.name} (${patterns(each).join(' ')})`).join('|');
  const save = ['--file-selection', '--save', '--confirm-overwrite', `--filename=${path}`];
  return [
    { program: 'zenity', args: [...save, ...heading, ...gnome] },
    { program: 'kdialog', args: [...heading, '--getsavefilename', path, kde] },
  ];
}

/**
 * Asks in the system's own save dialog, which unlike the browser's takes a title, filters and a
 * folder. `path` is null when the user cancels; the whole result is null when there is no dialog.
 */
export async function askWhereToSave(
  question: SaveQuestion,
): Promise<{ readonly path: string | null } | null> {
  for (const { program, args, env } of dialogPrograms(question)) {
    try {
      const options = { env: { ...process.env, ...env }, windowsHide: true };
      const { stdout } = await promisify(execFile)(program, [...args], options);
      return { path: stdout.replace(/\r?\n$/, '') || null };
    } catch (error) {
      // The Linux programs report a cancel with status 1; anything else means "can't ask".
      if (process.platform === 'linux' && asRecord(error).code === 1) return { path: null };
    }
  }
  return null;
}
