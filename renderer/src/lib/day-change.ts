import { MINUTE_MS } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';

/** Every zone's midnight is a full minute. One long timer would be late after the machine slept. */
export function everyFullMinute(listener: () => void): () => void {
  const schedule = () => setTimeout(tick, MINUTE_MS - (Date.now() % MINUTE_MS));
  let timer = schedule();
  function tick(): void {
    timer = schedule();
    listener();
  }
  return () => clearTimeout(timer);
}

/** Calls the listener once for each new day on this machine. */
export function onNewLocalDay(listener: () => void): () => void {
  let today = todayLocalKey();
  return everyFullMinute(() => {
    if (today === todayLocalKey()) return;
    today = todayLocalKey();
    listener();
  });
}
