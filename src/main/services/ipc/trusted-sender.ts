import type { RequestSender } from '../../platform/desktop';
import { isAppPageAddress } from '../../platform/page-address';

/** Is it the application's own page that asks, itself and not something inside it? */
export const isTrustedSender = ({ window, mainFrame, frameUrl }: RequestSender): boolean =>
  window !== null && !window.destroyed && mainFrame && isAppPageAddress(frameUrl, 'window');
