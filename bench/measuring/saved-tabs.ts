/*
 * Writes a tab layout into the signed-in account's stored page items, through the page's own
 * `desktopApi`.
 */
import type { Page } from 'playwright-core';

interface SavedTab {
  readonly id: string;
  readonly type: string;
  readonly params?: Readonly<Record<string, string>>;
}

/** Lets the window's next load begin with these tabs, and show the first. */
export async function saveTabs(page: Page, saved: readonly SavedTab[]): Promise<void> {
  await page.evaluate(async (wanted) => {
    const name = 'quorvandel-layout';
    const items = await window.desktopApi?.getPageItems();
    const session = await window.desktopApi?.getSession();
    const account = session?.success && session.data?.userId;
    if (!items?.success || !items.data || !account) throw new Error('Nobody is signed in');
    // A tab's own fields win over these defaults, and of two tabs with the same id the later one
    // stays.
    const tabs = Object.fromEntries(
      wanted.map((tab) => [tab.id, { params: {}, title: tab.id, pinned: false, ...tab }]),
    );
    const panes = [{ id: 'main', tabs: Object.keys(tabs), activeTabId: wanted[0]?.id ?? null }];
    // Other fields of a stored layout are kept; only its tabs and panes are replaced.
    const value = JSON.stringify({ ...JSON.parse(items.data[name] ?? '{}'), tabs, panes });
    await window.desktopApi?.setPageItem({ account, name, value });
  }, saved);
}
