import { heavyTurn } from '../heavy-turn';

const SLICE_MS = 8;
const READS_PER_SLICE = 32;

/** The mirror is read synchronously, so long jobs stay out of the windows' way by taking turns. */
export class AnalyticsReadScheduler {
  #lastYieldAt = -Infinity;
  #reads = 0;
  /** All checkpoints that arrive during a yield wait for that one. */
  #pending: Promise<void> | null = null;

  constructor(
    private readonly now: () => number = () => performance.now(),
    private readonly yieldTurn: () => Promise<unknown> = heavyTurn,
  ) {}

  async checkpoint(assertScope: () => void): Promise<void> {
    assertScope();
    if (!this.#pending && this.#isDue()) this.#pending = this.#yield();
    await this.#pending;
    assertScope();
  }

  /** Jobs that waited for the same yield share the slice after it, so some may have to wait again. */
  async inTurn<T>(assertScope: () => void, work: () => T | Promise<T>): Promise<T> {
    do await this.checkpoint(assertScope);
    while (this.now() - this.#lastYieldAt >= SLICE_MS);
    return work();
  }

  #isDue(): boolean {
    this.#reads += 1;
    const elapsed = this.now() - this.#lastYieldAt;
    return this.#reads >= READS_PER_SLICE || !(elapsed >= 0 && elapsed < SLICE_MS);
  }

  async #yield(): Promise<void> {
    await this.yieldTurn();
    this.#lastYieldAt = this.now();
    this.#reads = 0;
    this.#pending = null;
  }
}

/** One for the process: a dashboard starts many jobs at once, and their slices would add up. */
export const analyticsReadScheduler = new AnalyticsReadScheduler();
