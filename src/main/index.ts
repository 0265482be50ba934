import { startApplication } from './application';
import { logger } from './logger';
import { relayConsoleErrors } from './logs/console-capture';
import { createChromiumDesktop } from './platform/chromium/chromium-desktop';

relayConsoleErrors();
// An unhandled rejection must not close a trainer's windows.
process.on('unhandledRejection', (reason) =>
  logger.error('[MainError] Unhandled rejection:', reason),
);

const desktop = await createChromiumDesktop();
// Left to Node.js, this signal opens a debugger to every user of the machine.
if (desktop.app.packaged) process.on('SIGUSR1', () => {});

await startApplication(desktop);
