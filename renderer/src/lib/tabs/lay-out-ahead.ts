/**
 * Computes the layout of a page that is drawn ahead, which otherwise happens when it is shown. React
 * hides such a page with `display: none`, for which the browser keeps no layout; without that the
 * page is hidden like those of the other tabs.
 */
export function layOutAhead(tabId: string): void {
  const panel = document.querySelector(`[aria-labelledby="${CSS.escape(`tab:${tabId}`)}"]`);
  const page = panel?.closest<HTMLElement>('[data-keeps-layout]');
  if (!page) return;
  const layOut = () => {
    page.style.removeProperty('display');
    // The browser lays out a hidden page only for somebody who measures it.
    panel?.firstElementChild?.getBoundingClientRect();
  };
  layOut();
  // React hides the page anew whenever late data change it, until it is shown.
  const hiding = new MutationObserver(() => (page.hidden ? layOut() : hiding.disconnect()));
  hiding.observe(page, { attributeFilter: ['style'] });
}
