import type { DesktopWindow, RequestSender } from '../../platform/desktop';
import { type AppPage, isAppPageAddress } from '../../platform/page-address';

export interface OwnPage extends RequestSender {
  readonly window: DesktopWindow;
}

/** The request must come from the main frame of a page whose window is still open. */
const isPage =
  (page: AppPage) =>
  (sender: RequestSender): sender is OwnPage =>
    sender.window?.destroyed === false &&
    sender.mainFrame &&
    isAppPageAddress(sender.frameUrl, page);

export const isTrustedSender = isPage('window');
export const isSignInSender = isPage('sign-in');
