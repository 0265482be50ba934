import { getHeapStatistics, setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import type { Release } from '@shared/core/release';
import type { PageRequests } from './platform/desktop';

/**
 * Longer than the pauses between typed letters and between a screen's requests, shorter than anybody
 * looks at a screen before opening the next.
 */
const REST_MS = 400;
/** Less is not worth the pause, which grows with what stays in use. */
const WORTH_COLLECTING = 12 * 2 ** 20;

const heapInUse = () => getHeapStatistics().used_heap_size;

/**
 * Collects what large reports have left once the windows are at rest. Otherwise the engine does it
 * in the middle of whatever comes next, and that screen waits for it.
 */
export function collectAtRest(requests: PageRequests): Release {
  setFlagsFromString('--expose-gc');
  const collect: () => void = runInNewContext('gc');
  let kept = heapInUse();
  const rest = setTimeout(() => {
    // In the middle of a long report it would only delay the reply, which sets the timer again.
    if (requests.areWaiting) return;
    kept = Math.min(kept, heapInUse());
    if (heapInUse() - kept < WORTH_COLLECTING) return;
    collect();
    kept = heapInUse();
  }, REST_MS).unref();
  const release = requests.onAskedOrReplied(() => rest.refresh());
  return () => {
    release();
    clearTimeout(rest);
  };
}
