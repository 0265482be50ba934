/**
 * The words that the main thread writes and the watchdog reads while the main thread is blocked:
 * a header, the operations in progress, and the latest completed ones.
 */
import type { NameKey } from '@shared/performance/timing';

export const HEADER_WIDTH = 8;
export const SLOT_COUNT = 64;
export const SLOT_WIDTH = 12;
export const COMPLETED_COUNT = 32;
export const COMPLETED_WIDTH = 14;
export const COMPLETED_OFFSET = HEADER_WIDTH + SLOT_COUNT * SLOT_WIDTH;
const RING_WORDS = COMPLETED_OFFSET + COMPLETED_COUNT * COMPLETED_WIDTH;

export const HEADER = { heartbeat: 0, suppressed: 1, previousHeartbeat: 2, epoch: 3 } as const;

/** Word 0 of a slot or an entry is its token: 0 while it is free or being written. */
export const WORD = {
  operation: 1,
  time: 2,
  count: 8,
  bytes: 9,
  cacheHit: 10,
  duration: 12,
  outcome: 13,
} as const;

/** Names are stored as their position in the catalogue, from 1. */
export const NAME_WORDS = [
  ['table', 3],
  ['channel', 4],
  ['screen', 5],
  ['catalog', 6],
  ['phase', 7],
  ['queue', 11],
] as const satisfies readonly (readonly [NameKey, number])[];

export const ABSENT = -1;

export type RingCatalogs = Readonly<Record<NameKey | 'operations', readonly string[]>>;

export const createRing = () => new SharedArrayBuffer(RING_WORDS * Int32Array.BYTES_PER_ELEMENT);
export const slotAt = (index: number) => HEADER_WIDTH + index * SLOT_WIDTH;
export const completedAt = (index: number) => COMPLETED_OFFSET + index * COMPLETED_WIDTH;

/** The ring holds the low 32 bits of the monotonic clock, which wrap after 49.7 days. */
export const ageOf = (storedTime: number, now: number): number => (now - storedTime) >>> 0;
