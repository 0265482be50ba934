import type { Locator } from 'playwright-core';

/**
 * Text that reaches past the side of its page or window. Only a box that cuts its text short, or
 * one that is meant to scroll sideways, such as a board, may hold more than it shows.
 */
export const overflowIn = (screen: Locator): Promise<string[]> =>
  screen.evaluate((root) => {
    function excessOf(text: Node): number {
      const range = document.createRange();
      range.selectNodeContents(text);
      let { left, right, width } = range.getBoundingClientRect();
      // The text of a field has no box of its own.
      if (width === 0) return 0;
      let excess = 0;
      for (let box = text.parentElement; box && box !== document.body; box = box.parentElement) {
        const { overflowX } = getComputedStyle(box);
        if (overflowX === 'visible') continue;
        const frame = box.getBoundingClientRect();
        // The style can't tell: a box that scrolls up and down is computed to scroll sideways too.
        if (overflowX === 'auto' && !/overflow-(x-)?auto/.test(box.className)) {
          excess = Math.max(excess, frame.left - left, right - frame.right);
        }
        left = Math.min(Math.max(left, frame.left), frame.right);
        right = Math.max(Math.min(right, frame.right), frame.left);
      }
      return Math.max(excess, -left, right - innerWidth);
    }

    const findings: string[] = [];
    const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    for (let text = texts.nextNode(); text; text = texts.nextNode()) {
      const excess = text.parentElement?.checkVisibility() ? excessOf(text) : 0;
      if (excess > 1) findings.push(`overflow by ${Math.round(excess)} px: ${text.textContent}`);
    }
    return findings;
  });
