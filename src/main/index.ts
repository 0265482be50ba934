import { startApplication } from './application';
import { logger } from './logger';
import { relayConsoleErrors } from './logs/console-capture';
import { createChromiumDesktop } from './platform/chromium/chromium-desktop';

relayConsoleErrors();
// A promise that nobody waited for must not take a trainer's windows with it.
process.on('unhandledRejection', (reason) =>
  logger.error('[MainError] Unhandled rejection:', reason),
);

await startApplication(await createChromiumDesktop());
