/*
 * Shows an error through a program of the operating system, chosen by platform. `alertPrograms`
 * lists the candidates in order of preference, and `runDialog` stops at the first that works.
 */
import { type DialogProgram, runDialog } from './dialog-program';

const MAC_SCRIPT = `on run {heading, detail}
  activate
  display alert heading message detail as critical
end run`;

/**
 * The form serves only as a topmost owner, which keeps the box above other windows.
 */
const WINDOWS_SCRIPT = `Add-Type -AssemblyName System.Windows.Forms
$owner = New-Object Windows.Forms.Form -Property @{ TopMost = $true }
[void][Windows.Forms.MessageBox]::Show($owner, $env:ALERT_DETAIL, $env:ALERT_HEADING, 'OK', 'Error')`;

function alertPrograms(heading: string, detail: string): DialogProgram[] {
  // The `--` ends the options, so a heading that starts with a dash is still taken as text.
  if (process.platform === 'darwin')
    return [{ program: 'osascript', args: ['-e', MAC_SCRIPT, '--', heading, detail] }];
  if (process.platform === 'win32') {
    const env = { ALERT_HEADING: heading, ALERT_DETAIL: detail };
    const args = ['-NoProfile', '-STA', '-Command', WINDOWS_SCRIPT];
    return [{ program: 'powershell.exe', args, env }];
  }
  // Many desktops show no title.
  const text = `${heading}\n\n${detail}`;
  return [
    { program: 'zenity', args: ['--error', '--no-markup', '--width=400', `--text=${text}`] },
    { program: 'kdialog', args: ['--error', text] },
    { program: 'notify-send', args: ['--urgency=critical', '--', heading, detail] },
  ];
}

/** A message that needs none of the application's own windows. */
export async function showAlert(heading: string, detail: string): Promise<void> {
  // The result is dropped: the promise also resolves when no program could show anything.
  await runDialog(alertPrograms(heading, detail));
}
