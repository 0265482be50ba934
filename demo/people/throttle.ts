import type { ServerClock } from '../clock';
import { Refusal } from '../http/refusal';

/** Allows so many uses of a key within a time, then refuses and reports the retry delay. */
export class Throttle {
  readonly #uses = new Map<string, number[]>();

  constructor(
    private readonly clock: ServerClock,
    private readonly code: string,
    private readonly message: string,
    /** A test or a demo may allow more. */
    public limit: number,
    private readonly seconds: number,
  ) {}

  /** Refuses when the key has no use left. */
  check(key: string): void {
    const recent = this.#recent(key);
    const oldest = recent[0];
    if (recent.length < this.limit || oldest === undefined) return;
    const wait = Math.ceil((oldest + this.seconds * 1000 - this.clock.now()) / 1000);
    throw new Refusal(429, this.code, this.message, { retry_after_seconds: Math.max(1, wait) });
  }

  count(key: string): void {
    this.#uses.set(key, [...this.#recent(key), this.clock.now()]);
  }

  forget(key: string): void {
    this.#uses.delete(key);
  }

  #recent(key: string): readonly number[] {
    const since = this.clock.now() - this.seconds * 1000;
    return (this.#uses.get(key) ?? []).filter((at) => at > since);
  }
}
