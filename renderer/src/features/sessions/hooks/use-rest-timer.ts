/*
 * Derives the remaining rest from a stored end instant and the present time, so late ticks can't
 * stretch it.
 */
import { useState } from 'react';
import { useTimer } from './use-timer';

/** Counts down the rest after a set, and ends by itself. */
export function useRestTimer() {
  const [{ restTarget, endsAt }, setRest] = useState({ restTarget: 0, endsAt: 0 });
  const now = useTimer(endsAt > Date.now());
  // Rounds up: with 200 ms left it still reads 1, so isResting holds until the end.
  const restRemaining = Math.max(0, Math.ceil((endsAt - now) / 1000));
  return {
    restTarget,
    restRemaining,
    isResting: restRemaining > 0,
    restProgress: restTarget && 1 - restRemaining / restTarget,
    startRest: (seconds: number) =>
      setRest({ restTarget: seconds, endsAt: Date.now() + seconds * 1000 }),
    cancelRest: () => setRest({ restTarget, endsAt: 0 }),
  };
}
