/*
 * Reports a wait as overdue after `limitMs`; one that ends sooner cancels its timer.
 */
import { useEffect, useState } from 'react';

/** Whether a wait has lasted this long already. */
export function useOverdue(isWaiting: boolean, limitMs: number): boolean {
  const [isOverdue, setOverdue] = useState(false);
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => setOverdue(true), limitMs);
    return () => {
      clearTimeout(timer);
      // Otherwise the next wait would start out overdue.
      setOverdue(false);
    };
  }, [isWaiting, limitMs]);
  return isWaiting && isOverdue;
}
