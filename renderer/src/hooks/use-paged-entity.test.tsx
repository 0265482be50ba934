/*
 * Runs the paged list hook against a fake library whose size and health each test can change
 * midway. The tests cover the position after a new search, after deletions and after a failed
 * read, and the limits of the page size.
 */
import type { PageQuery } from '@shared/mirror/page-query';
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { usePagedEntity } from './use-paged-entity';

// Without a user and a company the hook reads nothing.
signedIn();

/** A library of `total` rows; `asked` records the pages that were read. */
function listOf(total: number, props: { search: string; pageSize?: number }) {
  stubBridge();
  const library = {
    total,
    isBroken: false,
    asked: [] as (readonly [offset: unknown, limit: unknown])[],
  };
  const getPageAdvanced = async ({ offset = 0, limit = 0, search }: PageQuery) => {
    library.asked.push([offset, limit]);
    if (library.isBroken) return { success: false, error: 'Broken' };
    // An offset past the end gives no rows but still the true total, from which the hook finds the
    // last page.
    const count = Math.max(0, Math.min(limit, library.total - offset));
    const items = Array.from({ length: count }, (_, index) => ({
      id: `${search}${offset + index}`,
    }));
    return { success: true, data: { items, total: library.total } };
  };
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const { cache, wrapper } = withCache();
  const list = renderHook(
    ({ search, pageSize }: typeof props) =>
      usePagedEntity('tasks', { search }, pageSize === undefined ? {} : { pageSize }),
    {
      initialProps: props,
      wrapper,
    },
  );
  const paging = () => list.result.current.paging;
  const settled = () => waitFor(() => expect(paging().isFetching).toBe(false));
  return { library, cache, list, paging, settled };
}

it('begins a new search at its first page, in the same render', async () => {
  const { library, list, paging, settled } = listOf(205, { search: 'a' });
  await settled();
  // A fraction is cut off: page 3 begins at row 150, and since 4 × 50 is less than 205 there is a
  // next one.
  act(() => paging().setPageIndex(3.7));
  await settled();
  expect(paging()).toMatchObject({ pageIndex: 3, canPrevious: true, canNext: true, total: 205 });
  list.rerender({ search: 'b' });
  expect(paging().pageIndex).toBe(0);
  // The former rows stay until the new ones are there.
  expect(list.result.current.data?.items[0]?.id).toBe('a150');
  await settled();
  expect(list.result.current.data?.items[0]?.id).toBe('b0');
  // The search for `b` asked for offset 0 straight away, never for 150.
  expect(library.asked.map(([offset]) => offset)).toEqual([0, 150, 0]);
  // The position of the first search was forgotten, so returning to it doesn't lead back to page
  // 3.
  list.rerender({ search: 'a' });
  expect(paging().pageIndex).toBe(0);
});

it('goes back to the last page that is left when rows are deleted', async () => {
  // 151 rows make four pages, the last with a single row.
  const { library, cache, paging, settled } = listOf(151, { search: '' });
  await settled();
  act(() => paging().setPageIndex(3));
  await settled();
  // With 60 rows left, page 3 is empty and the last page is ceil(60 / 50) - 1 = 1.
  library.total = 60;
  await act(() => cache.invalidateQueries());
  await waitFor(() => expect(paging()).toMatchObject({ pageIndex: 1, canNext: false, total: 60 }));
});

it('leaves the way back from a page that cannot be read', async () => {
  // Keeps the expected failure out of the test output.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { library, list, paging, settled } = listOf(205, { search: '' });
  await settled();
  library.isBroken = true;
  act(() => paging().setPageIndex(1));
  await waitFor(() => expect(list.result.current.error).not.toBeNull());
  // The failed page brings no total, so the one remembered from the first page is shown.
  expect(paging()).toMatchObject({ total: 205, canPrevious: true });
  logged.mockRestore();
});

// Sizes are held between 1 and 200, so 0 becomes 1 and 500 becomes 200.
it.each([
  [0, 1],
  [500, 200],
])('takes a page size of %i for %i', async (pageSize, limit) => {
  const { library, settled } = listOf(3, { search: '', pageSize });
  await settled();
  expect(library.asked[0]).toEqual([0, limit]);
});
