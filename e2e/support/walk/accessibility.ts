import axe from 'axe-core';
import type { Locator, Page } from 'playwright-core';

const RULES: axe.Rule[] = [
  // Chromium, which draws every window, makes such a region a tab stop by itself.
  { id: 'scrollable-region-focusable', enabled: false },
  // The activity bar shows a short form of each name, and the whole in its tooltip.
  { id: 'label-content-name-mismatch', selector: ':not(nav:has([data-coach-tour]) *)' },
];

/** Evaluated, since the page's content security policy refuses an added script. */
export const installAxe = (page: Page): Promise<unknown> =>
  page.evaluate(`${axe.source}; axe.configure(${JSON.stringify({ rules: RULES })})`);

/** The serious and critical findings of axe. */
export const barriersIn = (screen: Locator): Promise<string[]> =>
  screen.evaluate(async (root) => {
    const checker: typeof axe = Reflect.get(window, 'axe');
    const { violations } = await checker.run(
      // Toasts come and go on their own clock, and have no contrast while they fade.
      { include: root, exclude: '[data-sonner-toaster]' },
      { resultTypes: ['violations'], selectors: false },
    );
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .flatMap(({ id, nodes }) =>
        nodes.map(({ html, failureSummary }) => `${id}: ${html} ${failureSummary}`),
      );
  });
