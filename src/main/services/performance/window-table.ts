/*
 * Keeps one entry per window, merged from successive batches, and a single one-second sample
 * budget shared by all windows. `note` writes the entries, `refresh` and `forget` adjust them, and
 * `all` and `newestHeap` read them. `admits` works on the budget alone and doesn't look at the
 * entries.
 */
import type { DesktopRendererPerformanceBatch, HeapReading } from '@shared/performance/timing';
import type { WatchedWindow } from './watchdog/protocol';

export const MAX_WINDOWS = 8;
const MAX_SAMPLES_A_SECOND = 128;

export interface TimedHeap extends HeapReading {
  /** Wall-clock time of its arrival. */
  readonly at: number;
}

interface WindowEntry extends WatchedWindow {
  readonly heap?: TimedHeap;
}

/** What the pages last reported, and how much they may report. */
export class WindowTable {
  readonly #entries = new Map<number, WindowEntry>();
  #budget = { since: Number.NEGATIVE_INFINITY, used: 0 };

  note(id: number, batch: DesktopRendererPerformanceBatch, now: number): void {
    const earlier = this.#entries.get(id);
    // A full table turns away new ids only; windows it already holds go on updating.
    if (!Number.isInteger(id) || id < 0 || (!earlier && this.#entries.size >= MAX_WINDOWS)) return;
    // A batch without a heartbeat keeps the earlier `at`, so its arrival doesn't count as a sign
    // of life.
    this.#entries.set(id, {
      id,
      at: earlier && !batch.heartbeat ? earlier.at : now >>> 0,
      visible: batch.visible,
      screen: batch.screen ?? earlier?.screen,
      heap: batch.heap ? { ...batch.heap, at: Date.now() } : earlier?.heap,
    });
  }

  admits(samples: number, now: number): boolean {
    // With 100 samples used in this second, 28 more fit; 29 are refused and not charged.
    if (now - this.#budget.since >= 1000) this.#budget = { since: now, used: 0 };
    if (this.#budget.used + samples > MAX_SAMPLES_A_SECOND) return false;
    this.#budget.used += samples;
    return true;
  }

  /** After a suspend, in which no page could send a heartbeat. */
  refresh(now: number): void {
    for (const [id, entry] of this.#entries) this.#entries.set(id, { ...entry, at: now >>> 0 });
  }

  forget(id: number): void {
    this.#entries.delete(id);
  }

  all(): readonly WindowEntry[] {
    return [...this.#entries.values()];
  }

  newestHeap(): TimedHeap | undefined {
    return this.all()
      .flatMap(({ heap }) => heap ?? [])
      .sort((a, b) => b.at - a.at)[0];
  }
}
