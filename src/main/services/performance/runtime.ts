/*
 * Times operations, totals them and hands the results to a watchdog thread. `begin` claims a slot
 * in the shared ring, and its finisher passes the elapsed time to `record`, which renderer batches
 * reach through `ingest`. From there a duration feeds the aggregates, the ring's completed entries
 * and, if slow enough, a queued record. A one-second timer writes the heartbeat, takes samples and
 * summaries and hands the queue over. Incidents come back from the watchdog through `#pass`.
 */
import { url as inspectorAddress } from 'node:inspector';
import { performanceNames } from '@shared/bridge/performance-names';
import { slices } from '@shared/core/slices';
import {
  DESKTOP_PERFORMANCE_OPERATIONS,
  hundredths,
  MAX_DURATION,
  type PerformanceOperation,
  type PerformanceOutcome,
  SLOW_AT_MS,
} from '@shared/performance/limits';
import type {
  DesktopRendererPerformanceBatch,
  PerformanceMetadata,
} from '@shared/performance/timing';
import { type Aggregate, Aggregates } from './aggregates';
import { IncidentBudget } from './incident-budget';
import { sanitizeDesktopPerformanceContext } from './incident-context';
import { ResourceMonitor, type ResourceSources } from './resource-monitor';
import { createRing } from './ring/layout';
import { RingWriter } from './ring/writer';
import { type SpawnWatchdog, WatchdogLink } from './watchdog/link';
import { type Incident, type SlowRecord, systemClock } from './watchdog/protocol';
import { WindowTable } from './window-table';

const HEARTBEAT_MS = 1000;
const BEATS_A_SAMPLE = 5;
const BEATS_A_SUMMARY = 15;
const SUMMARY_CHUNK_SIZE = 32;
const COMPLETED_FROM_MS = 16;
const SLOW_SPACING_MS = 10_000;
const SLOW_EVENT_LOOP_MS = 500;
/** A machine that has just woken up is slow for reasons of its own. */
const SETTLING_MS = 5000;

export type Finish = (outcome?: PerformanceOutcome) => void;

export interface RuntimeOptions extends ResourceSources {
  /** The watchdog's working folder. */
  readonly directory: string;
  readonly spawnWatchdog: SpawnWatchdog;
  readonly onIncident?: (incident: Incident) => void;
}

/** A thread paused at a breakpoint isn't stalled. */
const isDebugged = () => inspectorAddress() !== undefined;

/** The main thread's half of the performance telemetry. It does no input or output itself. */
export class PerformanceRuntime {
  readonly windows = new WindowTable();
  readonly resources: ResourceMonitor;
  readonly #aggregates = new Aggregates();
  readonly #budget = new IncidentBudget();
  readonly #lastSlowAt = new Map<Aggregate | 'event-loop', number>();
  readonly #ring: RingWriter;
  readonly #watchdog: WatchdogLink;
  readonly #timer: NodeJS.Timeout;
  /** Raised by a pause, a resume and the stop: a timing that spans one of them is void. */
  #epoch = 0;
  #paused = false;
  #suppressUntil = 0;
  #activeDropped = 0;
  #beats = 0;
  #summaries = 0;

  /** Throws when the watchdog's thread can't be created. */
  constructor(private readonly options: RuntimeOptions) {
    const { directory, logicalProcessors, spawnWatchdog } = options;
    const shared = createRing();
    const catalogs = { operations: DESKTOP_PERFORMANCE_OPERATIONS, ...performanceNames() };
    this.#ring = new RingWriter(shared, catalogs);
    // Epoch 0 is also where the watchdog starts, and a heartbeat is in place before its thread
    // exists.
    this.#ring.restart(0, performance.now(), isDebugged());
    // Lets the other thread work out this thread's `performance.now()`: with 90,000 on the system
    // clock and 400 here the origin is 89,600, so a later 91,000 reads as 1,400.
    const clockOrigin = systemClock() - performance.now();
    this.#watchdog = new WatchdogLink(
      spawnWatchdog,
      { shared, directory, catalogs, logicalProcessors, clockOrigin },
      { windows: () => this.windows.all(), onIncident: (incident) => this.#pass(incident) },
    );
    this.resources = new ResourceMonitor(options);
    this.#timer = setInterval(() => this.#beat(), HEARTBEAT_MS).unref();
    this.#watchdog.queue({ type: 'start' });
  }

  begin(operation: PerformanceOperation, metadata: PerformanceMetadata): Finish {
    const start = performance.now();
    const epoch = this.#epoch;
    const slot = this.#ring.claim(operation, metadata, start);
    // With all slots taken the operation is still timed, but it won't show as active during a
    // stall.
    if (slot === null) this.#activeDropped += 1;
    let finished = false;
    return (outcome = 'ok') => {
      // A second call would free a slot that another operation may hold by now.
      if (finished) return;
      finished = true;
      // Freed even if the epoch has moved on, because `pause` leaves active slots alone.
      if (slot !== null) this.#ring.free(slot);
      if (epoch === this.#epoch)
        this.record(operation, metadata, performance.now() - start, outcome);
    };
  }

  record(
    operation: PerformanceOperation,
    metadata: PerformanceMetadata,
    measuredMs: number,
    outcome: PerformanceOutcome = 'ok',
  ): void {
    const now = performance.now();
    // Bad numbers, and timings that arrive while paused or settling, are dropped before they reach
    // the totals.
    if (!Number.isFinite(measuredMs) || measuredMs < 0 || this.#isSuppressed(now)) return;
    const durationMs = hundredths(Math.min(measuredMs, MAX_DURATION));
    const aggregate = this.#aggregates.add(operation, metadata, durationMs, outcome);
    // Shorter operations count in the aggregates but don't push others out of the ring's 32
    // entries.
    if (durationMs >= COMPLETED_FROM_MS)
      this.#ring.complete(operation, metadata, now, durationMs, outcome);
    if (durationMs >= SLOW_AT_MS[operation])
      this.#noteSlow(aggregate, {
        kind: 'operation.slow',
        operation,
        metadata,
        durationMs,
        outcome,
      });
  }

