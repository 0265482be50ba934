import type { Release } from '@shared/core/release';

/** Runs in the frame after the next, when what has been rendered by now is on screen. */
export function afterPaint(run: () => void): Release {
  let frame = requestAnimationFrame(() => {
    frame = requestAnimationFrame(run);
  });
  return () => cancelAnimationFrame(frame);
}
