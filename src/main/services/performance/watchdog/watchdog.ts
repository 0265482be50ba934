/*
 * Watches the ring's heartbeat and the windows' heartbeats, and reports a blocked main thread or a
 * silent window. Batches bring records and window times through `receive`, while `check` reads the
 * ring directly and so works when no message can arrive. Both share the resource samples, the last
 * summary and the window list, from which `#report` builds an incident, journals it and posts it.
 * A stall lasts from `#checkMain` until the heartbeat changes or an interruption makes
 * `#watchAnew` drop it.
 */
import type { Aggregate } from '../aggregates';
import type { ResourceSample } from '../incident-context';
import { ageOf } from '../ring/layout';
import type { RingReader } from '../ring/reader';
import type { Journal } from './journal';
import type {
  FromWatchdog,
  Incident,
  WatchdogBatch,
  WatchdogRecord,
  WatchedWindow,
} from './protocol';

export const CHECK_INTERVAL_MS = 250;
/**
 * A heartbeat is due every second, so several have to fail before this is reached.
 */
const STALL_LIMIT_MS = 5000;
const HANG_LIMIT_MS = 45_000;
/** When the watchdog itself didn't run for this long, the whole machine was suspended. */
const FROZEN_MS = 3000;
const KEPT_SAMPLES = 16;
const REPORTED_AGGREGATES = 20;

export interface WatchdogParts {
  readonly ring: RingReader;
  readonly journal: Journal;
  /** The main thread's monotonic clock. */
  readonly now: () => number;
  readonly post: (message: FromWatchdog) => void;
}

/** Runs on its own thread, and so can tell what the main thread was doing while it is blocked. */
export class Watchdog {
  #resources: readonly ResourceSample[] = [];
  #summary = { summary: 0, atMs: 0, aggregates: [] as readonly Aggregate[] };
  #windows: readonly WatchedWindow[] = [];
  /** The heartbeat after which each hanging window fell silent. */
  readonly #hanging = new Map<number, number>();
  #stall: { readonly heartbeat: number; readonly incident: Incident } | null = null;
  #acknowledged = 0;
  #epoch = 0;
  #checkedAt: number;
  /** No silence counts from before this moment. */
  #watchingSince: number;

  constructor(private readonly parts: WatchdogParts) {
    const { journal, post, now } = parts;
    this.#checkedAt = now();
    this.#watchingSince = this.#checkedAt;
    post({ type: 'ready', writable: journal.writable });
    // A file found here means that an earlier run ended during a stall. `#report` dealt with the
    // journal then, so the incident is just posted.
    const fatal = journal.takeStall();
    if (fatal) post({ type: 'incident', incident: fatal });
  }

