/** The media cache: how often lookups write its index, and what a large video does to the loop. */
import { readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { INDEX_FILE } from '@main/services/files/cache-index';
import { FileCacheService } from '@main/services/files/file-cache-service';
import { type Figure, figure } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { list } from './measuring/sample-values';
import { longestStall, median, milliseconds } from './measuring/times';

const THUMBNAILS = 1200;

/**
 * Counts index writes by watching the file's modification time while the keys are looked up one
 * after another. Two writes between two looks count as one, so the result is a lower bound.
 */
async function indexWrites(folder: string): Promise<Figure> {
  const cacheDir = join(folder, 'thumbnails');
  const cache = new FileCacheService({ cacheDir });
  const source = join(folder, 'thumbnail');
  writeFileSync(source, Buffer.alloc(8000));
  const keys = list(THUMBNAILS, (n) => n.toString(16));
  for (const key of keys) await cache.cacheFile(key, source, `https://media.example/${key}`);
  cache.flushCacheIndex();
  // Keeps the filling of the cache apart from the lookups: the baseline is noted after this pause.
  await setTimeout(1100);

  const versions = new Set<number>();
  const noteVersion = () => versions.add(statSync(join(cacheDir, INDEX_FILE)).mtimeMs);
  let lookups = 0;
  noteVersion();
  const elapsed = await milliseconds(async () => {
    for (const key of keys) {
      // Adds up the lookups alone, while `elapsed` also spans the pauses and the looks at the
      // file.
      lookups += await milliseconds(() => cache.getCachedFilePath(key));
      await setTimeout(2);
      noteVersion();
    }
  });
  cache.forgetAccount();
  // The time noted before the first lookup is no write of the lookups, hence the minus one. Three
  // distinct times make 2 writes; over 2.5 s that is a ratio of 0.8, under the limit of 1.
  const writes = versions.size - 1;
  return {
    name: 'index writes a second while 1,200 thumbnails resolve',
    ratio: writes / (elapsed / 1000),
    limit: 1,
    note: `${writes} in ${(elapsed / 1000).toFixed(1)} s; the lookups took ${lookups.toFixed(0)} ms`,
  };
}

async function largeVideo(folder: string): Promise<Figure> {
  // One GiB has room for all three copies of 200 MiB together.
  const cache = new FileCacheService({ cacheDir: join(folder, 'videos'), maxSizeBytes: 2 ** 30 });
  const source = join(folder, 'video');
  writeFileSync(source, Buffer.alloc(200 * 2 ** 20, 1));
  const stalls: number[] = [];
  for (const key of ['a', 'b', 'c']) {
    stalls.push(await longestStall(() => cache.cacheFile(key, source, key)));
    cache.forgetAccount();
  }
  const copy = join(folder, 'copy');
  // Reading and writing synchronously blocks the loop throughout, so the duration of this copy is
  // itself one stall. If it takes 200 ms, the limit of 0.15 allows the cache 30 ms.
  const bare = await milliseconds(() => writeFileSync(copy, readFileSync(source)));
  rmSync(copy);
  return figure(
    'longest stall while a 200 MiB video is cached',
    { ours: median(stalls), bare },
    { limit: 0.15, bare: 'copied through memory' },
  );
}

export const run = () =>
  onStandInDesktop(
    async ({ app }): Promise<readonly Figure[]> => [
      await indexWrites(app.userData),
      await largeVideo(app.userData),
    ],
  );
