import { logger } from '../../../logger';
import { retryDelayWithServerFloor } from '../../sdk/retry-delay';

const MAX_SELF_RETRIES = 10;
const MAX_DELAY_MS = 120_000;

/** The queue's own retries: ten with growing waits, after which it waits for an outside trigger. */
export class RetryTimer {
  #armed: { readonly timer: NodeJS.Timeout; readonly at: number } | null = null;
  #attempt = 0;
  #serverWaitMs: number | undefined;

  constructor(private readonly retry: () => void) {}

  renewBudget(): void {
    this.#attempt = 0;
  }

  /** Counts until the next failure, also for writes queued meanwhile. */
  noteServerWait(waitMs: number | undefined): void {
    this.#serverWaitMs = waitMs;
  }

  /** An armed timer only ever moves later, and moving it uses up no attempt. */
  schedule(): void {
    const attempt = this.#armed ? this.#attempt : this.#attempt + 1;
    if (attempt > MAX_SELF_RETRIES) return;
    const ownDelay = Math.min(1000 * 2 ** attempt, MAX_DELAY_MS);
    const delay = retryDelayWithServerFloor(ownDelay, this.#serverWaitMs);
    const at = Date.now() + delay;
    if (this.#armed && this.#armed.at >= at) return;
    if (delay > ownDelay) {
      logger.info(`[DayOverridesQueue] The server asked to wait ${Math.ceil(delay / 1000)}s`);
    }
    clearTimeout(this.#armed?.timer);
    const fire = () => {
      this.#armed = null;
      this.retry();
    };
    this.#attempt = attempt;
    this.#armed = { timer: setTimeout(fire, delay).unref(), at };
  }

  clear(): void {
    clearTimeout(this.#armed?.timer);
    this.#armed = null;
    this.#attempt = 0;
    this.#serverWaitMs = undefined;
  }
}
