import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useDoseHistory } from './use-dose-history';

signedIn();

const DAY = '2027-01-04';
const names = ['Creatine', 'Iron', 'Zinc'];
const items = names.map((name) => ({ id: name, name }));
const taken = names.map((name) => ({
  id: `taken ${name}`,
  plan_item_id: name,
  scheduled_date: DAY,
  scheduled_time: '08:00',
  status: 'COMPLETED',
}));

it.each([
  ['one computer', taken],
  ['another', taken.toReversed()],
])('lists doses of the same time alike on %s', async (_, rows) => {
  const entity = (name: string) => {
    const found = name === 'supplementCompletions' ? rows : items;
    const data = { items: found, total: found.length };
    return { getPageAdvanced: async () => ({ success: true, data }) };
  };
  vi.stubGlobal('api', { entity });
  const { result } = renderHook(() => useDoseHistory('c', DAY, DAY), withCache());
  await waitFor(() => expect(result.current.isRead).toBe(true));
  expect(result.current.doses.map(({ item }) => item?.name)).toEqual(names);
});
