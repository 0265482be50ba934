/*
 * Runs the watchdog's thread and feeds it from a bounded queue. `handOver` sends the waiting
 * records as one batch, and the next has to wait until `#acknowledged` clears the way; records
 * gather here in the meantime and are counted as dropped beyond 128. `flush` waits for an
 * acknowledgement number of its own, and `stop` relies on an acknowledgement to send the stop
 * message. Once the thread has ended, no acknowledgement comes and no further batch follows.
 */
import { Worker } from 'node:worker_threads';
import type {
  FromWatchdog,
  Incident,
  ToWatchdog,
  WatchdogData,
  WatchdogRecord,
  WatchedWindow,
} from './protocol';

const MAX_RECORDS = 128;
const FLUSH_LIMIT_MS = 2000;

/** Starts the thread and returns the way to send to it. Its end counts as `unavailable`. */
export type SpawnWatchdog = (
  data: WatchdogData,
  onMessage: (message: FromWatchdog) => void,
) => (message: ToWatchdog) => void;

export const watchdogThread =
  (file: string): SpawnWatchdog =>
  (workerData, onMessage) => {
    const name = 'desktop-performance-watchdog';
    // An empty `execArgv` keeps the thread from inheriting the process's Node options.
    const worker = new Worker(file, { name, workerData, execArgv: [] });
    const onEnd = () => onMessage({ type: 'unavailable' });
    worker.on('message', onMessage).on('error', onEnd).on('exit', onEnd).unref();
    return (message) => worker.postMessage(message);
  };

interface LinkHost {
  windows(): readonly WatchedWindow[];
  onIncident(incident: Incident): void;
}

/** Hands records to the watchdog, one batch at a time, so that a stuck thread costs no memory. */
export class WatchdogLink {
  workerHealthy = true;
  recordsDropped = 0;

  readonly #send: (message: ToWatchdog) => void;
  #records: WatchdogRecord[] = [];
  #inFlight = false;
  #stopRequested = false;
  #lastAck = 0;
  #waitingAck: number | undefined;
  #flush: { readonly ack: number; readonly done: Promise<void>; end(): void } | null = null;

  constructor(
    spawn: SpawnWatchdog,
    data: WatchdogData,
    private readonly host: LinkHost,
  ) {
    this.#send = spawn(data, (message) => this.#receive(message));
  }

  queue(record: WatchdogRecord): void {
    if (this.#records.length < MAX_RECORDS) this.#records.push(record);
    else this.recordsDropped += 1;
  }

  handOver(): void {
    if (this.#inFlight) return;
    const batch = { records: this.#records, windows: this.host.windows(), ack: this.#waitingAck };
    this.#records = [];
    this.#waitingAck = undefined;
    this.#inFlight = true;
    this.#post({ type: 'batch', ...batch });
  }

  flush(): Promise<void> {
    if (this.#flush) return this.#flush.done;
    const ack = ++this.#lastAck;
    let resolve = () => {};
    const done = new Promise<void>((settle) => {
      resolve = settle;
    });
    const end = () => {
      clearTimeout(timer);
      this.#flush = null;
      resolve();
    };
    // A thread that doesn't answer holds the caller for about 2 seconds at most.
    const timer = setTimeout(end, FLUSH_LIMIT_MS).unref();
    this.#flush = { ack, done, end };
    // If a batch is already under way, this number goes with the next one. The earlier batch is
    // answered with a lower number, which doesn't end the flush.
    this.#waitingAck = ack;
    this.handOver();
    return done;
  }

  /** The watchdog is told to stop once it has acknowledged the last batch. */
  stop(): void {
    this.#stopRequested = true;
    // Goes out even with no records, because the reply to it triggers the stop message.
    this.handOver();
    this.#flush?.end();
  }

  #receive(message: FromWatchdog): void {
    if (message.type === 'incident') this.host.onIncident(message.incident);
    else if (message.type === 'ack') this.#acknowledged(message.ack);
    else if (message.type === 'unavailable' || !message.writable) this.workerHealthy = false;
  }

  #acknowledged(ack: number): void {
    this.#inFlight = false;
    if (this.#flush && this.#flush.ack <= ack) this.#flush.end();
    // Records that came in meanwhile go first, so a stop waits until the queue is empty.
    if (this.#waitingAck !== undefined || this.#records.length > 0) this.handOver();
    else if (this.#stopRequested) this.#post({ type: 'stop' });
  }

  #post(message: ToWatchdog): void {
    try {
      this.#send(message);
    } catch {
      this.workerHealthy = false;
    }
  }
}
