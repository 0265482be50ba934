import { useCallback, useEffect, useRef, useState } from 'react';
import { useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, onIdentityChange } from '@/stores/identity-change';

/** Awaits a step, and ends the attempt there if it is no longer current. */
export type Guard = <T>(step: Promise<T>) => Promise<T>;

/**
 * Runs one task of several waits at a time. It ends silently at its next wait once it is
 * cancelled, the caller unmounts or the account changes: nothing that was picked or recorded
 * under one account or conversation is ever sent under another.
 */
export function useAttempt(onError: (error: unknown) => void) {
  const current = useRef<symbol>(undefined);
  const [isRunning, setRunning] = useState(false);

  const cancel = useCallback(() => {
    current.current = undefined;
    setRunning(false);
  }, []);
  useEffect(() => {
    const release = onIdentityChange(ACCOUNT, cancel);
    return () => {
      release();
      current.current = undefined;
    };
  }, [cancel]);

  async function run(task: (guard: Guard) => Promise<void>): Promise<void> {
    if (current.current || !useAuthStore.getState().userId) return;
    const token = Symbol();
    const isCurrent = () => current.current === token;
    current.current = token;
    setRunning(true);
    try {
      await task(async (step) => {
        const result = await step;
        if (!isCurrent()) throw new Error('The attempt was superseded');
        return result;
      });
    } catch (error) {
      if (isCurrent()) onError(error);
    } finally {
      if (isCurrent()) cancel();
    }
  }

  return { run, cancel, isRunning };
}
