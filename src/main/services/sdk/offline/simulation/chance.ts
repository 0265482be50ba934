/*
 * Turns one seed into a repeatable stream of numbers from which the other helpers draw. They share
 * a single state that moves on with each draw, so adding, dropping or reordering a call shifts the
 * results of later ones.
 */
import { uuidFromHex } from '@shared/core/uuid-from-hex';

/** Seeded randomness: the same seed gives the same history. */
export class Chance {
  private state: number;

  constructor(readonly seed: number) {
    this.state = seed >>> 0;
  }

  /** From 0 up to, but not including, 1. */
  next(): number {
    this.state = (this.state + 0x6d2b79f5) >>> 0;
    let mixed = this.state;
    mixed = Math.imul(mixed ^ (mixed >>> 15), mixed | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  }

  below(limit: number): number {
    return Math.floor(this.next() * limit);
  }

  /**
   * Both ends count: `between(3, 5)` adds 0, 1 or 2 to 3.
   */
  between(low: number, high: number): number {
    return low + this.below(high - low + 1);
  }

  happens(probability: number): boolean {
    return this.next() < probability;
  }

  /**
   * An empty list gives undefined, but still uses up a draw.
   */
  pick<T>(choices: readonly T[]): T | undefined {
    return choices[this.below(choices.length)];
  }

  /** One of the keys, each as likely as its weight says. */
  weighted<K extends string>(weights: Readonly<Record<K, number>>): K {
    const entries = Object.entries(weights) as [K, number][];
    let left = this.next() * entries.reduce((sum, [, weight]) => sum + weight, 0);
    for (const [key, weight] of entries) {
      left -= weight;
      // With weights 1 and 3, a draw of 0.5 starts at 2, then leaves 1, then -2: the second key.
      // The strict comparison keeps a key of weight 0 from being picked.
      if (left < 0) return key;
    }
    throw new Error('No choice with a weight');
  }

  uuid(): string {
    return uuidFromHex(Array.from({ length: 32 }, () => this.below(16).toString(16)).join(''));
  }
}
