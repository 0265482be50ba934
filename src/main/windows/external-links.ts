/*
 * Decides for each navigation request of a guarded page whether the page may follow it. Our window
 * and sign-in pages may load in place; an acceptable outside address is handed to the system
 * instead, and what remains is only logged.
 */
import type { Release } from '@shared/core/release';
import { logger } from '../logger';
import { desktop } from '../platform/current';
import type { DesktopPage, NavigationRequest } from '../platform/desktop';
import { isSafeExternalUrl, loggedAddress } from '../platform/external-address';
import { isAppPageAddress } from '../platform/page-address';

const isOwnPage = (url: string) =>
  isAppPageAddress(url, 'window') || isAppPageAddress(url, 'sign-in');

function decide({ url, kind }: NavigationRequest): boolean {
  // A request for a new window is refused even for one of our own pages.
  if (kind !== 'new-window' && isOwnPage(url)) return true;
  if (isSafeExternalUrl(url)) {
    // Not awaited, because the guard needs its answer at once. A failure is only logged, and the
    // navigation stays refused either way.
    desktop()
      .outside.openAddress(url)
      .catch((error: unknown) =>
        logger.warn('[WindowOpenHandler] No program opened a link:', error),
      );
  } else if (kind === 'new-window') {
    logger.warn('[WindowOpenHandler] Blocked unsafe external URL:', loggedAddress(url));
  } else {
    logger.warn('[NavGuard] Blocked unsafe navigation URL:', loggedAddress(url));
  }
  return false;
}

/** Keeps one of our pages on our pages; links to elsewhere open in the user's browser. */
export const guardAppPage = (page: DesktopPage): Release => page.guardNavigation(decide);
