import { setTimeout as wait } from 'node:timers/promises';
import type { PageStorage } from '../../desktop';
import { APP_ORIGIN } from '../../page-address';
import type { ChromiumPage } from '../pages/chromium-page';
import { QUESTION_ADDRESS } from '../pages/question-page';
import type { ChromiumWindows } from './chromium-windows';

const PAGE_PATIENCE_MS = 2000;

interface Erasure {
  /** Before anything is cleared, so that it also happens when the clearing fails. */
  schedule(): void;
  cleared(): void;
}

/** What our pages keep in the browser. They share one origin, so any of them can clear it. */
export class SharedPageStorage implements PageStorage {
  constructor(
    private readonly windows: ChromiumWindows,
    private readonly erasure: Erasure,
  ) {}

  async clear(): Promise<void> {
    this.erasure.schedule();
    const pages = this.windows.ownWindows().map(({ page }) => page);
    await (pages[0] ? this.#clearThrough(pages[0]) : this.#clearWithoutWindow());
    // This one is per window. A page that hangs must not block a sign-out.
    const cleared = Promise.allSettled(pages.map((page) => page.run(() => sessionStorage.clear())));
    await Promise.race([cleared, wait(PAGE_PATIENCE_MS, undefined, { ref: false })]);
  }

  async #clearThrough(page: ChromiumPage): Promise<void> {
    await page.clearStorage(APP_ORIGIN);
    this.erasure.cleared();
  }

  /** The browser clears only on behalf of a page, and during the start there is none yet. */
  async #clearWithoutWindow(): Promise<void> {
    const size = { width: 200, height: 100 };
    const window = this.windows.createAside({ title: '', size, bridge: true });
    try {
      await window.load({ kind: 'remote', url: QUESTION_ADDRESS });
      await this.#clearThrough(window.page);
    } finally {
      window.destroy();
    }
  }
}
