import { logger } from '@main/logger';
import type { StoreDatabase } from '../store/connection';

export interface LocalReadCache {
  clearCache(): void;
}

/** Knows every cache of mirror reads without keeping any of them alive. */
export class LocalReadCacheLifecycle {
  private readonly references = new Set<WeakRef<LocalReadCache>>();

  register(cache: LocalReadCache): () => void {
    for (const reference of this.references) {
      if (!reference.deref()) this.references.delete(reference);
    }
    const reference = new WeakRef(cache);
    this.references.add(reference);
    return () => {
      this.references.delete(reference);
    };
  }

  clear(): void {
    for (const reference of [...this.references]) {
      if (!this.references.has(reference)) continue;
      const cache = reference.deref();
      if (!cache) {
        this.references.delete(reference);
        continue;
      }
      try {
        cache.clearCache();
      } catch {
        logger.warn('[LocalReadCache] Cache cleanup failed');
      }
    }
  }
}

const localReadCaches = new LocalReadCacheLifecycle();

/** Has `cache` emptied whenever the meaning of cached reads may have changed. */
export const registerLocalReadCache = (cache: LocalReadCache): (() => void) =>
  localReadCaches.register(cache);

export const clearLocalReadCaches = (): void => localReadCaches.clear();

/**
 * Changes with every write of this connection, every commit of another one and every change of
 * the schema. Null inside a transaction, whose writes may still be undone.
 */
export function sqliteReadRevision(db: StoreDatabase): string | null {
  if (!db.open || db.inTransaction) return null;
  try {
    const changes = db.prepare('SELECT total_changes()').pluck().get();
    const data = db.pragma('data_version', { simple: true });
    const schema = db.pragma('schema_version', { simple: true });
    return `${changes}:${data}:${schema}`;
  } catch {
    return null;
  }
}
