/*
 * Checks with real timers that inOrder keeps the given order.
 */
import { setTimeout as pause } from 'node:timers/promises';
import { expect, it } from 'vitest';
import { inOrder } from './parcel';

it('uses parcels in order, whichever is ready first, and at once when none is waiting', async () => {
  const used: string[] = [];
  const deliver = inOrder((parcel: string) => used.push(parcel));
  deliver('first');
  deliver(pause(20, 'slow'));
  deliver('small');
  deliver(Promise.resolve('quick'));
  // 'small' is ready, but it queues behind 'slow'.
  expect(used).toEqual(['first']);
  // Outlasts the 20 ms parcel, so the queue is empty and 'last' is used at once.
  await pause(40);
  deliver('last');
  expect(used).toEqual(['first', 'slow', 'small', 'quick', 'last']);
});
