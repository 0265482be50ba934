/*
 * Loads and saves the list of cached media as a JSON array. Dates are written as ISO text and
 * turned back into Date objects on reading, so the rest of the program handles only typed entries.
 */
import { existsSync, readFileSync } from 'node:fs';
import { z } from 'zod';
import { logger } from '../../logger';
import { writeFileAtomically } from '../atomic-file';

export const INDEX_FILE = 'cache-index.json';

/**
 * Text is required first, since coercion alone would turn null into 1970.
 */
const instant = z.string().pipe(z.coerce.date());

/** Loose, so that fields written by a newer version survive a save. */
const cacheEntry = z.looseObject({
  fileId: z.string(),
  localPath: z.string(),
  originalUrl: z.string(),
  cachedAt: instant,
  lastAccessed: instant,
  fileSize: z.number(),
  mediaCategory: z.string(),
  playbackKind: z.string().optional(),
  playbackIdentity: z.string().optional(),
  expiresAt: instant.optional(),
});

export type CacheEntry = z.infer<typeof cacheEntry>;

/** Never throws: whatever can't be read is simply fetched again. */
export function readCacheIndex(path: string): CacheEntry[] {
  if (!existsSync(path)) return [];
  try {
    const items = z.array(z.unknown()).parse(JSON.parse(readFileSync(path, 'utf8')));
    // Checked one by one, so that a damaged entry costs only itself and not the whole index.
    return items.flatMap((item) => cacheEntry.safeParse(item).data ?? []);
  } catch (error) {
    logger.error('Failed to load cache index:', error);
    return [];
  }
}

export function writeCacheIndex(path: string, entries: Iterable<CacheEntry>): void {
  // Spread first, because an iterator would be serialized as an empty object.
  writeFileAtomically(path, JSON.stringify([...entries], null, 2));
}
