/*
 * Checks when a cached result stops being served and which entry makes room for a new one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { RevisionResultCache } from './revision-result-cache';

afterEach(() => {
  vi.useRealTimers();
});

// Tokyo is nine hours ahead of UTC, so 15:01 is already 00:01 of the next day there. Only three
// minutes have passed, so the day ends the entry and not its five-minute lifetime.
it.each([
  ['a moment later', '14:58:30', '1', { n: 1 }],
  ['under another revision', '14:58:30', '2', null],
  ["after the client's midnight", '15:01:00', '1', null],
  ['after the clock was set back', '14:57:00', '1', null],
])('a result is served or not: %s', (_, time, revision, expected) => {
  const cache = new RevisionResultCache();
  vi.setSystemTime('2026-10-01T14:58:00Z');
  const value = { n: 1 };
  cache.set('key', '1', value, 'Asia/Tokyo');
  // Must not reach the cache, which took its copy in set.
  value.n = 2;
  vi.setSystemTime(`2026-10-01T${time}Z`);
  expect(cache.get('key', revision)).toEqual(expected);
});

it.each([{ maxEntries: 2 }, { maxBytes: 300 }])('drops the least recently used at %j', (limits) => {
  const cache = new RevisionResultCache<number>(limits);
  cache.set('a', '1', 1, 'UTC');
  cache.set('b', '1', 2, 'UTC');
  // Makes b the least recently used.
  cache.get('a', '1');
  cache.set('c', '1', 3, 'UTC');
  expect(['a', 'b', 'c'].map((key) => cache.get(key, '1'))).toEqual([1, null, 3]);
});
