/*
 * Checks what an item save sends when a colleague has changed the same item while its form was
 * open. Each case opens the form on the old item, changes the stored one, saves the user's edit
 * and compares the arguments of the update call. Changes that don't touch the dose stand side by
 * side; rival changes to the dose are never mixed.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { type ItemFormData, toItemForm } from '../lib/item-form';
import { toPlanItemView } from '../lib/supplement-records';
import { usePlanRecord } from './use-editor-record';
import { useItemEditing } from './use-item-editing';

signedIn();

/**
 * These columns travel together. An edit of the amount from 5 to 10 still sends the name, unit,
 * rule and times, because an amount means little without them.
 */
const DOSE = {
  ...{ name: 'Iron', brand: null, amount: 5, unit: 'mg', dosage: null },
  ...{ rrule_string: '', scheduled_times: ['08:00'] },
};

// The saved list holds the arguments after the id. One object is a plain update; an empty object
// followed by a second one changes nothing and hands over the user's dose as the version that
// lost.
it.each<readonly [string, theirs: object, own: Partial<ItemFormData>, saved: readonly object[]]>([
  [
    'the comment of a colleague stand beside another amount',
    { comment: 'After a meal' },
    { amount: '10' },
    [{ ...DOSE, amount: 10 }],
  ],
  [
    'both doses whole where another part was edited',
    { amount: 1 },
    { dosage: '400 mg' },
    [{}, { ...DOSE, dosage: '400 mg' }],
  ],
  ...[
    { name: 'Zinc' },
    { brand: 'Weaker' },
    { unit: 'ml' },
    { scheduled_times: ['08:00:00', '20:00:00'] },
    { rrule_string: 'FREQ=WEEKLY' },
  ].map(
    (theirs) =>
      [
        `both doses whole, for the user to choose: ${Object.keys(theirs)}`,
        theirs,
        { amount: '10' },
        [{}, { ...DOSE, amount: 10 }],
      ] as const,
  ),
])('lets %s', async (_, theirs, own, saved) => {
  const item = { id: 'iron', name: 'Iron', amount: 5, unit: 'mg', scheduled_times: ['08:00:00'] };
  // The stubs read through this object at call time, so replacing its item changes what the next
  // read returns.
  const mirror = { item };
  const update = vi.fn(async () => ok(mirror.item));
  stubBridge();
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      get: async () => ok(name === 'supplementPlanItems' ? mirror.item : { id: 'plan' }),
      getPageAdvanced: async () => ok({ items: [mirror.item], total: 1 }),
      update,
    }),
  });
  const usage = { saved() {}, targetEdited() {} };
  const { result } = renderHook(() => useItemEditing(usePlanRecord('plan'), usage), withCache());
  // Saving before the record has been read would be refused as blocked.
  await expect.poll(() => result.current.items).toHaveLength(1);
  const opened = toPlanItemView(item);
  act(() => result.current.setForm({ item: opened }));
  // Must come after the form was opened and before the save. The hook still holds the old item,
  // and only a fresh read can reveal the colleague's change.
  mirror.item = { ...item, ...theirs };
  const initial = toItemForm(opened, 'en');
  await act(() => result.current.save({ ...initial, ...own }, initial));
  expect(update.mock.calls).toEqual([['iron', ...saved]]);
});