  ingest(batch: DesktopRendererPerformanceBatch, senderId: number): boolean {
    const now = performance.now();
    this.windows.note(senderId, batch, now);
    // The batch is admitted or refused as a whole, and the window has been noted either way.
    if (!this.windows.admits(batch.samples.length, now)) {
      this.#watchdog.recordsDropped += batch.samples.length;
      return false;
    }
    for (const { operation, metadata, durationMs } of batch.samples)
      this.record(operation, metadata, durationMs);
    return true;
  }

  pause(): void {
    this.#paused = true;
    // The new epoch voids the timings in progress and makes the watchdog start over.
    this.#ring.pause(++this.#epoch);
  }

  resume(): void {
    const now = performance.now();
    this.#paused = false;
    // Records and incidents are dropped for these 5 seconds. The ring isn't told of this span, so
    // the watchdog itself can begin to watch again at once.
    this.#suppressUntil = now + SETTLING_MS;
    this.#ring.restart(++this.#epoch, now, isDebugged());
    this.windows.refresh(now);
    this.resources.reset();
  }

  /**
   * Summarises first, so that the latest totals are in the queue. The promise also resolves when
   * the link's time limit runs out.
   */
  flush(): Promise<void> {
    this.#summarise();
    return this.#watchdog.flush();
  }

  /**
   * Takes no last summary, so `flush` has to come before it when the latest totals matter.
   */
  stop(): void {
    // Paused, so that the watchdog doesn't take the missing heartbeat for a stall.
    this.pause();
    clearInterval(this.#timer);
    this.resources.stop();
    this.#watchdog.stop();
  }

  #isSuppressed(now: number): boolean {
    return this.#paused || now < this.#suppressUntil;
  }

  #beat(): void {
    this.#ring.beat(performance.now(), this.#paused || isDebugged());
    if (!this.#paused) {
      // Counting starts at 0, so the first beat takes both a sample and a summary; later samples
      // come at counts 5, 10 and 15, summaries at 15 and 30. Beats during a pause don't count.
      if (this.#beats % BEATS_A_SAMPLE === 0) this.#sample();
      if (this.#beats % BEATS_A_SUMMARY === 0) {
        this.#summarise();
        void this.resources.readMachine();
      }
      this.#beats += 1;
    }
    // Runs during a pause too, so that queued records still leave.
    this.#watchdog.handOver();
  }

  #sample(): void {
    const sample = this.resources.sample(this.windows.newestHeap());
    if (!sample) return;
    const { workerHealthy, recordsDropped } = this.#watchdog;
    const { aggregateDropped } = this.#aggregates;
    const activeDropped = this.#activeDropped;
    const health = { workerHealthy, recordsDropped, aggregateDropped, activeDropped };
    this.#watchdog.queue({ type: 'resources', sample, health });
    const durationMs = sample.main.eventLoopDelayMs ?? 0;
    if (durationMs >= SLOW_EVENT_LOOP_MS && !this.#isSuppressed(performance.now()))
      this.#noteSlow('event-loop', {
        kind: 'main.eventloop',
        metadata: {},
        durationMs,
        outcome: 'ok',
      });
  }

  #summarise(): void {
    const head = { type: 'summary', summary: ++this.#summaries, atMs: Date.now() } as const;
    // The parts share one summary number, by which the watchdog joins them: 70 aggregates go as
    // 32, 32 and 6.
    for (const aggregates of slices(this.#aggregates.all(), SUMMARY_CHUNK_SIZE))
      this.#watchdog.queue({ ...head, aggregates });
  }

  #noteSlow(
    source: Aggregate | 'event-loop',
    slow: Omit<SlowRecord, 'type' | 'recovered' | 'report'>,
  ) {
    const now = performance.now();
    const last = this.#lastSlowAt.get(source) ?? Number.NEGATIVE_INFINITY;
    // A slow call 4 seconds after a noted one is skipped without moving the stored time, so a
    // steady run of slow calls still gets one through about every 10 seconds.
    if (now - last < SLOW_SPACING_MS || isDebugged()) return;
    this.#lastSlowAt.set(source, now);
    // With a listener the watchdog sends the record back as an incident with context; without one
    // the record just goes to the journal.
    const report = this.options.onIncident !== undefined;
    this.#watchdog.queue({ type: 'slow', ...slow, recovered: true, report });
  }

  #pass(incident: Incident): void {
    const { onIncident } = this.options;
    const now = performance.now();
    // The budget is asked last, so an incident without a listener or during suppression doesn't
    // reach it.
    if (!onIncident || this.#isSuppressed(now) || !this.#budget.admits(incident, now)) return;
    try {
      onIncident({ ...incident, context: sanitizeDesktopPerformanceContext(incident.context) });
    } catch {
      // A failing report must not become the next incident.
    }
  }
}
