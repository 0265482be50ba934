/** A little longer than the server holds back its youngest rows. */
export const HINT_REPOLL_DELAY_MS = 18_000;

type RunDelta = (table: string, isRetry: boolean) => unknown;

/**
 * One trailing pull per table after a pull that a hint started: the server withholds rows that are
 * only seconds old, so the first pull can miss the very row the hint was about.
 */
export class HintRepollScheduler {
  private readonly timers = new Map<string, NodeJS.Timeout>();

  constructor(private readonly runDelta: RunDelta) {}

  /** The number of rows received doesn't matter: the hinted one may still have been held back. */
  onDeltaComplete(table: string, _appliedCount: number, isRetry: boolean): void {
    if (!isRetry) this.schedule(table);
  }

  schedule(table: string): void {
    clearTimeout(this.timers.get(table));
    const timer = setTimeout(() => {
      this.timers.delete(table);
      this.runDelta(table, true);
    }, HINT_REPOLL_DELAY_MS);
    timer.unref();
    this.timers.set(table, timer);
  }

  clear(): void {
    for (const timer of this.timers.values()) clearTimeout(timer);
    this.timers.clear();
  }
}
