/*
 * Exercises the media cache against real files in temporary folders, while a fake clock drives
 * expiry, order of use and the delayed index write. Each test starts with an empty cache and a
 * ten-byte source, stores copies under short keys, and then compares the names left in the folder
 * or the entries in the index. Restarts are imitated by opening a second cache on the same folder,
 * which sees only what the first has written to disk.
 */
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { captureLog } from '@main/testing/captured-log';
import { temporaryFolder } from '@main/testing/temporary-folder';
import type { MediaCategory } from '@shared/media/media-category';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setHealthMediaGuard } from '../persistence/health/media-guard';
import { FileCacheService } from './file-cache-service';

const DAY_MS = 86_400_000;

captureLog();

let cacheDir: string;
let source: string;
let cache: FileCacheService;

/**
 * Three ten-byte files fill the 30 bytes exactly, so a fourth forces one out.
 */
const open = () => new FileCacheService({ cacheDir, maxSizeBytes: 30 });
const files = () => readdirSync(cacheDir).filter((name) => name !== 'cache-index.json');
const indexPath = () => join(cacheDir, 'cache-index.json');
const index = (): Record<string, unknown>[] => JSON.parse(readFileSync(indexPath(), 'utf8'));

async function store(key: string, category: MediaCategory = 'default') {
  await cache.cacheFile(key, source, `https://media.example/${key}`, category);
  // Gives each file its own time of use; with equal times the eviction order would not be tested.
  vi.advanceTimersByTime(1);
}

beforeEach(() => {
  vi.useFakeTimers();
  cacheDir = temporaryFolder();
  // Kept out of the cache folder, because opening a cache deletes files there that its index
  // doesn't name.
  source = join(temporaryFolder(), 'ten-bytes');
  writeFileSync(source, '0123456789');
  cache = open();
});
afterEach(() => {
  setHealthMediaGuard(() => true);
  vi.useRealTimers();
});

it.each([
  [6, ['chat', 'default', 'exercise']],
  [8, ['chat', 'exercise']],
  [15, ['exercise']],
])('after %i days and a restart it keeps %j', async (days, kept) => {
  for (const category of ['chat', 'default', 'exercise'] as const) await store(category, category);
  // The jump also fires the pending index write. Without it the reopened cache would find no
  // entries and delete all three files.
  vi.advanceTimersByTime(days * DAY_MS);
  open();
  expect(files()).toEqual(kept);
});

it.each([
  ['default', ['a', 'c', 'd']],
  ['exercise', ['a', 'b', 'd']],
] as const)('a new %s file evicts the least recently used that it may', async (category, kept) => {
  await store('a');
  await store('b', 'exercise');
  await store('c');
  // Leaves `b` as the least recently used. A default file evicts it, but a permanent one spares
  // other permanent files and takes `c` instead.
  cache.getCachedFilePath('a');
  await store('d', category);
  expect(files()).toEqual(kept);
});

it('stores a file that is larger than the ceiling', async () => {
  await store('a');
  writeFileSync(source, 'x'.repeat(40));
  await store('b');
  expect(cache.getCacheStats()).toMatchObject({ totalFiles: 1, totalSizeBytes: 40 });
});

it('heals the index when a file has vanished, with one delayed write', async () => {
  await store('a');
  await store('b');
  rmSync(join(cacheDir, 'a'));
  expect(cache.getCachedFilePath('a')).toBeNull();
  expect(existsSync(indexPath())).toBe(false);
  vi.advanceTimersByTime(1000);
  expect(index()).toMatchObject([{ fileId: 'b' }]);
});

it('deletes the files that a broken index no longer names', async () => {
  await store('a');
  writeFileSync(indexPath(), '[{"fileId":');
  expect(open().getCacheStats()).toEqual({ totalFiles: 0, totalSizeBytes: 0 });
  expect(files()).toEqual([]);
});

it('finishes a purge past an entry outside the folder, and leaves that file alone', async () => {
  for (const key of ['a', 'b', 'c']) await store(key);
  cache.flushCacheIndex();
  const [a, b, c] = index();
  writeFileSync(indexPath(), JSON.stringify([{ ...a, localPath: source }, b, { ...c, later: 1 }]));
  cache = open();
  // Set after opening, since the constructor purges too and would only log the error expected
  // below.
  setHealthMediaGuard((reference) => reference.endsWith('c'));
  expect(() => cache.purgeWithdrawnHealthMedia()).toThrow('Invalid cached media path');
  expect(existsSync(source)).toBe(true);
  expect(files()).toEqual(['c']);
  expect(index()).toMatchObject([{ fileId: 'c', later: 1 }]);
});

it.each([
  ['Identity changed', () => cache.forgetAccount()],
  ['Health media withdrawn', () => setHealthMediaGuard(() => false)],
])('keeps nothing of a copy that is overtaken: %s', async (_, overtake) => {
  // Not awaited, so the overtaking call runs during the copy and the check after it must reject.
  const storing = store('a');
  overtake();
  await expect(storing).rejects.toThrow();
  expect(files()).toEqual([]);
});
