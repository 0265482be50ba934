/*
 * Publishes the heartbeat, the running operations and the latest completed ones into shared 32-bit
 * words with atomic stores, so that another thread can read them while this one is blocked. An
 * operation takes a slot with `claim` and gives it back with `free`, while `complete` goes round a
 * fixed set of entries and overwrites the oldest. Token 0 hides an entry while its other words
 * change, and a new token tells the reader that it was reused.
 */
import {
  PERFORMANCE_OUTCOMES,
  type PerformanceOperation,
  type PerformanceOutcome,
} from '@shared/performance/limits';
import type { PerformanceMetadata } from '@shared/performance/timing';
import {
  ABSENT,
  COMPLETED_COUNT,
  completedAt,
  HEADER,
  NAME_WORDS,
  type RingCatalogs,
  SLOT_COUNT,
  slotAt,
  WORD,
} from './layout';

const MAX_WORD = 2 ** 31 - 1;
const MAX_TOKEN = MAX_WORD - 1;

const numbered = (names: readonly string[]): ReadonlyMap<string | undefined, number> =>
  new Map(names.map((name, index) => [name, index + 1]));

/** The main thread's side of the ring. It stores a token last, so that no half entry shows. */
export class RingWriter {
  readonly #words: Int32Array;
  readonly #operations;
  readonly #names;
  #sequence = 0;
  #completedSequence = 0;

  constructor(shared: SharedArrayBuffer, catalogs: RingCatalogs) {
    this.#words = new Int32Array(shared);
    this.#operations = numbered(catalogs.operations);
    this.#names = NAME_WORDS.map(([key, word]) => ({
      key,
      word,
      numbers: numbered(catalogs[key]),
    }));
  }

  beat(now: number, suppressed: boolean): void {
    this.#store(HEADER.previousHeartbeat, Atomics.load(this.#words, HEADER.heartbeat));
    this.#store(HEADER.heartbeat, now);
    this.#store(HEADER.suppressed, Number(suppressed));
  }

  /** At the start and after a pause. */
  restart(epoch: number, now: number, suppressed: boolean): void {
    // `beat` copies the current heartbeat to the previous one, so storing it here first leaves
    // both at `now`.
    this.#store(HEADER.epoch, epoch);
    this.#store(HEADER.heartbeat, now);
    this.beat(now, suppressed);
  }

  pause(epoch: number): void {
    this.#store(HEADER.epoch, epoch);
    this.#store(HEADER.suppressed, 1);
    // Active slots stay, since the operations that hold them free them when they finish.
    for (let index = 0; index < COMPLETED_COUNT; index++) this.#store(completedAt(index), 0);
  }

  /** Returns the slot to `free`, or null when all are taken. */
  claim(
    operation: PerformanceOperation,
    metadata: PerformanceMetadata,
    now: number,
  ): number | null {
    // Runs from 1 to `MAX_TOKEN` and round again, skipping 0, which would mark the slot as free.
    this.#sequence = (this.#sequence % MAX_TOKEN) + 1;
    for (let index = 0; index < SLOT_COUNT; index++) {
      const slot = slotAt(index);
      if (Atomics.load(this.#words, slot) !== 0) continue;
      this.#describe(slot, operation, metadata, now);
      this.#store(slot, this.#sequence);
      return slot;
    }
    return null;
  }

  free(slot: number): void {
    this.#store(slot, 0);
  }

  complete(
    operation: PerformanceOperation,
    metadata: PerformanceMetadata,
    now: number,
    durationMs: number,
    outcome: PerformanceOutcome,
  ): void {
    const entry = completedAt(this.#completedSequence % COMPLETED_COUNT);
    this.#completedSequence += 1;
    // The entry may still show an older operation, so it is hidden before its words change.
    // `claim` needs no such step, as its slot is already 0.
    this.#store(entry, 0);
    this.#describe(entry, operation, metadata, now);
    this.#store(entry + WORD.duration, Math.round(durationMs));
    this.#store(entry + WORD.outcome, PERFORMANCE_OUTCOMES.indexOf(outcome));
    this.#store(entry, (this.#completedSequence % MAX_TOKEN) + 1);
  }

  #describe(at: number, operation: string, metadata: PerformanceMetadata, time: number): void {
    // A name that isn't in the catalogue becomes 0, which the reader turns into undefined.
    this.#store(at + WORD.operation, this.#operations.get(operation) ?? 0);
    this.#store(at + WORD.time, time);
    for (const { key, word, numbers } of this.#names)
      this.#store(at + word, numbers.get(metadata[key]) ?? 0);
    // Larger values would wrap in a 32-bit word: 3,000,000,000 is kept as 2,147,483,647.
    this.#store(at + WORD.count, Math.min(metadata.count ?? ABSENT, MAX_WORD));
    this.#store(at + WORD.bytes, Math.min(metadata.bytes ?? ABSENT, MAX_WORD));
    this.#store(at + WORD.cacheHit, Number(metadata.cacheHit ?? ABSENT));
  }

  #store(word: number, value: number): void {
    Atomics.store(this.#words, word, value);
  }
}
