import { setTimeout as pause } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

/**
 * Filling and parsing a fixture leaves rows behind that the application never holds. Their memory
 * is given back in the background, and until that is done every collection waits for it.
 */
export async function settleHeap(): Promise<void> {
  setFlagsFromString('--expose-gc');
  for (let round = 0; round < 2; round += 1) {
    runInNewContext('gc()');
    await pause(1000);
  }
}
