const TURN_MS = 8;

/**
 * Runs work in the order in which it came, and lets the event loop turn when it has taken a while.
 * A screen that opens sends a dozen requests at once, and each may query the mirror for some
 * milliseconds.
 */
export class WorkTurns {
  readonly #waiting: (() => void)[] = [];
  /** Until then the current turn takes on work; null before it has any. */
  #end: number | null = null;

  add(work: () => void): void {
    this.#waiting.push(work);
    this.#run();
  }

  #run(): void {
    this.#end ??= this.#begin();
    while (performance.now() < this.#end) {
      const work = this.#waiting.shift();
      if (!work) return;
      work();
    }
  }

  #begin(): number {
    const next = () => {
      this.#end = null;
      if (this.#waiting.length > 0) this.#run();
    };
    // The second turn, since responses leave in the first.
    setImmediate(() => setImmediate(next));
    return performance.now() + TURN_MS;
  }
}
