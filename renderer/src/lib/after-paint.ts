import type { Release } from '@shared/core/release';

type Waiting = Set<() => void>;

let nextFrame: Waiting | undefined;

function requestFrame(): Waiting {
  const waiting: Waiting = new Set();
  requestAnimationFrame(() => {
    nextFrame = undefined;
    // A frame is painted before the next task.
    setTimeout(() => {
      for (const run of waiting) run();
    });
  });
  return waiting;
}

/**
 * Runs once the page has painted what has been rendered by now. All that wait for the same frame
 * run together, so that React draws what they reveal in one go.
 */
export function afterPaint(run: () => void): Release {
  nextFrame ??= requestFrame();
  const waiting = nextFrame;
  waiting.add(run);
  return () => void waiting.delete(run);
}
