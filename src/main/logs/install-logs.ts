/*
 * Opens the log files under the user data folder, feeds them from the console and binds a shortcut
 * that shows the folder.
 */
import { join } from 'node:path';
import { logger } from '../logger';
import type { Desktop } from '../platform/desktop';
import { BoundedFileLog } from './bounded-file-log';
import { installConsoleTee } from './console-capture';

function openFileLog(folder: string): BoundedFileLog | null {
  try {
    return new BoundedFileLog(folder);
  } catch (error) {
    logger.warn('[Startup] There will be no log files:', error);
    // Without files the console is still captured in the ring buffer.
    return null;
  }
}

/** Writes the application's log to files. The returned function flushes and stops it. */
export function installLogs(desktop: Desktop): () => Promise<void> {
  const folder = join(desktop.app.userData, 'logs');
  const file = openFileLog(folder);
  const releaseConsole = installConsoleTee(file);
  const releaseKeys = desktop.registerAccelerator('CommandOrControl+Shift+L', () => {
    desktop.outside
      .openFolder(folder)
      .catch((error) => logger.warn('[Startup] The logs folder could not be opened:', error));
  });
  return async () => {
    releaseKeys();
    // Before the file closes, so that later console lines no longer reach it.
    releaseConsole();
    await file?.close();
  };
}
