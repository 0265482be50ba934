/*
 * Pins the line between lost connections and bugs for single messages, thrown values and whole
 * error events, each from literal inputs.
 */
import { describe, expect, it } from 'vitest';
import {
  isConnectionLifecycleError,
  isTransportNoiseEvent,
  isTransportNoiseMessage,
} from './transport-noise';

describe('transport noise', () => {
  // A server status outweighs a token, but "code" must start a word: "barcode 123" has no boundary
  // before it and stays noise. Tokens match by case, hence the lowercase row.
  it.each([
    ['read ECONNRESET', true],
    ['read ECONNRESET (503)', false],
    ['fetch failed, status 404', false],
    ['code=500 socket hang up', false],
    ['barcode 123 fetch failed', true],
    ['fetch failed after 1200 ms', true],
    ['econnreset', false],
    ['', false],
    [null, false],
  ])('%j: %s', (text, noise) => {
    expect(isTransportNoiseMessage(text)).toBe(noise);
  });

  // The first is lost by its name alone, before its message is read. Causes are followed one
  // level, no deeper.
  it.each([
    [
      'a failed subscription, whatever it says',
      { name: 'ErrorWithSubackPacket', message: 'status 500' },
      true,
    ],
    [
      'a clean error with a lost cause',
      { message: 'Sync failed', cause: { code: 'ETIMEDOUT' } },
      true,
    ],
    ['a cause of a cause', { message: 'x', cause: { cause: { code: 'ETIMEDOUT' } } }, false],
    ['a defect', new TypeError('x is undefined'), false],
    ['nothing', undefined, false],
  ])('%s', (_, failure, lost) => {
    expect(isConnectionLifecycleError(failure)).toBe(lost);
  });

  it('keeps an event with one exception that is a defect', () => {
    const lost = { type: 'TypeError', value: 'fetch failed' };
    expect(isTransportNoiseEvent([lost])).toBe(true);
    expect(isTransportNoiseEvent([lost, { type: 'Error', value: 'row without id' }])).toBe(false);
    // `every` would be true of an empty list, so this rests on the length check before it.
    expect(isTransportNoiseEvent([])).toBe(false);
  });
});
