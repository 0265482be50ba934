/*
 * Checks `placePopover` with plain numbers, without a DOM. The tests share a window of 1000 by 800
 * and an anchor of 100 by 32, and cover the side chosen, the limits of size, and how an earlier
 * position passed as `current` holds the layer on its side.
 */
import { expect, it } from 'vitest';
import { placePopover } from './popover-position';

const viewport = { width: 1000, height: 800 };
const anchor = (left: number, top: number) => ({ left, top, width: 100, height: 32 });
const layer = { width: 300, height: 200 };

// Below: 100 + 32 + a gap of 4 = 136. Above: 800 - 700 + 4 = 104 from the lower edge. Near the
// right edge: 1000 - 300 - a margin of 8 = 692.
it.each([
  ['below the anchor', anchor(50, 100), { left: 50, top: 136 }],
  ['above it near the lower edge', anchor(50, 700), { left: 50, bottom: 104 }],
  ['further left near the right edge', anchor(880, 100), { left: 692, top: 136 }],
  ['at the edge when the anchor scrolled out above', anchor(50, -200), { top: 8 }],
  ['at the edge when the anchor scrolled out below', anchor(50, 900), { bottom: 8 }],
])('is placed %s', (_, at, expected) => {
  expect(placePopover({ anchor: at, layer, viewport })).toMatchObject(expected);
});

// With the anchor at 300, 456 are free below and 288 above; at 500 it is 256 and 488.
it('scrolls within the larger side when neither holds it', () => {
  const tall = { width: 300, height: 700 };
  expect(placePopover({ anchor: anchor(50, 300), layer: tall, viewport })).toMatchObject({
    top: 336,
    maxHeight: 456,
  });
  const low = placePopover({ anchor: anchor(50, 500), layer: tall, viewport });
  expect(low).toMatchObject({ bottom: 304, maxHeight: 488 });
});

// The limit of 200 counts, not the content's 2000, so the 256 below are enough.
it('needs no more room than its limit, and takes the width of its anchor', () => {
  const long = { width: 300, height: 2000 };
  expect(
    placePopover({
      anchor: anchor(50, 500),
      layer: long,
      viewport,
      maxHeight: 200,
      matchAnchorWidth: true,
    }),
  ).toEqual({ top: 536, left: 50, width: 100, maxHeight: 200 });
});

it('is at least as wide as its anchor, and within the window by its real width', () => {
  const place = (width: number) =>
    placePopover({
      anchor: anchor(880, 100),
      layer: { width, height: 200 },
      viewport,
      matchAnchorWidth: 'at-least',
    });
  // The content is narrower than the anchor, so 100 counts: the left edge could go up to 892, and
  // 880 stays.
  expect(place(60)).toMatchObject({ left: 880, minWidth: 100 });
  expect(place(300)).toMatchObject({ left: 692, minWidth: 100 });
});

it('keeps its height above the anchor when asked, as far as there is room', () => {
  const place = (top: number, height: number) =>
    placePopover({
      anchor: anchor(50, top),
      layer: { width: 300, height },
      viewport,
      maxHeight: 320,
      keepHeight: true,
    });
  // The content's 500 are cut to the limit of 320; the 200 in the next line stay as they are.
  expect(place(700, 500)).toMatchObject({ minHeight: 320, maxHeight: 320 });
  expect(place(700, 200)).toMatchObject({ minHeight: 200 });
  expect(place(100, 200)).not.toHaveProperty('minHeight');
});

// Below are 56 free, enough for a height of 30, so without `current` the layer would jump down.
it('stays above while its content shrinks', () => {
  const current = placePopover({ anchor: anchor(50, 700), layer, viewport });
  const small = { width: 300, height: 30 };
  expect(placePopover({ anchor: anchor(50, 700), layer: small, viewport })).toHaveProperty('top');
  expect(placePopover({ anchor: anchor(50, 700), layer: small, viewport, current })).toHaveProperty(
    'bottom',
  );
});

it('stays below while its content grows, unless less than half of that would show', () => {
  const at = anchor(50, 500);
  const current = placePopover({ anchor: at, layer, viewport });
  const grown = (height: number) =>
    placePopover({ anchor: at, layer: { width: 300, height }, viewport, current });
  // Half of 400 fits into the 256 below, but half of 700 is 350 and sends it above.
  expect(grown(400)).toMatchObject({ top: 536, maxHeight: 256 });
  expect(grown(700)).toHaveProperty('bottom');
});
