import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createChromiumDesktop } from '@main/platform/chromium/chromium-desktop';
import type { Desktop } from '@main/platform/desktop';
import { provideDisplay } from '../../e2e/support/display';

/** Measures real windows with nothing of the application behind them. */
export async function onRealDesktop<T>(measure: (desktop: Desktop) => Promise<T>): Promise<T> {
  const releaseDisplay = await provideDisplay();
  const folder = mkdtempSync(join(tmpdir(), 'bench-'));
  const desktop = await createChromiumDesktop({ embedded: true, args: [] });
  desktop.app.userData = folder;
  try {
    await desktop.app.ready();
    return await measure(desktop);
  } finally {
    await desktop.app.quit();
    await releaseDisplay();
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  }
}
