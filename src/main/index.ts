import { startApplication } from './application';
import { createChromiumDesktop } from './platform/chromium/chromium-desktop';

await startApplication(await createChromiumDesktop());
