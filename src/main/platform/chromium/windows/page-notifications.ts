/*
 * Shows notifications and the badge by running scripts in the application's own pages, so without
 * an open window of ours a notification is dropped silently.
 */
import type { NotificationOptions, Notifications } from '../../desktop';
import { notify, showBadge } from '../page-scripts/notification';
import type { ChromiumPage } from '../pages/chromium-page';
import type { ChromiumWindows } from './chromium-windows';

const APP_ICON = '/renderer/icon.png';

/** The operating system's notifications, shown by way of one of our pages. */
export class PageNotifications implements Notifications {
  constructor(private readonly windows: ChromiumWindows) {}

  get supported(): boolean {
    return this.#pages().length > 0;
  }

  show({ title, body, silent = false, onClick }: NotificationOptions): void {
    // One page is enough, or the same notification would appear once per window.
    const [page] = this.#pages();
    page
      ?.run(notify, { title, body, silent, icon: APP_ICON })
      .then((clicked) => clicked === true && onClick?.())
      // The page closed before anybody clicked.
      .catch(() => undefined);
  }

  setBadge(count: number): void {
    // The dock has a single label for the application, so the browser sets it once; elsewhere each
    // page is given the count, and a page that fails is skipped.
    if (process.platform === 'darwin') {
      const badgeLabel = count > 0 ? String(count) : '';
      this.windows.browser.attempt('Browser.setDockTile', { badgeLabel });
      return;
    }
    for (const page of this.#pages()) page.run(showBadge, count).catch(() => undefined);
  }

  #pages(): ChromiumPage[] {
    return this.windows.ownWindows().map(({ page }) => page);
  }
}
