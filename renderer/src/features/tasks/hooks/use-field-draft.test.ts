/*
 * Drives useFieldDraft through its onChange and onBlur handlers without rendering a field. The
 * cases cover which entries are written, what becomes of a draft whose save fails, how saves queue
 * up and when a refused date is tried again.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useFieldDraft } from './use-field-draft';

/**
 * A real input element is needed, because the hook reads its validity: required with an empty
 * value makes it invalid.
 */
function typed(value: string, required = false) {
  const target = Object.assign(document.createElement('input'), { value, required });
  return { target };
}

function field(write: (text: string) => Promise<unknown>) {
  const hook = renderHook((stored: string) => useFieldDraft(stored, write), {
    initialProps: 'old',
  });
  async function enter(text: string, required = false) {
    const event = typed(text, required);
    // The change has to be rendered before the blur. The handler is then read from
    // hook.result.current again, as the one of the earlier render would not see the draft.
    act(() => hook.result.current.input.onChange(event));
    await act(async () => hook.result.current.input.onBlur(event));
  }
  return { ...hook, enter };
}

it('writes neither an unchanged nor an invalid value', async () => {
  const write = vi.fn();
  const { result, enter } = field(write);
  await enter('old');
  await enter('', true);
  expect(write).not.toHaveBeenCalled();
  expect(result.current.input.error).toBeTruthy();
});

it('keeps a draft through a failed save and a remote change, and lets go of it once saved', async () => {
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
  // Just the first call gets the open promise; later ones return undefined at once.
  const write = vi.fn().mockReturnValueOnce(
    new Promise<void>((resolve) => {
      finish = resolve;
    }),
  );
  const { enter } = field(write);
  await enter('first');
  // This equals the stored text, but 'first' is on its way and would replace it, so it has to be
  // written all the same.
  await enter('old');
  expect(write.mock.calls).toEqual([['first']]);
  finish();
  await waitFor(() => expect(write.mock.calls).toEqual([['first'], ['old']]));
});

it('saves a date that was refused once its limit allows it', async () => {
  const write = vi.fn();
  const { result, rerender } = renderHook(() => useFieldDraft('2027-01-01', write));
  const start = document.createElement('input');
  Object.assign(start, { type: 'date', max: '2027-12-31', value: '2028-02-01' });
  act(() => result.current.input.onChange({ target: start }));
  await act(async () => result.current.input.onBlur({ target: start }));
  expect(write).not.toHaveBeenCalled();
  start.max = '2028-12-31';
  // Nobody touches the field here. The hook's effect runs after the render, finds the entry valid
  // and commits it.
  await act(async () => rerender());
  expect(write.mock.calls).toEqual([['2028-02-01']]);
});
