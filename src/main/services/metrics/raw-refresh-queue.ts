/*
 * Turns changes of raw readings into new fetches of the cached day ranges that hold them. Changes
 * become jobs, one for each touched range, which wait for a burst to settle and then run one after
 * the other in a single pass. Failed jobs go back into the queue for a later pass, as long as the
 * same viewer with the same rights is there. One timer and one running flag keep two passes from
 * overlapping.
 */
import { groupBy } from '@shared/core/group-by';
import type { MetricDailyRawChange } from '../persistence/daily-metrics/raw-changes';
import { dailyMirrorTimestamp } from '../persistence/daily-metrics/timestamp';
import type { SdkStorageService } from '../persistence/sdk-storage';
import { type Chunk, chunkKey } from './chunk';
import { isSameContext, type MetricReadContext } from './read-context';
import type { DayRange } from './source-days';

/**
 * Counted from the latest change: two changes 60 ms apart lead to one pass, 100 ms after the
 * second.
 */
const BURST_MS = 100;
const RETRY_MS = 5 * 60_000;

interface Dependencies {
  readonly store: Pick<
    SdkStorageService,
    'getMetricDailyMirrorCoverage' | 'hasMetricDailyMirrorCoverage'
  >;
  context(): MetricReadContext | null;
  /** Resolves to whether the range was installed. */
  refresh(subject: string, range: DayRange): Promise<boolean>;
}

/** Fetches cached ranges of days again when raw readings inside them have changed. */
export class RawRefreshQueue {
  /**
   * Under the chunk's key, so a range that is touched many times waits only once.
   */
  readonly #jobs = new Map<string, Chunk>();
  #timer: NodeJS.Timeout | null = null;
  #isRunning = false;

  constructor(private readonly deps: Dependencies) {}

  add(changes: readonly MetricDailyRawChange[]): void {
    const context = this.deps.context();
    if (!context) return;
    const ofCompany = changes.filter(({ companyId }) => companyId === context.company);
    const jobs = [...groupBy(ofCompany, ({ subjectId }) => subjectId)].flatMap(([subject, own]) => {
      // A reading whose time can't be parsed touches no range and is dropped.
      const instants = own.flatMap(({ measuredAt }) => dailyMirrorTimestamp(measuredAt) ?? []);
      return this.#rangesHolding(subject, instants).map((range) => ({ context, subject, range }));
    });
    for (const job of jobs) this.#jobs.set(chunkKey(job), job);
    if (jobs.length > 0) this.#schedule(BURST_MS);
  }

  clear(): void {
    this.#jobs.clear();
    this.#cancelTimer();
  }

  #rangesHolding(subject: string, instants: readonly string[]): DayRange[] {
    return this.deps.store.getMetricDailyMirrorCoverage(subject).flatMap((covered) => {
      const [start, end] = [covered.utc_start, covered.utc_end].map(dailyMirrorTimestamp);
      // The end is exclusive: a reading at the instant where two ranges meet touches only the
      // later one. Both sides are compared as strings, so they must go through the same conversion
      // first.
      const isTouched = start && end && instants.some((at) => at >= start && at < end);
      return isTouched ? [{ from: covered.from_day, to: covered.to_day }] : [];
    });
  }

  #cancelTimer(): void {
    if (this.#timer) clearTimeout(this.#timer);
    this.#timer = null;
  }

  #schedule(delayMs: number): void {
    this.#cancelTimer();
    // A running pass takes up whatever is queued meanwhile.
    if (this.#isRunning || this.#jobs.size === 0) return;
    // Unreferenced, so a waiting refresh doesn't keep the process alive.
    this.#timer = setTimeout(() => void this.#flush(), delayMs).unref();
  }

  async #flush(): Promise<void> {
    this.#isRunning = true;
    // Kept aside until the loop is over. A Map's loop also visits entries added on the way, so a
    // failing job put back at once would run again without a pause.
    const failed: Chunk[] = [];
    for (const [key, job] of this.#jobs) {
      // Removed before it runs, so a change that arrives during the fetch can queue the same range
      // again, and this loop still reaches it.
      this.#jobs.delete(key);
      if (!(await this.#run(job).catch(() => false))) failed.push(job);
    }
    for (const job of failed) if (this.#isCurrent(job)) this.#jobs.set(chunkKey(job), job);
    // Must come before scheduling, which does nothing while a pass is running.
    this.#isRunning = false;
    this.#schedule(RETRY_MS);
  }

  #isCurrent(job: Chunk): boolean {
    return isSameContext(job.context, this.deps.context());
  }

  /** Resolves to whether the job is done with. A range that was evicted needs no refresh. */
  async #run(job: Chunk): Promise<boolean> {
    const { subject, range } = job;
    const isWanted =
      this.#isCurrent(job) &&
      this.deps.store.hasMetricDailyMirrorCoverage(subject, range.from, range.to);
    return !isWanted || this.deps.refresh(subject, range);
  }
}
