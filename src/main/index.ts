import { startApplication } from './application';
import { followProxySettings } from './follow-proxy-settings';
import { keepCompiledCode } from './keep-compiled-code';
import { logger } from './logger';
import { relayConsoleErrors } from './logs/console-capture';
import { createChromiumDesktop } from './platform/chromium/chromium-desktop';

relayConsoleErrors();
followProxySettings(process.env);
// An unhandled rejection must not close a trainer's windows.
process.on('unhandledRejection', (reason) =>
  logger.error('[MainError] Unhandled rejection:', reason),
);

const desktop = await createChromiumDesktop();
if (desktop.app.packaged) {
  // Left to Node.js, this signal opens a debugger to every user of the machine.
  process.on('SIGUSR1', () => {});
  keepCompiledCode(desktop.app.paths.root);
}

// It has said why: Node.js would say it once more, amid lines of its own.
await startApplication(desktop).catch(() => process.exit(1));
