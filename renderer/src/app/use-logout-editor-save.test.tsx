/*
 * Plays the main process: it asks the page for a save before a sign-out and checks the reply and
 * whether the page is held meanwhile. `open` renders the hook together with one unsaved editor,
 * whose `save` each test chooses: one succeeds, one refuses and one never ends. Requests and
 * releases carry an id, by which the hook tells them apart.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { stubBridge } from '@/test/page-bridge';
import { useLogoutEditorSave } from './use-logout-editor-save';

function open(save: () => Promise<void>) {
  let isDirty = true;
  const completeEditorSave = vi.fn(async () => ({ success: true }));
  const bridge = stubBridge({ completeEditorSave });
  const page = renderHook(() => {
    useLogoutEditorSave();
    useWindowCloseSave(
      () => isDirty,
      async () => {
        await save();
        // Reached only if `save` succeeds; after a refusal the editor is still dirty and its draft
        // goes into the reply.
        isDirty = false;
      },
      { getDraft: () => 'Half a thought', discard: () => true },
    );
  });
  const ask = (id: string) => act(async () => bridge.send('onEditorSaveRequest', id));
  return { ...bridge, ...page, completeEditorSave, ask };
}

/** The test page itself knows nothing of the flag. */
const isInert = () => Boolean(document.body.inert);

const press = () => {
  // Without `cancelable`, `preventDefault` would have no effect and a swallowed key would look
  // like a free one.
  const event = new KeyboardEvent('keydown', { key: 'a', cancelable: true });
  window.dispatchEvent(event);
  return event.defaultPrevented;
};

it('saves, and holds the page until the sign-out is decided', async () => {
  const save = vi.fn(async () => {});
  const page = open(save);
  await page.ask('one');
  expect(save).toHaveBeenCalledTimes(1);
  expect(page.completeEditorSave).toHaveBeenCalledWith('one', true);
  // The page is still held for `one`, so `two` is turned down at once, and its release mustn't
  // free the page either.
  await page.ask('two');
  expect(page.completeEditorSave).toHaveBeenLastCalledWith('two', false);
  page.send('onEditorSaveRelease', 'two');
  expect([isInert(), press()]).toEqual([true, true]);
  page.send('onEditorSaveRelease', 'one');
  expect([isInert(), press()]).toEqual([false, false]);
});

it('gives the page back before it says that an editor has refused', async () => {
  const page = open(() => Promise.reject(new Error('The note is empty')));
  const inert: boolean[] = [];
  // Notes the flag at the moment of the reply; looking afterwards wouldn't show which came first.
  page.completeEditorSave.mockImplementation(async () => {
    inert.push(isInert());
    return { success: true };
  });
  await page.ask('one');
  expect(page.completeEditorSave).toHaveBeenCalledWith('one', false, {
    'Half a thought': expect.any(String),
  });
  expect(inert).toEqual([false]);
});

it('hands over what is typed while a save gets no response', async () => {
  // Set before the request, so that the hook's own time limit runs on the fake clock.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const page = open(() => new Promise(() => {}));
  await page.ask('one');
  expect(page.completeEditorSave).not.toHaveBeenCalled();
  // The main process gives up after ten seconds.
  await act(() => vi.advanceTimersByTimeAsync(9000));
  expect(page.completeEditorSave).toHaveBeenCalledWith('one', false, {
    'Half a thought': expect.any(String),
  });
});
