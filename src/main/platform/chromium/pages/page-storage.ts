import type { PageStorage } from '../../desktop';
import { APP_ORIGIN } from '../../page-address';
import type { ChromiumWindows } from '../windows/chromium-windows';

/** What our pages keep in the browser. They share one origin, so any of them can clear it. */
export class SharedPageStorage implements PageStorage {
  constructor(private readonly windows: ChromiumWindows) {}

  async clear(): Promise<void> {
    const pages = this.windows.ownWindows().map(({ page }) => page);
    const [page] = pages;
    if (!page) throw new Error('No page is open whose storage could be cleared');
    await page.clearStorage(APP_ORIGIN);
    // This one belongs to each window by itself.
    await Promise.allSettled(pages.map((each) => each.run(() => sessionStorage.clear())));
  }
}
