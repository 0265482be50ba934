import { limitHeapGrowth } from './limit-heap-growth';
import { installLogs } from './logs/install-logs';
import { installDesktop } from './platform/current';
import type { Desktop } from './platform/desktop';
import { applyUserDataPath } from './user-data-path';

/** Brings the application up on a desktop. Resolves when its first window is open. */
export async function startApplication(desktop: Desktop): Promise<void> {
  limitHeapGrowth();
  installDesktop(desktop);
  applyUserDataPath();
  if (!(await desktop.app.holdSingleInstance())) {
    await desktop.app.quit();
    return;
  }
  const closeLogs = installLogs(desktop);
  // The browser takes longest to start, so everything else loads meanwhile. Whoever opens the first
  // window learns of a failure.
  desktop.app.ready().catch(() => undefined);
  const { openApplication } = await import('./open-application');
  await openApplication(desktop, closeLogs);
}