  receive({ records, windows, ack = 0 }: WatchdogBatch): void {
    // Set before the records are taken, because `#report` looks for the visible window here.
    this.#windows = windows;
    for (const record of records) this.#take(record);
    this.#acknowledged = Math.max(this.#acknowledged, ack);
    // Sent after the records are handled, so that the acknowledgement covers them.
    this.parts.post({ type: 'ack', ack: this.#acknowledged });
  }

  check(): void {
    // Read before the clock, since a heartbeat later than `now` would get an age of about 49.7
    // days.
    const { heartbeat, suppressed, epoch } = this.parts.ring.header();
    const now = this.parts.now();
    // The epoch reveals a pause and resume that both fell between two checks, when `suppressed`
    // may be false again.
    const interrupted = suppressed || epoch !== this.#epoch || now - this.#checkedAt > FROZEN_MS;
    this.#checkedAt = now;
    this.#epoch = epoch;
    if (interrupted) {
      this.#watchAnew(now);
    } else if (this.#stall) {
      // The same heartbeat means that the stall goes on, and it has been reported already.
      if (heartbeat === this.#stall.heartbeat) return;
      // Runs from the last beat before the stall to the first one seen after it: 20,000 to 28,000
      // is 8,000 ms.
      const durationMs = ageOf(this.#stall.heartbeat, heartbeat);
      this.#report({ ...this.#stall.incident, durationMs, recovered: true });
      // The windows' heartbeats have waited for the main thread, too.
      this.#watchAnew(now);
    } else {
      this.#checkMain(heartbeat, now);
      if (!this.#stall) this.#checkWindows(now);
    }
  }

  #watchAnew(now: number): void {
    // Removes the file, so that the next start doesn't report a stall that is over.
    if (this.#stall) this.parts.journal.takeStall();
    this.#stall = null;
    this.#watchingSince = now;
  }

  #silence(heartbeat: number, now: number): number {
    // A heartbeat from 10,000 is 80,000 ms old at 90,000, but when watching began at 40,000 the
    // silence is 50,000.
    return Math.min(ageOf(heartbeat, now), now - this.#watchingSince);
  }

  #checkMain(heartbeat: number, now: number): void {
    const durationMs = this.#silence(heartbeat, now);
    if (durationMs <= STALL_LIMIT_MS) return;
    // An operation that began after the last heartbeat; older ones are only waiting.
    const sinceBeat = ageOf(heartbeat, now);
    // The list is newest first, and 1 ms is allowed because stored times lose their fractions.
    // With a beat at 20,000 and `now` at 25,100, an operation from 20,040 is 5,060 ms old and
    // qualifies; one from 19,500 is 5,600 and doesn't.
    const suspect = this.parts.ring.active(now).find((each) => each.durationMs <= sinceBeat + 1);
    const incident = this.#report({
      kind: 'main.stall',
      operation: suspect?.operation,
      metadata: suspect?.metadata ?? {},
      durationMs,
      recovered: false,
    });
    this.#stall = { heartbeat, incident };
    this.parts.journal.keepStall(incident);
  }

  #checkWindows(now: number): void {
    for (const window of this.#windows) {
      const { id, at, visible, screen } = window;
      const hang = { kind: 'renderer.hang', metadata: { screen } } as const;
      const silentSince = this.#hanging.get(id);
      if (silentSince === undefined) {
        const durationMs = this.#silence(at, now);
        // A hidden window doesn't start a hang, though one already reported can recover while
        // hidden.
        if (!visible || durationMs < HANG_LIMIT_MS) continue;
        // Marks the hang as reported; a different heartbeat later means that the window has
        // recovered.
        this.#hanging.set(id, at);
        this.#report({ ...hang, durationMs, recovered: false }, window);
      } else if (at !== silentSince) {
        this.#hanging.delete(id);
        this.#report({ ...hang, durationMs: ageOf(silentSince, at), recovered: true }, window);
      }
    }
  }

  #take(record: WatchdogRecord): void {
    if (record.type === 'summary') {
      // Parts of one summary are joined, and a new number starts over, because its totals replace
      // the earlier ones.
      const earlier = record.summary === this.#summary.summary ? this.#summary.aggregates : [];
      this.#summary = { ...record, aggregates: [...earlier, ...record.aggregates] };
    } else if (record.type === 'slow' && record.report) {
      const { kind, operation, metadata, durationMs } = record;
      // This journals it as an incident, so the record isn't appended as well.
      this.#report({ kind, operation, metadata, durationMs, recovered: true });
    } else {
      if (record.type === 'resources')
        this.#resources = [...this.#resources, record.sample].slice(-KEPT_SAMPLES);
      this.parts.journal.append(record);
    }
  }

  #report(found: Incident, window = this.#windows.find(({ visible }) => visible)): Incident {
    // A fresh context replaces the one in `found`, so a recovery shows the state at its own time.
    const incident = { ...found, context: this.#context(window) };
    this.parts.journal.append({ type: 'incident', ...incident });
    this.parts.post({ type: 'incident', incident });
    return incident;
  }

  #context(window: WatchedWindow | undefined) {
    const { ring } = this.parts;
    const now = this.parts.now();
    return {
      recentOperationsSource: 'completed-at-least-16ms',
      recentOperations: ring.completed(now, Date.now()),
      activeOperations: ring.active(now),
      resources: this.#resources,
      aggregatesSource: 'cumulative-all-measured-calls',
      aggregates: this.#summary.aggregates
        .toSorted((a, b) => b.totalMs - a.totalMs)
        .slice(0, REPORTED_AGGREGATES),
      aggregatesAtMs: this.#summary.atMs,
      ui: window && { screen: window.screen, visible: window.visible },
    };
  }
}
