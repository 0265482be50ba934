import { PERFORMANCE_OUTCOMES } from '@shared/performance/limits';
import type { PerformanceMetadata } from '@shared/performance/timing';
import {
  ABSENT,
  ageOf,
  COMPLETED_COUNT,
  completedAt,
  HEADER,
  NAME_WORDS,
  type RingCatalogs,
  SLOT_COUNT,
  slotAt,
  WORD,
} from './layout';

/** The watchdog's side of the ring. It never writes and never waits. */
export class RingReader {
  readonly #words: Int32Array;

  constructor(
    shared: SharedArrayBuffer,
    private readonly catalogs: RingCatalogs,
  ) {
    this.#words = new Int32Array(shared);
  }

  header() {
    return {
      heartbeat: this.#load(HEADER.heartbeat),
      suppressed: this.#load(HEADER.suppressed) === 1,
      epoch: this.#load(HEADER.epoch),
    };
  }

  /** The one that began last comes first: in a stall it is the likeliest cause. */
  active(now: number) {
    return this.#entries(SLOT_COUNT, slotAt, (at) => ({
      ...this.#description(at),
      durationMs: this.#age(at, now),
    })).sort((a, b) => a.durationMs - b.durationMs);
  }

  /** Newest first. */
  completed(now: number, wallNow: number) {
    return this.#entries(COMPLETED_COUNT, completedAt, (at) => ({
      ...this.#description(at),
      durationMs: this.#load(at + WORD.duration),
      completedAtMs: wallNow - this.#age(at, now),
      outcome: PERFORMANCE_OUTCOMES[this.#load(at + WORD.outcome)],
    })).sort((a, b) => b.completedAtMs - a.completedAtMs);
  }

  /** Skips an entry that the main thread reused while it was being read. */
  #entries<T>(count: number, position: (index: number) => number, read: (at: number) => T): T[] {
    return Array.from({ length: count }, (_, index) => position(index)).flatMap((at) => {
      const token = this.#load(at);
      if (token === 0) return [];
      const entry = read(at);
      return this.#load(at) === token ? [entry] : [];
    });
  }

  #description(at: number) {
    const names = NAME_WORDS.map(([key, word]) => [
      key,
      this.catalogs[key][this.#load(at + word) - 1],
    ]);
    const figures = (['count', 'bytes', 'cacheHit'] as const).map((key) => {
      const value = this.#load(at + WORD[key]);
      if (value === ABSENT) return [key, undefined];
      return [key, key === 'cacheHit' ? value === 1 : value];
    });
    const metadata: PerformanceMetadata = Object.fromEntries(
      [...names, ...figures].filter(([, value]) => value !== undefined),
    );
    return { operation: this.catalogs.operations[this.#load(at + WORD.operation) - 1], metadata };
  }

  /** An entry written after `now` was taken would look 49 days old. */
  #age(at: number, now: number): number {
    return Math.max(0, ageOf(this.#load(at + WORD.time), now) | 0);
  }

  #load(word: number): number {
    return Atomics.load(this.#words, word);
  }
}
