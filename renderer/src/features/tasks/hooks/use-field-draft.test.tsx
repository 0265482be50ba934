/*
 * Checks useFieldDraft at hook level and inside a rendered Textarea. The hook cases call onChange
 * and onBlur with made-up events; the Textarea case types and clicks, as the choice between two
 * texts appears as buttons. Together they cover skipped and queued saves, conflicts with a
 * colleague's text, words left over when the field goes, and refusals in two languages.
 */
import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { Textarea } from '@/components/ui';
import { i18n } from '@/i18n';
import { useUnsavedWords } from '@/stores/unsaved-words';
import { stubBridge } from '@/test/page-bridge';
import { useFieldDraft } from './use-field-draft';

/**
 * A new input has the type "text", so the hook treats what is entered as prose, for which
 * conflicts and leftover words matter.
 */
function typed(value: string, required = false) {
  const target = Object.assign(document.createElement('input'), { value, required });
  return { target };
}

/**
 * The stored text is the hook's prop, so rerender('later') plays the arrival of a new one.
 */
function field(write: (text: string) => Promise<unknown>) {
  const hook = renderHook((stored: string) => useFieldDraft(stored, write), {
    initialProps: 'old',
  });
  async function enter(text: string, required = false) {
    const event = typed(text, required);
    act(() => hook.result.current.input.onChange(event));
    // The async act lets the promise steps that the blur started run before the test goes on.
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

it('keeps a draft through a failed save, and lets go of it once saved', async () => {
  // Only the first write rejects. The mock returns undefined after that, which counts as saved.
  const { result, rerender, enter } = field(vi.fn().mockRejectedValueOnce(new Error('Full')));
  await enter('mine');
  expect(result.current.value).toBe('mine');
  // The failed save has ended, so the same text is sent anew and does not share the earlier
  // promise.
  await enter('mine');
  rerender('later');
  expect(result.current.value).toBe('later');
});

function Notes({ stored, write }: { stored: string; write: (text: string) => Promise<void> }) {
  return <Textarea label="Notes" {...useFieldDraft(stored, write).input} />;
}

// Each row holds the button to press, the text left in the field and the calls of write.
it.each([
  ['keepOwn', 'mine', [['mine']]],
  ['takeStored', 'theirs', []],
] as const)(
  'shows what a colleague saved while one typed, and writes only after "%s"',
  async (choice, left, written) => {
    // Answers as a store would, by showing the written text as the stored one. rerender is
    // declared on the next line, which works because it is read only when a write runs.
    const write = vi.fn(async (text: string) => rerender(<Notes stored={text} write={write} />));
    const { rerender } = render(<Notes stored="old" write={write} />);
    const notes = screen.getByRole('textbox');
    await userEvent.clear(notes);
    await userEvent.type(notes, 'mine');
    // Now the typed 'mine', its base 'old' and the stored 'theirs' are three different texts,
    // which is what the hook takes for a conflict.
    rerender(<Notes stored="theirs" write={write} />);
    await screen.findByText('theirs');
    await userEvent.tab();
    // Leaving the field is no decision, so the text waits for one of the buttons.
    expect(write).not.toHaveBeenCalled();
    await userEvent.click(screen.getByRole('button', { name: i18n.t(`overtaken.${choice}`) }));
    expect(notes).toHaveValue(left);
    expect(write.mock.calls).toEqual(written);
    expect(screen.queryByRole('button')).toBeNull();
  },
);

// The number counts writes. An overtaken text is never sent, hence 0. A text that fails is tried
// on blur and once more on unmount, hence 2.
it.each([
  ['a colleague has filled it meanwhile', 'theirs', 0],
  ['it could not be saved', 'old', 2],
])('leaves its words to whoever has typed them when the field goes and %s', async (...row) => {
  const [, stored, attempts] = row;
  stubBridge();
  const write = vi.fn(() => Promise.reject(new Error('The disk is full')));
  const { result, rerender, unmount } = field(write);
  const event = typed('mine');
  act(() => result.current.input.onChange(event));
  rerender(stored);
  await act(async () => result.current.input.onBlur(event));
  // While the field is there, its words can still be saved from it, so none are offered elsewhere.
  expect(useUnsavedWords.getState().size).toBe(0);
  unmount();
  // Polled, because the words are offered only after the last save has rejected.
  await expect.poll(() => [...useUnsavedWords.getState().keys()]).toEqual(['mine']);
  expect(write).toHaveBeenCalledTimes(attempts);
  // The store outlives the test, so it is emptied here. The true replaces the whole Map instead of
  // merging into it.
  act(() => useUnsavedWords.setState(new Map(), true));
});

it('starts a second save only when the first has ended, even back to the stored value', async () => {
  let finish = () => {};
  const write = vi.fn().mockReturnValueOnce(
    new Promise<void>((resolve) => {
      // The executor runs at once, so finish is the real resolve before the first write is made.
      finish = resolve;
    }),
  );
  const { enter } = field(write);
  await enter('first');
  // Going back to 'old' looks unchanged against the stored text, but must still follow the write
  // of 'first'.
  await enter('old');
  expect(write.mock.calls).toEqual([['first']]);
  finish();
  await waitFor(() => expect(write.mock.calls).toEqual([['first'], ['old']]));
});

it("takes an earlier text of its own for nobody else's when a later one fails", async () => {
  let finish = () => {};
  const first = new Promise<void>((resolve) => {
    finish = resolve;
  });
  // The first write stays open until finish is called, and the second fails.
  const write = vi.fn().mockReturnValueOnce(first).mockRejectedValueOnce(new Error('Full'));
  const { result, rerender, enter } = field(write);
  await enter('first');
  await enter('second');
  await act(async () => finish());
  // Typed 'second', base 'old' and stored 'first' differ as in a conflict. But 'first' is among
  // the texts that the hook sent itself, so no choice is asked for.
  rerender('first');
  expect(write).toHaveBeenCalledTimes(2);
  expect(result.current.input.error).toBeUndefined();
  expect(result.current.value).toBe('second');
});

it('saves a date that was refused once its limit allows it', async () => {
  const write = vi.fn();
  const { result, rerender } = renderHook(() => useFieldDraft('2027-01-01', write));
  const start = document.createElement('input');
  // The value lies after max, which makes the date input invalid by its own check.
  Object.assign(start, { type: 'date', max: '2027-12-31', value: '2028-02-01' });
  act(() => result.current.input.onChange({ target: start }));
  await act(async () => result.current.input.onBlur({ target: start }));
  expect(write).not.toHaveBeenCalled();
  // Validity is worked out from the element's present limits, so a new max is enough to make the
  // same entry valid.
  start.max = '2028-12-31';
  await act(async () => rerender());
  expect(write.mock.calls).toEqual([['2028-02-01']]);
});

it('says why an entry is refused in the language that is shown by then', async () => {
  const { result, enter } = field(vi.fn());
  await enter('', true);
  const german = result.current.input.error;
  // The hook keeps the refusal as a sentence to be worded on display, so it changes without
  // another blur.
  await act(() => i18n.changeLanguage('en'));
  const reason = i18n.t('refusal.missing');
  expect(result.current.input.error).toBe(i18n.t('fieldDraft.refused', { reason }));
  // Brings back the first wording, and leaves the shared i18n in German for other tests.
  await act(() => i18n.changeLanguage('de'));
  expect(result.current.input.error).toBe(german);
});
