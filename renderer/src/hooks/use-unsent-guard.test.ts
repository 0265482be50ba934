import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { allEditors } from '@/lib/editors/editor-registry';
import { useUnsentGuard } from './use-unsent-guard';

const TYPED = { isUnsent: true, isSending: false, discard() {} };

it.each([
  ['was sent', true, { ...TYPED, isUnsent: false }],
  ['was sent and its form has closed', true, null],
  ['could not be sent', false, TYPED],
])('lets a tab close while its form is being sent only once that %s', async (_, closes, after) => {
  const { rerender, unmount } = renderHook(useUnsentGuard, {
    initialProps: { ...TYPED, isSending: true },
  });
  const [editor] = allEditors();
  let outcome: boolean | undefined;
  const closing = editor?.save().then(
    () => (outcome = true),
    () => (outcome = false),
  );
  await Promise.resolve();
  expect(outcome).toBeUndefined();
  if (after) rerender(after);
  else unmount();
  await closing;
  expect(outcome).toBe(closes);
});
