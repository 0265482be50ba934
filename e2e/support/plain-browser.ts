import { browserSwitches } from '@main/platform/chromium/browser/browser-switches';
import { findBrowsers } from '@main/platform/chromium/find-browser';
import { type Browser, chromium } from 'playwright-core';

/** The application's browser without the application, for pages that need no main process. */
export function launchPlainBrowser(): Promise<Browser> {
  const switches = browserSwitches({ folder: '', automation: false });
  return chromium.launch({
    executablePath: findBrowsers()[0],
    args: switches.filter((option) => /^--(enable-features|no-sandbox)/.test(option)),
  });
}
