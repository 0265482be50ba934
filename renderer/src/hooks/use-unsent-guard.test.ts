/*
 * Asks a registered editor to save while its form is being sent, then plays out each ending of
 * that sending. Saving has to stay pending until the ending is rendered, and then resolves or
 * rejects by whether unsent text is left.
 */
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { allEditors } from '@/lib/editors/editor-registry';
import { useUnsentGuard } from './use-unsent-guard';

const TYPED = { isUnsent: true, isSending: false, discard() {} };
const CLEARED = { ...TYPED, isUnsent: false };

it.each([
  ['was sent', true, [CLEARED]],
  ['was sent and its form is cleared a moment later', true, [TYPED, CLEARED]],
  ['was sent and its form has closed', true, []],
  ['could not be sent', false, [TYPED]],
])('lets a tab close while its form is being sent only once that %s', async (_, closes, after) => {
  const { rerender, unmount } = renderHook(useUnsentGuard, { initialProps: TYPED });
  const [editor] = allEditors();
  let outcome: boolean | undefined;
  const closing = editor?.save().then(
    () => (outcome = true),
    () => (outcome = false),
  );
  // The press of the button came first, but is rendered only now.
  rerender({ ...TYPED, isSending: true });
  // Runs after the guard's own zero-delay timer, which was set first, so from here on the guard
  // waits for the sending alone.
  await new Promise((resolve) => setTimeout(resolve));
  expect(outcome).toBeUndefined();
  for (const props of after) {
    rerender(props);
    await Promise.resolve();
  }
  if (after.length === 0) unmount();
  await closing;
  expect(outcome).toBe(closes);
});
