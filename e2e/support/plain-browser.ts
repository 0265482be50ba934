import { browserSwitches } from '@main/platform/chromium/browser/browser-switches';
import { findBrowser } from '@main/platform/chromium/find-browser';
import { type Browser, chromium } from 'playwright-core';

/** The application's browser without the application, for pages that need no main process. */
export function launchPlainBrowser(): Promise<Browser> {
  const switches = browserSwitches({ folder: '', automation: false });
  return chromium.launch({
    executablePath: findBrowser() ?? undefined,
    args: switches.filter((option) => /^--(enable-features|no-sandbox)/.test(option)),
  });
}
