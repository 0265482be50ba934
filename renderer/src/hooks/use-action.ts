import { useRef, useState } from 'react';
import { showErrorToast } from '@/lib/feedback';
import { ignoreQuickPress } from '@/lib/input/double-click';

/** Runs one user action at a time, and once for a double click. A failure becomes a toast. */
export function useAction(onError: (error: unknown) => void = showErrorToast) {
  const [isBusy, setBusy] = useState(false);
  const isRunning = useRef(false);

  async function run(action: () => Promise<unknown>): Promise<void> {
    if (isRunning.current) return;
    ignoreQuickPress();
    isRunning.current = true;
    setBusy(true);
    try {
      await action();
    } catch (error) {
      onError(error);
    } finally {
      isRunning.current = false;
      setBusy(false);
    }
  }
  return { run, isBusy };
}
