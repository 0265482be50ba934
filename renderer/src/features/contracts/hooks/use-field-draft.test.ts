/*
 * Drives the field hook with change and blur events, as an input would, and watches what is
 * written and which value is shown. Rendering again with another string stands for a change of the
 * stored value from elsewhere.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useFieldDraft } from './use-field-draft';

const typed = (value: string, isValid = true) => ({
  target: { value, validity: { valid: isValid } },
});

function field(write: (text: string) => Promise<unknown>) {
  const hook = renderHook((stored: string) => useFieldDraft(stored, write), {
    initialProps: 'old',
  });
  async function enter(text: string, isValid = true) {
    act(() => hook.result.current.input.onChange(typed(text, isValid)));
    await act(async () => hook.result.current.input.onBlur(typed(text, isValid)));
  }
  return { ...hook, enter };
}

it('writes neither an unchanged nor an invalid value', async () => {
  const write = vi.fn();
  const { result, enter } = field(write);
  await enter('old');
  await enter('', false);
  expect(write).not.toHaveBeenCalled();
  expect(result.current.input.error).toBeTruthy();
});

it('keeps a draft through a failed save and a remote change, and lets go of it once saved', async () => {
  // Only the first write fails. After that the mock returns undefined, which counts as a save that
  // worked.
  const { result, rerender, enter } = field(vi.fn().mockRejectedValueOnce(new Error('Full')));
  await enter('mine');
  rerender('theirs');
  expect(result.current.value).toBe('mine');
  await enter('mine');
  rerender('later');
  expect(result.current.value).toBe('later');
});

it('starts a second save only when the first has ended, even back to the stored value', async () => {
  let finish = () => {};
  const write = vi.fn().mockReturnValueOnce(
    new Promise<void>((resolve) => {
      // Lets the test decide when the first save ends.
      finish = resolve;
    }),
  );
  const { enter } = field(write);
  await enter('first');
  // 'old' is still the stored value, yet it can't be skipped: 'first' is on its way and would
  // overwrite it.
  await enter('old');
  expect(write.mock.calls).toEqual([['first']]);
  finish();
  await waitFor(() => expect(write.mock.calls).toEqual([['first'], ['old']]));
});
