/** The entry of the watchdog's thread; it is built as a program of its own. */
import { type MessagePort, parentPort, workerData } from 'node:worker_threads';
import { RingReader } from '../ring/reader';
import { Journal } from './journal';
import { type FromWatchdog, systemClock, type ToWatchdog, type WatchdogData } from './protocol';
import { CHECK_INTERVAL_MS, Watchdog } from './watchdog';

function watch(port: MessagePort, { shared, catalogs, directory, clockOrigin }: WatchdogData) {
  const watchdog = new Watchdog({
    ring: new RingReader(shared, catalogs),
    journal: new Journal(directory),
    // Gives the main thread's `performance.now()`, so that these times compare with those in the
    // ring.
    now: () => systemClock() - clockOrigin,
    post: (message) => port.postMessage(message),
  });
  const timer = setInterval(() => watchdog.check(), CHECK_INTERVAL_MS);
  port.on('message', (message: ToWatchdog) => {
    if (message.type === 'batch') return watchdog.receive(message);
    // With the timer cleared and the port closed nothing here keeps the thread alive, so it can
    // end.
    clearInterval(timer);
    port.close();
  });
}

try {
  if (parentPort) watch(parentPort, workerData);
} catch {
  // Tells the link that the setup failed; an uncaught error later on reaches it through the
  // worker's `error` event.
  parentPort?.postMessage({ type: 'unavailable' } satisfies FromWatchdog);
}
