/*
 * Tests how page reads reuse cached id lists, which lists the cache gives up, and how registered
 * caches are emptied. The first two tests work on the cache of the store's connection, which is
 * exchanged after a write and absent inside a transaction. The last one uses a lifecycle of its
 * own, so no other registered cache takes part.
 */
import { expect, it, vi } from 'vitest';
import { eachTestStore } from '../testing/each-test-store';
import { selectBasicPage } from './basic-page';
import { currentPageCache, retainPageIds } from './page-id-cache';
import { LocalReadCacheLifecycle } from './read-caches';

const held = eachTestStore();
const note = (n: number) => ({
  id: `00000000-0000-4000-8000-00000000000${n}`,
  content: `Note ${n}`,
});

it('keeps the order of a list until anything is written', () => {
  const page = (offset: number) =>
    selectBasicPage(held.db, 'client_notes', {
      orderBy: 'content',
      orderDir: 'DESC',
      offset,
      limit: 1,
    });
  held.store.storeRows('client_notes', [note(1), note(2)]);
  expect(page(0)).toEqual({ ids: [note(2).id], total: 2 });
  const cache = currentPageCache(held.db);
  // Another offset of the same list is served from the one entry, as the size of 1 below shows.
  expect(page(1)).toEqual({ ids: [note(1).id], total: 2 });
  expect([currentPageCache(held.db) === cache, cache?.entries.size]).toEqual([true, 1]);

  held.store.storeRows('client_notes', [note(3)]);
  expect(page(0)).toEqual({ ids: [note(3).id], total: 3 });
  held.store.atomicWrite(() => {
    held.store.storeRows('client_notes', [note(4)]);
    // Inside a transaction the read revision is null, so the page is queried afresh and sees the
    // uncommitted note 4.
    expect(currentPageCache(held.db)).toBeNull();
    expect(page(0)).toEqual({ ids: [note(4).id], total: 4 });
  });
});

it('evicts the least recently used list', () => {
  const cache = currentPageCache(held.db);
  if (!cache) throw new Error('Outside a transaction there is a cache');
  // Two lists of this size fit together, a third doesn't: adding c pushes out a. A list too large
  // by itself is not kept and pushes out nothing.
  const ids = ['x'.repeat(3 * 1024 * 1024)];
  for (const key of ['a', 'b', 'c']) retainPageIds(cache, key, ids);
  expect([...cache.entries.keys()]).toEqual(['b', 'c']);
  retainPageIds(cache, 'too large', ['x'.repeat(9 * 1024 * 1024)]);
  expect([...cache.entries.keys()]).toEqual(['b', 'c']);
});

it('empties every registered cache, whatever one of them does', () => {
  const caches = new LocalReadCacheLifecycle();
  const broken = {
    clearCache: () => {
      throw new Error('private');
    },
  };
  const [last, gone] = [{ clearCache: vi.fn() }, { clearCache: vi.fn() }];
  // Registered first, so that the call of last proves that clearing goes on after a failure.
  caches.register(broken);
  const release = caches.register(gone);
  caches.register(last);
  release();
  caches.clear();
  expect(last.clearCache).toHaveBeenCalledOnce();
  expect(gone.clearCache).not.toHaveBeenCalled();
  // The logged line leaves out the text of the error.
  expect(held.log.lines('warn')).toEqual(['[LocalReadCache] Cache cleanup failed']);
});
