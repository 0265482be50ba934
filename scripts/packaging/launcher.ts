import {
  LATEST_LINK,
  nodeName,
  POINTER_FILE,
  VERSIONS_FOLDER,
} from '@main/platform/installation/layout';

const SHELL_LAUNCHER = `#!/bin/sh
here=$(dirname "$(readlink -f "$0")")
version="$here/${VERSIONS_FOLDER}/$(cat "$here/${POINTER_FILE}")"
[ -s "$version/package.json" ] || version="$here/${LATEST_LINK}"
exec "$version/${nodeName('linux')}" "$version/out/main/index.js" "$@"
`;

/**
 * A batch file would open a console, and run whatever follows the "&" of a link. The link travels
 * in a variable, since `Run` expands anything between two percent signs.
 */
const WINDOWS_LAUNCHER = String.raw`<job><script language="JScript">
var files = new ActiveXObject('Scripting.FileSystemObject');
var shell = new ActiveXObject('WScript.Shell');
var here = files.GetParentFolderName(WScript.ScriptFullName);
var pointer = files.OpenTextFile(here + '\\${POINTER_FILE}');
var version = here + '\\${VERSIONS_FOLDER}\\' + pointer.ReadLine();
pointer.Close();
var link = WScript.Arguments.length > 0 ? WScript.Arguments(0).replace(/"/g, '%22') : '';
shell.Environment('Process').Item('LAUNCH_LINK') = link;
var command = '"' + version + '\\${nodeName('win32')}" "' + version + '\\out\\main\\index.js"';
shell.Run(link ? command + ' "%LAUNCH_LINK%"' : command, 0, false);
</script></job>
`;

/** No update replaces the launcher, so it knows nothing but the installation's layout. */
export const launcherScript = process.platform === 'win32' ? WINDOWS_LAUNCHER : SHELL_LAUNCHER;
