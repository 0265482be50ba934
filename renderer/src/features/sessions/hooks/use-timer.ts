import { useEffect, useState } from 'react';

/** The current instant, renewed every second. Counting ticks would lose a sleeping laptop's time. */
export function useTimer(isRunning: boolean): number {
  const [, setTicks] = useState(0);
  useEffect(() => {
    if (!isRunning) return;
    const tick = setInterval(() => setTicks((ticks) => ticks + 1), 1000);
    return () => clearInterval(tick);
  }, [isRunning]);
  return Date.now();
}
