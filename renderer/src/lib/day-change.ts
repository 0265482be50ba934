import { MINUTE_MS } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { detectTimezone } from './timezones';

const listeners = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

function tick(): void {
  clearTimeout(timer);
  timer = setTimeout(tick, MINUTE_MS - (Date.now() % MINUTE_MS));
  for (const listener of [...listeners]) listener();
}

/**
 * Every zone's midnight is a full minute. One long timer would be late after the machine slept.
 * Whoever comes back to the window needn't wait for the minute.
 */
export function everyFullMinute(listener: () => void): () => void {
  if (listeners.size === 0) {
    tick();
    window.addEventListener('focus', tick);
    document.addEventListener('visibilitychange', tick);
  }
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    clearTimeout(timer);
    window.removeEventListener('focus', tick);
    document.removeEventListener('visibilitychange', tick);
  };
}

const onceForEachNew = (read: () => string) => (listener: () => void) => {
  let last = read();
  return everyFullMinute(() => {
    if (last === read()) return;
    last = read();
    listener();
  });
};

/** Calls the listener once for each new day on this machine. */
export const onNewLocalDay = onceForEachNew(todayLocalKey);

/** Calls the listener once for each zone to which this machine travels. */
export const onNewTimezone = onceForEachNew(detectTimezone);
