/*
 * Checks how a browser's textual call stack becomes the frames of a report, and that each way of
 * getting no stack ends in an empty list.
 */
import { expect, it } from 'vitest';
import { captureRendererHangStack } from './hang-stack';

const capture = (stack: string | null) =>
  captureRendererHangStack({ callStack: async () => stack });

it('keeps where a page hangs, without what its addresses carry', async () => {
  const stack = [
    'Error',
    '    at sort (https://app.localhost/app.js?user=1#/clients:10:5)',
    '    at data:text/javascript,secret:1:2',
    '    at async Page.load (https://app.localhost/boot.js:3:4)',
  ].join('\n');
  // The order is reversed, so the innermost call comes last. The 'Error' line matches no frame and
  // vanishes, the query and fragment are cut off, and the data address is replaced as a whole.
  expect(await capture(stack)).toEqual([
    { function: 'async Page.load', filename: 'https://app.localhost/boot.js', lineno: 3, colno: 4 },
    { filename: '<inline>', lineno: 1, colno: 2 },
    { function: 'sort', filename: 'https://app.localhost/app.js', lineno: 10, colno: 5 },
  ]);
  const deep = Array.from({ length: 40 }, (_, line) => `    at f (a.js:${line}:1)`).join('\n');
  const frames = await capture(deep);
  expect([frames.length, frames[0]?.lineno, frames.at(-1)?.lineno]).toEqual([32, 31, 0]);
});

it('returns nothing for a page with an empty stack, a refusal or a timeout', async () => {
  expect(await capture(null)).toEqual([]);
  expect(await capture('Website owner has not opted in for JS call stacks')).toEqual([]);
  // This promise never settles, so only the timeout of 1 ms can end the call.
  const never = { callStack: () => new Promise<string>(() => {}) };
  expect(await captureRendererHangStack(never, 1)).toEqual([]);
});
