import { startApplication } from './application';
import { relayConsoleErrors } from './logs/console-capture';
import { createChromiumDesktop } from './platform/chromium/chromium-desktop';
import { logger } from './services/logger';

relayConsoleErrors();
// A promise that nobody waited for must not take a trainer's windows with it.
process.on('unhandledRejection', (reason) =>
  logger.error('[MainError] Unhandled rejection:', reason),
);

await startApplication(await createChromiumDesktop());
