/*
 * Runs useDoseHistory against a stubbed api and checks two rules: the order of the doses does not
 * depend on the order of the rows, and each dose shows its item as it was prescribed when the dose
 * was taken.
 */
import { pastRowId } from '@shared/days/past-rows';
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

/**
 * Every entity but the completions answers with the same items, so the reads of live and of
 * deleted items both get them. Waiting for isRead matters, since the hook returns doses before all
 * its reads are in.
 */
async function historyOf(rows: readonly object[], items: readonly object[]) {
  const entity = (name: string) => {
    const found = name === 'supplementCompletions' ? rows : items;
    const data = { items: found, total: found.length };
    return { getPageAdvanced: async () => ({ success: true, data }) };
  };
  vi.stubGlobal('api', { entity });
  const { result } = renderHook(() => useDoseHistory('c', DAY, DAY), withCache());
  await waitFor(() => expect(result.current.isRead).toBe(true));
  return result.current.doses.map(({ item }) => item);
}

// All three doses share the day and 08:00, so only the name can decide: Creatine, Iron, Zinc from
// either order of rows.
it.each([
  ['one computer', taken],
  ['another', taken.toReversed()],
])('lists doses of the same time alike on %s', async (_, rows) => {
  expect((await historyOf(rows, items)).map((item) => item?.name)).toEqual(names);
});

it('names the dose that was taken before a change, though the trainer heard of it after', async () => {
  const id = '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8';
  // The change at 09:00 lies between the doses completed at 07:05 and 13:05. The first must
  // therefore show the past row's 600 mg and the second the live row's 400 mg.
  const change = `${DAY}T09:00:00Z`;
  const past = { id: pastRowId(id, '2027-01-03'), dosage: '600 mg', deleted_at: change };
  const rows = ['07:05', '13:05'].map((time) => ({
    ...{ ...taken[0], id: time, plan_item_id: id, scheduled_time: time },
    completed_at: `${DAY}T${time}:00Z`,
  }));
  const doses = await historyOf(rows, [{ id, dosage: '400 mg' }, past]);
  expect(doses.map((item) => item?.dosage)).toEqual(['600 mg', '400 mg']);
});
