/*
 * Sends values through encoding, batching and decoding and expects them back unchanged, first with
 * generated data and then with chosen edge cases. Values that cannot be copied are tested on
 * `encodeValue` alone, since it has to throw before anything is posted.
 */
import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { decodeValue, encodeValue } from './codec';
import { gatherTexts, textsOf } from './parcel';

/** A value's round trip: encoded, and batched with another. */
function travel(value: unknown): unknown {
  const parcels: string[] = [];
  // Holds the scheduled callbacks, so both texts are posted before the batch is released.
  const turn: (() => void)[] = [];
  const post = gatherTexts(
    (run) => turn.push(run),
    (parcel) => parcels.push(parcel),
  );
  // JSON escapes the line break, so the encoded neighbour contains no raw one.
  post(encodeValue('line\nbreak'));
  post(encodeValue(value));
  for (const run of turn) run();
  expect(parcels).toHaveLength(1);
  return decodeValue(textsOf(parcels[0] ?? '')[1] ?? '');
}

describe('values between a page and the main process', () => {
  it('arrive as they were sent', () => {
    const bytes = fc.uint8Array();
    // Adding zero turns -0, which JSON doesn't know, into 0.
    const number = fc.double().map((drawn) => drawn + 0);
    const leaf = fc.oneof(fc.string(), number, fc.boolean(), fc.constant(null), bytes);
    // `$` is the codec's own mark key, so such a record must be wrapped to survive.
    const key = fc.oneof(fc.string(), fc.constantFrom('$', 'value', 'toString'));
    const { value } = fc.letrec((tie) => ({
      value: fc.oneof(
        { depthSize: 'small' },
        leaf,
        fc.array(tie('value')),
        fc.dictionary(key, tie('value'), { noNullPrototype: true }),
      ),
    }));
    fc.assert(
      fc.property(value, (sent) => {
        expect(travel(sent)).toEqual(sent);
      }),
    );
  });

  // Plain JSON would change these: `[NaN, Infinity]`, for one, would arrive as `[null, null]`.
  it.each([
    ['undefined', undefined],
    ['a hole among arguments', ['id', undefined, 3]],
    ['a date', { at: new Date(86_400_000) }],
    ['numbers without a JSON form', [Number.NaN, Number.POSITIVE_INFINITY]],
    ['bytes in a record', { body: new Uint8Array([0, 127, 255]) }],
    ['data that looks like a mark', { $: 'bytes', value: 'no bytes' }],
  ])('keep %s', (_, value) => {
    expect(travel(value)).toEqual(value);
  });

  it('encode only the bytes of a view, not its whole buffer', () => {
    // The view starts at offset 1 and is 2 long, yet shares all 4 bytes.
    const whole = new Uint8Array([1, 2, 3, 4]);
    expect(travel(whole.subarray(1, 3))).toEqual(new Uint8Array([2, 3]));
  });

  it.each([
    ['a function', { save: () => 1 }],
    ['a map, which would arrive empty', new Map([[1, 2]])],
    [
      'a value that holds itself',
      (() => {
        const self: Record<string, unknown> = {};
        self.self = self;
        return self;
      })(),
    ],
  ])('refuse %s', (_, value) => {
    // Endless recursion would throw a `RangeError` and fail here.
    expect(() => encodeValue(value)).toThrow(TypeError);
  });
});
