/*
 * Passes the page's performance batches to the main process after validation and adds a heap
 * reading to some of them. Readings start only after `desktopPerformanceGetEnabled` has been
 * answered with `true`.
 */
import type { DesktopApi } from '@shared/bridge/bridge-members';
import { validateRendererPerformanceBatch } from '@shared/bridge/renderer-batch';
import type { BridgeShell } from './shell';

const HEAP_READING_INTERVAL_MS = 15_000;

type PerformanceMembers = Pick<
  DesktopApi,
  'desktopPerformanceGetEnabled' | 'desktopPerformanceSignal'
>;

/** Checks what a page measured, and adds the one figure that a page can't be trusted with. */
export function createPerformanceMembers(shell: BridgeShell): PerformanceMembers {
  let enabled = false;
  // Lets the first reading through at any time; from 0, a heartbeat at 4,000 ms would get none.
  let lastReading = Number.NEGATIVE_INFINITY;

  const readHeap = () => {
    const now = performance.now();
    if (!enabled || now - lastReading < HEAP_READING_INTERVAL_MS) return null;
    // Set before the reading, so a failed one also uses up the interval: after 20,000 ms the next
    // try is at 35,000.
    lastReading = now;
    try {
      return shell.heap();
    } catch {
      return null;
    }
  };

  return {
    async desktopPerformanceGetEnabled() {
      enabled = (await shell.invoke('performance:get-enabled', [])) === true;
      return enabled;
    },

    desktopPerformanceSignal(batch) {
      // `heap` comes after the spread, so it overwrites whatever the page put there.
      const checked = validateRendererPerformanceBatch({ ...batch, heap: undefined });
      if (!checked) return;
      const heap = checked.heartbeat ? readHeap() : null;
      shell.send('performance:signal', [
        heap ? validateRendererPerformanceBatch({ ...checked, heap }) : checked,
      ]);
    },
  };
}
