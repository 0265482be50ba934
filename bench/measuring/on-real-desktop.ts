/*
 * Lends the work a started Chromium desktop whose user data lies in a temporary folder.
 */
import { createChromiumDesktop } from '@main/platform/chromium/chromium-desktop';
import type { Desktop } from '@main/platform/desktop';
import { provideDisplay } from '../../e2e/support/display';
import { inFolder } from './in-folder';

/** Measures real windows with nothing of the application behind them. */
export const onRealDesktop = <T>(measure: (desktop: Desktop) => Promise<T>): Promise<T> =>
  inFolder(async (folder) => {
    const releaseDisplay = await provideDisplay();
    const desktop = await createChromiumDesktop({ embedded: true, args: [] });
    // Set before `ready`, so that the desktop starts with this folder.
    desktop.app.userData = folder;
    try {
      await desktop.app.ready();
      return await measure(desktop);
    } finally {
      // The desktop quits while its display still exists, and before `inFolder` deletes its files.
      await desktop.app.quit();
      await releaseDisplay();
    }
  });
