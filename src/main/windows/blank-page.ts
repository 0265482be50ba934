/*
 * Looks at a page one second after each load and reloads it while its initial loader is still in
 * the document. The retry count lasts for the page's life.
 */
import { logger } from '../logger';
import type { DesktopPage } from '../platform/desktop';

const CHECK_MS = 1_000;
const MAX_RETRIES = 3;
const LOADER_IS_THERE = "document.getElementById('initial-loader') !== null";

/** Reloads a development build's page that never rendered. */
export function reloadBlankPage(page: DesktopPage): void {
  let totalRetries = 0;
  let check: NodeJS.Timeout | undefined;

  const look = async () => {
    // A failed evaluation counts as not blank, so it causes no reload.
    const isBlank = !page.destroyed && (await page.evaluate(LOADER_IS_THERE).catch(() => false));
    if (!isBlank || ++totalRetries >= MAX_RETRIES) return;
    logger.warn(`[Dev] Blank page detected (attempt ${totalRetries}/${MAX_RETRIES}) — reloading`);
    await page.reload().catch(() => undefined);
  };
  page.on('loaded', () => {
    clearTimeout(check);
    if (totalRetries < MAX_RETRIES) check = setTimeout(() => void look(), CHECK_MS).unref();
  });
}
