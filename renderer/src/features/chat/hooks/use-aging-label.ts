import { MINUTE_MS } from '@shared/days/civil-day';
import { useSyncExternalStore } from 'react';

const listeners = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;

/** One timer serves every label. */
function everyMinute(listener: () => void) {
  listeners.add(listener);
  timer ??= setInterval(() => {
    for (const each of listeners) each();
  }, MINUTE_MS);
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    clearInterval(timer);
    timer = undefined;
  };
}

/** A text such as "Today", kept true in a window that stays open. Renders only when it changes. */
export const useAgingLabel = (format: () => string): string =>
  useSyncExternalStore(everyMinute, format);
