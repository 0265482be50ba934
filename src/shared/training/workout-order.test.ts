/*
 * Checks that rows with equal numbers are sorted by age, whichever order they arrive in.
 */
import { expect, it } from 'vitest';
import { daysInPlaces, inDayOrder, inEntryOrder } from './workout-order';

/** Two colleagues have added one each, and each has stored the own one first. */
const added = ['2027-01-05T07:53:31.889Z', '2027-01-05T07:53:36.897Z'].map((created_at) => ({
  id: created_at,
  created_at,
  order_index: 4,
  day_index: 3,
}));

it('puts what two people have added to a plan in one order on both computers', () => {
  expect(inDayOrder(added.toReversed())).toEqual(inDayOrder(added));
  expect(inEntryOrder(added.toReversed())).toEqual(inEntryOrder(added));
});

it('keeps that order in a copy, whose days are all of one age', () => {
  // `daysInPlaces` turns the order by age into `order_in_day` 0 and 1, so the equal `created_at`
  // no longer decides anything.
  const copied = daysInPlaces(added.toReversed()).map((day) => ({ ...day, created_at: 'now' }));
  expect(inDayOrder(copied.toReversed()).map(({ id }) => id)).toEqual(added.map(({ id }) => id));
});
