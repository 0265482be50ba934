import { createHash } from 'node:crypto';
import { uuidFromHex } from '@shared/core/uuid-from-hex';
import { DAY_MS } from '@shared/days/civil-day';
import { type Instant, instantOf } from '../clock';

/** Numbers from 0 up to 1, always the same ones for the same start. */
export type Dice = () => number;

export const diceOf = (start: number): Dice => {
  let state = start >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
};

export function pick<T>(dice: Dice, items: readonly T[]): T {
  const item = items[Math.floor(dice() * items.length)];
  if (item === undefined) throw new Error('Nothing to pick from');
  return item;
}

/** A whole number between the two, both included. */
export const between = (dice: Dice, low: number, high: number): number =>
  low + Math.floor(dice() * (high - low + 1));

/**
 * What all demo data are made from. Ids and random numbers derive from names, not from a sequence,
 * so that one more row in one place changes nothing elsewhere. Every demo tells the same story, but
 * under ids of its own: a workstation never mistakes a new demo's people for those it has mirrored
 * before.
 */
export class Seed {
  readonly #midnight: number;

  constructor(
    private readonly realm: string,
    readonly now: Date,
  ) {
    this.#midnight = Math.floor(now.getTime() / DAY_MS) * DAY_MS;
  }

  id(...words: readonly (string | number)[]): string {
    return uuidFromHex(hash(this.realm, words).toString('hex'));
  }

  dice(...words: readonly (string | number)[]): Dice {
    return diceOf(hash('dice', words).readUInt32BE(0));
  }

  /** The civil date that many days from today. */
  day(offset: number): string {
    return new Date(this.#midnight + offset * DAY_MS).toISOString().slice(0, 10);
  }

  /** A time of that day (UTC), but never one that is still to come. */
  instant(offset: number, hour = 8, minute = 0): Instant {
    return instantOf(Math.min(this.time(offset, hour, minute), this.now.getTime()));
  }

  /** A time of that day in milliseconds, also in the future. */
  time(offset: number, hour = 0, minute = 0): number {
    return this.#midnight + offset * DAY_MS + (hour * 60 + minute) * 60_000;
  }
}

const hash = (realm: string, words: readonly (string | number)[]): Buffer =>
  createHash('sha1')
    .update([realm, ...words].join('/'))
    .digest();
