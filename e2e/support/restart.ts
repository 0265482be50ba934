import { dirname } from 'node:path';
import type { Page } from 'playwright-core';
import { onTestFinished, vi } from 'vitest';
import type { Desktop } from '../../src/main/platform/desktop';
import { isAppPageAddress } from '../../src/main/platform/page-address';
import { connectToWindows } from './connect-to-windows';
import { followLog } from './evidence';

/**
 * Restarts the application for the rest of the test, and returns its main window. The modules are
 * fresh, so only the folder and the keyring carry anything over.
 */
export async function restart(running: Desktop): Promise<Page> {
  const appData = dirname(running.app.userData);
  await running.app.quit();
  vi.resetModules();
  const { setLogSink } = await import('../../src/main/logger');
  setLogSink(followLog);
  const { createChromiumDesktop } = await import(
    '../../src/main/platform/chromium/chromium-desktop'
  );
  const { startApplication } = await import('../../src/main/application');
  const desktop = await createChromiumDesktop({ embedded: true, args: [], appData });
  await startApplication(desktop);
  onTestFinished(() => desktop.app.quit());
  const { browser, context } = await connectToWindows(desktop.app.userData);
  onTestFinished(() => browser.close());
  const page = await vi.waitUntil(
    () => context.pages().find((each) => isAppPageAddress(each.url(), 'window')),
    30_000,
  );
  await page.getByRole('main').waitFor();
  return page;
}
