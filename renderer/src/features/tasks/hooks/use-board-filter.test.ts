/*
 * Takes the board's filter through the life of a smart list: applied from the tab's params,
 * changed, overridden by a picked day, and deleted.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useBoardFilter } from './use-board-filter';

signedIn();

it("follows a smart list that a colleague changes, and returns to a trainer's own tasks without it", async () => {
  // The stub reads this variable on every call, so assigning it and invalidating the cache acts as
  // a colleague's change.
  let items = [{ id: 'l', name: 'Urgent', is_shared: true, filter_criteria: { priority: 'low' } }];
  const getPageAdvanced = async () => ok({ items, total: items.length });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const { cache, wrapper } = withCache();
  const params = { smartListId: 'l' };
  const { result } = renderHook(() => useBoardFilter(params), { wrapper });
  const shows = (listId: string, priority: string) =>
    waitFor(() => expect(result.current).toMatchObject({ listId, criteria: { priority } }));
  await shows('l', 'low');
  const filter_criteria = { priority: 'high', overdue: true };
  items = items.map((list) => ({ ...list, filter_criteria }));
  await act(() => cache.invalidateQueries());
  await shows('l', 'high');
  // Nobody has picked a day yet; this one comes from the list's `overdue`.
  expect(result.current.day).toBe('overdue');
  act(() => result.current.setDay('upcoming'));
  expect(result.current.day).toBe('upcoming');
  // With the list gone its id no longer counts, although the params still name it, and the
  // criteria fall back to the account's own tasks.
  items = [];
  await act(() => cache.invalidateQueries());
  await shows('', '');
  expect(result.current.criteria.assigneeId).toBe(ACCOUNT.userId);
});
