/*
 * Drives `useDraftForm` through a form with a single date field. A closing tab is played by
 * calling `save` on what `allEditors` lists, where the mounted form has registered itself. Where a
 * save has to stay open, `finish` resolves its promise, so that the test chooses what happens
 * meanwhile.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { allEditors } from '@/lib/editors/editor-registry';
import { useDraftForm } from './use-draft-form';

function EndDate({
  save = async () => {},
  end = '2026-12-31',
  savesOnClose = true,
}: {
  save?: (values: { end: string }) => Promise<unknown>;
  end?: string;
  savesOnClose?: boolean;
}) {
  const { values, change, onSubmit } = useDraftForm({
    initial: { end },
    validate: () => ({}),
    save,
    discard() {},
    savesOnClose,
  });
  return (
    <form onSubmit={onSubmit}>
      <input value={values.end} onChange={({ target }) => change({ end: target.value })} />
    </form>
  );
}

// Each row gives `savesOnClose`, whether the entry is unreadable, and the calls that `save` should
// have had. An emptied date and a half-typed one both arrive as an empty string; `badInput` tells
// them apart.
it.each([
  ['saves an emptied date', true, false, [[{ end: '' }, { end: '2026-12-31' }]]],
  ['never takes half a date for an empty one', true, true, []],
  ['submits nothing that is new', false, false, []],
])('%s when the tab closes', async (_name, savesOnClose, badInput, saved) => {
  const save = vi.fn(async () => {});
  render(<EndDate save={save} savesOnClose={savesOnClose} />);
  const input = screen.getByRole('textbox');
  // Only a browser has fields that it can't read.
  Object.defineProperty(input, 'validity', { value: { badInput } });
  Object.defineProperty(input, 'checkValidity', { value: () => !badInput });
  // On a change the hook finds its form through the focused element. Nothing is submitted here, so
  // without focus it would have no form to search for an unreadable entry.
  input.focus();
  fireEvent.change(input, { target: { value: '' } });
  await act(() => Promise.allSettled(allEditors().map((editor) => editor.save())));
  expect(save.mock.calls).toEqual(saved);
});

it.each([true, false])(
  'closes once a running save is over, if it saves by itself: %s',
  async (savesOnClose) => {
    let finish = () => {};
    const save = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
    render(<EndDate save={save} savesOnClose={savesOnClose} />);
    const input = screen.getByRole<HTMLInputElement>('textbox');
    fireEvent.change(input, { target: { value: '2027-01-05' } });
    await act(async () => input.form?.requestSubmit());
    // Asked before `finish`, so that the close meets the running save. It waits for that one, even
    // where `savesOnClose` is false, and starts no second.
    const closing = allEditors()[0]?.save();
    finish();
    await act(async () => expect(closing).resolves.toBeUndefined());
    expect(save).toHaveBeenCalledOnce();
  },
);

it('follows the proposed day until the user changes it', () => {
  const { rerender } = render(<EndDate />);
  const input = screen.getByRole<HTMLInputElement>('textbox');
  rerender(<EndDate end="2027-01-01" />);
  expect(input.value).toBe('2027-01-01');
  fireEvent.change(input, { target: { value: '2027-01-05' } });
  // The form differs from its first values now, so a new proposal no longer replaces them.
  rerender(<EndDate end="2027-01-02" />);
  expect(input.value).toBe('2027-01-05');
});

it('keeps what is typed while it saves, as an edit of what was saved', async () => {
  let finish = () => {};
  const save = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
  const { rerender } = render(<EndDate save={save} />);
  const input = screen.getByRole<HTMLInputElement>('textbox');
  const submit = () => act(async () => input.form?.requestSubmit());
  fireEvent.change(input, { target: { value: '2027-01-05' } });
  await submit();
  // This is the day that the form began with, so it counts as unedited, and only the running save
  // keeps it from following the new `end` below.
  fireEvent.change(input, { target: { value: '2026-12-31' } });
  rerender(<EndDate save={save} end="2027-01-05" />);
  await act(async () => finish());
  expect(input.value).toBe('2026-12-31');
  await submit();
  await act(async () => finish());
  // The second argument has moved from 2026-12-31 to the day that the first save wrote.
  expect(save).toHaveBeenLastCalledWith({ end: '2026-12-31' }, { end: '2027-01-05' });
  rerender(<EndDate save={save} />);
  expect(allEditors().some((editor) => editor.isDirty())).toBe(false);
});
