/*
 * Keeps the ordered ids of result lists per database connection, so that another page of the same
 * list needn't be computed again. A caller gets the current cache first, looks its key up and
 * retains the ids after a miss. The lists are bounded both in number and in bytes.
 */
import type { StoreDatabase } from '../store/connection';
import { sqliteReadRevision } from './read-caches';

const PAGE_CACHE_ENTRIES = 32;
const PAGE_CACHE_BYTES = 8 * 1024 * 1024;

interface PageIds {
  readonly ids: readonly string[];
  readonly bytes: number;
}

/**
 * Ordered row ids of whole result lists, least recently used first, valid for one read revision.
 */
export interface PageIdCache {
  readonly stamp: string;
  readonly entries: Map<string, PageIds>;
  bytes: number;
}

/**
 * Weak keys let a connection that is no longer used be collected together with its cache.
 */
const caches = new WeakMap<StoreDatabase, PageIdCache>();

/** The connection's cache, emptied by any write since; null when nothing may be kept now. */
export function currentPageCache(db: StoreDatabase): PageIdCache | null {
  const stamp = sqliteReadRevision(db);
  if (stamp === null) return null;
  const held = caches.get(db);
  if (held?.stamp === stamp) return held;
  // A new object replaces the outdated one, so ids added to a cache obtained before a write are
  // not found afterwards.
  const fresh: PageIdCache = { stamp, entries: new Map(), bytes: 0 };
  caches.set(db, fresh);
  return fresh;
}

export function cachedPageIds(cache: PageIdCache, key: string): readonly string[] | undefined {
  const entry = cache.entries.get(key);
  if (!entry) return undefined;
  // A Map iterates in order of insertion; taking the entry out and putting it back makes it the
  // last to be evicted.
  cache.entries.delete(key);
  cache.entries.set(key, entry);
  return entry.ids;
}

export function retainPageIds(cache: PageIdCache, key: string, ids: readonly string[]): void {
  const bytes = Buffer.byteLength(key) + Buffer.byteLength(JSON.stringify(ids));
  // A list larger than the whole budget would push out every other entry and still not fit.
  if (bytes > PAGE_CACHE_BYTES) return;
  // Evicts from the least recently used end until both limits leave room. With 32 small lists
  // held, one goes and the new one becomes the 32nd.
  for (const [oldest, entry] of cache.entries) {
    if (cache.entries.size < PAGE_CACHE_ENTRIES && cache.bytes + bytes <= PAGE_CACHE_BYTES) break;
    cache.entries.delete(oldest);
    cache.bytes -= entry.bytes;
  }
  cache.entries.set(key, { ids, bytes });
  cache.bytes += bytes;
}
