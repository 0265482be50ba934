import type { Page } from 'playwright-core';
import { expect, vi } from 'vitest';
import { RequestRouter } from '../../../src/main/platform/request-router';

/** The light of a recording pulses as well. */
const LOADING =
  '[data-loading], [role="status"].animate-spin, .animate-pulse:not(.bg-danger), [aria-busy="true"]';
const REST_WAIT_MS = 90_000;

const requests = vi.spyOn(RequestRouter.prototype, 'dispatch');

/** What shows that it is loading or still moves, two frames from now. */
const unrestIn = (page: Page) =>
  page.evaluate(async (loading) => {
    await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
    const isInView = (sign: Element) => {
      const { top, bottom } = sign.getBoundingClientRect();
      return sign.checkVisibility() && bottom > 0 && top < innerHeight;
    };
    // Out of view, a picture waits until it is scrolled to. The status bar tells of the sync.
    const signs = [...document.querySelectorAll(`:is(main, aside) :is(${loading})`)];
    const fading = document.getAnimations().filter((each) => each instanceof CSSTransition);
    return [
      ...signs.filter(isInView).map(({ outerHTML }) => outerHTML),
      ...fading.map(({ transitionProperty }) => transitionProperty),
    ];
  }, LOADING);

/** Waits until nothing loads, and frames have passed in which the page asked for nothing. */
export async function comeToRest(page: Page): Promise<void> {
  const unrest = async () => {
    const { calls, settledResults } = requests.mock;
    const known = calls.length;
    const open = calls.filter((_, index) => settledResults[index]?.type === 'incomplete');
    const signs = await unrestIn(page);
    return [...[...open, ...calls.slice(known)].map(([, channel]) => channel), ...signs];
  };
  await vi.waitFor(async () => expect(await unrest(), 'still under way').toEqual([]), REST_WAIT_MS);
  requests.mockClear();
}
