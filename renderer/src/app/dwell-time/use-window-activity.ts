/*
 * Stops the running span when the user goes idle, the page is hidden or the window unloads, and
 * then sends the finished spans over the bridge. An interval sends them during steady work too,
 * without stopping the timer.
 */
import { useEffect } from 'react';
import { useActivityTrackingStore } from '@/stores/activity-tracking-store';
import { useAuthStore } from '@/stores/auth-store';

const HAND_OVER_MS = 120_000;

async function drainToMain(): Promise<void> {
  const { drainPending, putBack } = useActivityTrackingStore.getState();
  const { userId } = useAuthStore.getState();
  // Draining before the await keeps an overlapping run from sending the same spans again.
  const spans = drainPending();
  if (spans.length === 0) return;
  try {
    await window.desktopApi?.enqueueScreenTimeEvents(spans);
  } catch (error) {
    console.warn('[screen-time] drainToMain failed; events preserved', error);
    // The account may have changed during the await, and one user's time must not be booked for
    // another.
    if (useAuthStore.getState().userId === userId) putBack(spans);
  }
}

function stopAndDrain(): void {
  useActivityTrackingStore.getState().stopTimer();
  void drainToMain();
}

/** Ends the running span when nobody works here, and hands finished ones to the main process. */
export function useWindowActivity(): void {
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    const timer = setInterval(drainToMain, HAND_OVER_MS);
    const release = window.desktopApi?.onScreenTimeIdle?.((idle) => idle && stopAndDrain());
    document.addEventListener('visibilitychange', () => document.hidden && stopAndDrain(), {
      signal,
    });
    window.addEventListener('beforeunload', stopAndDrain, { signal });
    return () => {
      clearInterval(timer);
      release?.();
      listening.abort();
    };
  }, []);
}
