import { logger } from './logger';
import { installLogs } from './logs/install-logs';
import { installDesktop } from './platform/current';
import type { Desktop } from './platform/desktop';
import { applyUserDataPath } from './user-data-path';

/** Brings the application up on a desktop. Resolves when its first window is open, or on a quit. */
export async function startApplication(desktop: Desktop): Promise<void> {
  let closeLogs = async () => {};
  try {
    installDesktop(desktop);
    applyUserDataPath();
    const hold = await desktop.app.holdSingleInstance();
    if (hold === 'frozen' || hold === 'older') {
      const { reportOtherInstance } = await import('./windows/other-instance');
      await reportOtherInstance(desktop, hold);
    }
    if (hold !== 'held') {
      await desktop.app.quit();
      return;
    }
    closeLogs = installLogs(desktop);
    // The browser takes longest to start, so everything else loads meanwhile. Whoever opens the
    // first window learns of a failure.
    desktop.app.ready().catch(() => undefined);
    const { openApplication } = await import('./open-application');
    await openApplication(desktop, closeLogs);
  } catch (error) {
    // A quit takes away whatever the start was still waiting for, and ends the process itself.
    if (desktop.app.quitting) return;
    logger.error('[Startup] The application cannot start:', error);
    await closeLogs();
    if (desktop.app.packaged) {
      const { reportFailedStart } = await import('./windows/failed-start');
      await reportFailedStart(desktop, error);
    }
    throw error;
  }
}
