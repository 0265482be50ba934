/*
 * Mounts the query and mutation hooks on a real cache, with the bridge and `window.api` replaced
 * by stubs. The tests follow a write from its reply to the caller: which queries are read again or
 * dropped, and in what order the user and the caller hear of it. The last one follows a read that
 * is put together from several pages.
 */
import type { PageQuery } from '@shared/mirror/page-query';
import { act, renderHook, waitFor } from '@testing-library/react';
import { toast } from 'sonner';
import { afterEach, expect, it, vi } from 'vitest';
import { queryKeys } from '@/lib/query/keys';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { useEntityDelete, useEntityPageAdvanced } from './use-entity';
import { useIpcMutation } from './use-ipc-mutation';
import { useIpcQuery } from './use-ipc-query';

afterEach(() => vi.restoreAllMocks());

/**
 * Whichever entity a hook asks for, it gets the same `accessor`. The cache is returned too, so
 * that a test can fill it and look into it.
 */
function mount<Result>(hook: () => Result, accessor: object = {}) {
  stubBridge();
  vi.stubGlobal('api', { entity: () => accessor });
  const { cache, wrapper } = withCache();
  return { cache, ...renderHook(hook, { wrapper }) };
}

it('ends a write when the screens show it: refreshed, confirmed, then the caller', async () => {
  const order: string[] = [];
  vi.spyOn(toast, 'success').mockImplementation((text) => order.push(String(text)));
  const read = async () => {
    // The delay makes the order telling: a write that didn't wait for the refresh would show its
    // message before the second "read".
    await new Promise((resolve) => setTimeout(resolve, 5));
    order.push('read');
    // The length is taken after the push, so the first read yields 1, which the test waits for
    // before it writes.
    return { success: true as const, data: order.length };
  };
  const save = async (name: string) => ({ success: true as const, data: name.toUpperCase() });
  const { cache, result } = mount(() => ({
    shown: useIpcQuery(['shown'], read),
    write: useIpcMutation(save, {
      invalidate: [['shown']],
      remove: [['gone']],
      successMessage: (saved, given) => `${given} is ${saved}`,
      onSuccess: (saved) => void order.push(`caller hears ${saved}`),
    }),
  }));
  await waitFor(() => expect(result.current.shown.data).toBe(1));
  cache.setQueryData(['gone'], 'old');
  await act(() => result.current.write.mutateAsync('ada'));
  expect(order).toEqual(['read', 'read', 'ada is ADA', 'caller hears ADA']);
  expect(cache.getQueryData(['gone'])).toBeUndefined();
});

// The number counts all reads, with the one on mounting. After a lost response the write may have
// happened, and a 409 says that the row is no longer as shown, so both read again and reach 2. A
// 422 says nothing against what is shown and stays at 1.
it.each([
  ['a lost response', { code: 'OUTCOME_UNKNOWN' }, 2],
  ['a refusal for what a colleague has done', { code: 'CONFLICT', status: 409 }, 2],
  ['a refusal of what was typed', { code: 'INVALID', status: 422 }, 1],
])('reads again what a failed write shows to be outdated: %s', async (_, refusal, reads) => {
  const read = vi.fn(async () => ({ success: true as const, data: 1 }));
  const save = async () => ({ success: false as const, error: 'No', ...refusal });
  const { result } = mount(() => ({
    shown: useIpcQuery(['shown'], read),
    write: useIpcMutation(save, { invalidate: [['shown']] }),
  }));
  await waitFor(() => expect(result.current.shown.data).toBe(1));
  await act(() => result.current.write.mutateAsync().catch(() => undefined));
  await waitFor(() => expect(result.current.shown.isFetching).toBe(false));
  expect(read).toHaveBeenCalledTimes(reads);
});

it('drops the query of a deleted row before the caller is notified', async () => {
  const onSuccess = vi.fn();
  const { cache, result } = mount(() => useEntityDelete('exercises', { onSuccess }), {
    delete: async () => ({ success: true, data: true }),
  });
  const key = queryKeys.entity.detail('exercises', 'del-1');
  cache.setQueryData(key, { id: 'del-1' });
  // The check sits in the callback because the moment matters: looking after `mutateAsync` would
  // also accept a query that is dropped later. The last expectation proves that the callback ran
  // at all.
  onSuccess.mockImplementation(() => expect(cache.getQueryData(key)).toBeUndefined());
  await act(() => result.current.mutateAsync('del-1'));
  expect(onSuccess).toHaveBeenCalledWith(true, 'del-1', undefined, expect.anything());
});

it('reads every page of a library, or fails as a whole', async () => {
  const asked: unknown[] = [];
  let broken = false;
  const getPageAdvanced = async ({ offset = 0, limit = 0 }: PageQuery) => {
    asked.push([offset, limit]);
    if (broken && offset > 0) return { success: false, error: 'The page is gone' };
    // Pages of 200 from 405 rows: offset 400 leaves min(200, 5) = 5, and `total` shows that no
    // fourth page is needed. Each id is the row's place in the whole library, so "404" below is
    // the last row of the last page.
    const items = Array.from({ length: Math.min(limit, 405 - offset) }, (_, i) => ({
      id: String(offset + i),
    }));
    return { success: true, data: { items, total: 405 } };
  };
  const all = () => {
    const options = { allPages: true, meta: { background: true } };
    const { data, error } = useEntityPageAdvanced('exercises', {}, options);
    return { data, error };
  };
  const { cache, result } = mount(all, { getPageAdvanced });
  await waitFor(() => expect(result.current.data?.items).toHaveLength(405));
  expect(asked).toEqual([
    [0, 200],
    [200, 200],
    [400, 200],
  ]);
  expect(result.current.data?.items[404]?.id).toBe('404');

  // The first page still succeeds from here on, so its 200 rows could pass for the whole library
  // if the error of the second were lost.
  broken = true;
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // A reset also clears the 405 rows that were read before. After a mere invalidation they would
  // stay as data beside the error.
  await act(() => cache.resetQueries());
  await waitFor(() => expect(result.current.error?.message).toBe('The page is gone'));
  expect(result.current.data).toBeUndefined();
});
