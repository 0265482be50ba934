import type { Locator } from 'playwright-core';

/** The views that stand in for missing or failed content, with the sentence under each title. */
export const emptyStatesIn = (screen: Locator) =>
  screen
    .locator('[data-empty-state]')
    .filter({ visible: true })
    .evaluateAll((states) =>
      states.map((state) => ({
        title: state.querySelector('h3')?.textContent,
        hint: state.querySelector('p')?.textContent,
      })),
    );
