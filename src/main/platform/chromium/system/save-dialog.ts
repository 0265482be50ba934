/*
 * Turns a question about where to save into command lines for the platform's dialog programs, and
 * what they print into an answer. There is one candidate on macOS and on Windows; elsewhere zenity
 * comes before kdialog. Texts from the question travel as arguments or environment variables, not
 * inside a script's source, so quotes or $( ) in a title are not run as code.
 */
import { basename, dirname, extname } from 'node:path';
import type { FileFilter } from '../../desktop';
import { type DialogProgram, runDialog } from './dialog-program';

export interface SaveQuestion {
  /** Empty for the system's own. */
  readonly title: string;
  /** Absolute. */
  readonly path: string;
  readonly filters: readonly FileFilter[];
}

/**
 * Error -128 is AppleScript's sign that the user cancelled. Caught, it yields empty text, which
 * askWhereToSave turns into a null path; other errors still fail the script.
 */
const MAC_SCRIPT = `on run {heading, fileName, folderPath}
  activate
  try
    POSIX path of (choose file name with prompt heading default name fileName default location (POSIX file folderPath))
  on error number -128
    ""
  end try
end run`;

/**
 * The output is set to UTF-8 so that a path with other than ASCII letters survives the pipe.
 */
const WINDOWS_SCRIPT = `$ErrorActionPreference = 'Stop'
[Console]::OutputEncoding = New-Object Text.UTF8Encoding $false
Add-Type -AssemblyName System.Windows.Forms
$dialog = New-Object Windows.Forms.SaveFileDialog -Property @{ Title = $env:SAVE_TITLE; FileName = $env:SAVE_NAME; InitialDirectory = $env:SAVE_FOLDER; Filter = $env:SAVE_FILTER; DefaultExt = $env:SAVE_ENDING }
$owner = New-Object Windows.Forms.Form -Property @{ TopMost = $true }
if ($dialog.ShowDialog($owner) -eq 'OK') { $dialog.FileName }`;

/**
 * A lone * stays as it is, since the glob *.* would miss names without a dot.
 */
const patterns = ({ extensions }: FileFilter) =>
  extensions.map((extension) => (extension === '*' ? '*' : `*.${extension}`));

function dialogPrograms({ title, path, filters }: SaveQuestion): DialogProgram[] {
  const [name, folder] = [basename(path), dirname(path)];
  if (process.platform === 'darwin')
    return [{ program: 'osascript', args: ['-e', MAC_SCRIPT, '--', title, name, folder] }];
  if (process.platform === 'win32') {
    // Names and patterns alternate: PNG and JPEG filters give "PNG|*.png|JPEG|*.jpg;*.jpeg".
    const filter = filters.map((each) => `${each.name}|${patterns(each).join(';')}`).join('|');
    const env = {
      SAVE_TITLE: title,
      SAVE_NAME: name,
      SAVE_FOLDER: folder,
      SAVE_FILTER: filter,
      SAVE_ENDING: extname(name),
    };
    // Windows Forms dialogs need a single-threaded apartment, hence -STA.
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
  const printed = await runDialog(dialogPrograms(question));
  return printed === null ? null : { path: printed || null };
}
