/*
 * Drives the handler with a mocked clock and records whether each `next` ran inside the call or in
 * a later turn.
 */
import type { IPublishPacket } from 'mqtt';
import { expect, it, vi } from 'vitest';
import { pacedMessages } from './paced-messages';

it('goes on in another turn once the messages of one have taken long enough', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0);
  const packet: IPublishPacket = {
    cmd: 'publish',
    topic: '',
    payload: '',
    qos: 1,
    dup: false,
    retain: false,
  };
  let isOpen = true;
  const handle = pacedMessages(() => isOpen);
  const order: string[] = [];
  handle(packet, () => order.push('at once'));
  // 5 − 0 is not below the 5 ms budget, so this `next` waits for `setImmediate`, behind the
  // synchronous 'windows'.
  clock.mockReturnValue(5);
  handle(packet, () => order.push('after the windows'));
  order.push('windows');
  await new Promise(setImmediate);
  expect(order).toEqual(['at once', 'windows', 'after the windows']);

  // What is left of a connection that has ended comes again with the next one.
  clock.mockReturnValue(10);
  handle(packet, () => order.push('too late'));
  // Closed while the message is already deferred: `isOpen` is asked inside the callback.
  isOpen = false;
  await new Promise(setImmediate);
  expect(order).toHaveLength(3);
  clock.mockRestore();
});
