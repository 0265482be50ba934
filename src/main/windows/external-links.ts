import { desktop } from '../platform/current';
import type { DesktopPage, NavigationRequest, Release } from '../platform/desktop';
import { isAppPageAddress } from '../platform/page-address';
import { logger } from '../services/logger';

const EXTERNAL_SCHEMES = new Set(['http:', 'https:', 'mailto:']);

/** Our pages and cached media have hosts of their own, which no other program can reach. */
export function isSafeExternalUrl(url: string): boolean {
  if (!URL.canParse(url)) return false;
  const { protocol, hostname } = new URL(url);
  return EXTERNAL_SCHEMES.has(protocol) && !hostname.endsWith('.localhost');
}

const isOwnPage = (url: string) =>
  isAppPageAddress(url, 'window') || isAppPageAddress(url, 'sign-in');

function decide({ url, kind }: NavigationRequest): boolean {
  if (kind !== 'new-window' && isOwnPage(url)) return true;
  if (isSafeExternalUrl(url)) {
    // Where the user has no browser for it, there is nothing to tell.
    desktop()
      .outside.openAddress(url)
      .catch(() => undefined);
  } else if (kind === 'new-window') {
    logger.warn('[WindowOpenHandler] Blocked unsafe external URL:', url);
  } else {
    logger.warn('[NavGuard] Blocked unsafe navigation URL:', url);
  }
  return false;
}

/** Keeps one of our pages on our pages; links to elsewhere open in the user's browser. */
export const guardAppPage = (page: DesktopPage): Release => page.guardNavigation(decide);
