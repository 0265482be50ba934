/*
 * Exercises the builder's autosaved draft against a stubbed entity API that keeps one row in
 * memory. `openBuilder` renders the hook, waits until the draft is loaded and hands back the
 * spies. The tests then change the draft and flush its pending write instead of waiting for the
 * autosave delay.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { toast } from 'sonner';
import { afterEach, expect, it, vi } from 'vitest';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { createEmptyFormSchema, createQuestion, freshAnswerKey } from '../lib/form-factories';
import { useSurveyDraft } from './use-survey-draft';

signedIn();
afterEach(() => vi.restoreAllMocks());

async function openBuilder() {
  let row = { id: 's', name: 'Weekly' };
  // Merges the columns into `row`, which `get` returns, so a later save rereads what an earlier
  // one stored.
  const update = vi.fn(async (_id: string, columns: object): Promise<object> => {
    row = { ...row, ...columns };
    return { success: true, data: row };
  });
  const rehydrateLocal = vi.fn(async () => ({ success: true }));
  stubBridge({ rehydrateLocal });
  vi.stubGlobal('api', {
    entity: () => ({ get: async () => ({ success: true, data: row }), update }),
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const toasts = vi.spyOn(toast, 'error').mockReturnValue('');
  const { result } = renderHook(() => useSurveyDraft('s'), withCache());
  await waitFor(() => expect(result.current.draft).toBeDefined());
  // A refused or failed write may reject the flush; swallowing that lets a test go on to check
  // status and calls.
  const saveAs = (name: string) =>
    act(async () => {
      result.current.change({ name });
      await flushPendingEditorWrite('s').catch(() => {});
    });
  return { result, update, toasts, rehydrateLocal, saveAs, storedName: () => row.name };
}

it('saves a change that is undone while it is being saved', async () => {
  const { result, update, saveAs, storedName } = await openBuilder();
  const write = update.getMockImplementation();
  // Replaces the stub for one call: it sets the name back to 'Weekly' while 'Daily' is on its way,
  // then stores 'Daily' as usual.
  update.mockImplementationOnce(async (...request) => {
    result.current.change({ name: 'Weekly' });
    return (await write?.(...request)) ?? {};
  });
  await saveAs('Daily');
  // The draft matches the name it began with, but the stored row now says 'Daily', so the change
  // back still has to be written.
  expect(result.current).toMatchObject({ status: 'unsaved', draft: { name: 'Weekly' } });
  await act(() => flushPendingEditorWrite('s'));
  expect([storedName(), result.current.status]).toEqual(['Weekly', 'saved']);
});

it('saves no blank name, and reports a run of failures once', async () => {
  const { update, toasts, saveAs } = await openBuilder();
  await saveAs(' ');
  expect(update).not.toHaveBeenCalled();
  // 'a' and 'b' fail in a row and give one toast, 'c' succeeds and ends the run, and 'd' fails and
  // gives the second.
  for (const [name, fails] of Object.entries({ a: true, b: true, c: false, d: true })) {
    if (fails) update.mockResolvedValueOnce({ success: false, error: 'Disk full' });
    await saveAs(name);
  }
  expect(toasts).toHaveBeenCalledTimes(2);
  // 'd' is still unsaved here; a save that succeeds leaves nothing pending when the test ends.
  await saveAs('e');
});

it('saves a new question once it has a text', async () => {
  const { result, update } = await openBuilder();
  const question = createQuestion('slider', freshAnswerKey(createEmptyFormSchema('f')));
  const type = (title: string) =>
    act(async () => {
      const pages = [{ elements: [{ ...question, title }] }];
      result.current.editForm((form) => ({ ...form, pages }));
      await flushPendingEditorWrite('s').catch(() => {});
    });
  await type('');
  // Without a title the write is refused before any request goes out.
  expect([update.mock.calls.length, result.current.status]).toEqual([0, 'untitled']);
  await type('How fit?');
  expect([update.mock.calls.length, result.current.status]).toEqual([1, 'saved']);
});

it('stops saving once access is lost', async () => {
  const { result, update, toasts, rehydrateLocal, saveAs } = await openBuilder();
  update.mockResolvedValue({ success: false, error: 'Row Filter Check Failed' });
  await saveAs('a');
  await saveAs('b');
  // The save of 'b' is refused without a request, so the single update, toast and refresh all stem
  // from 'a'. What was typed stays in the draft, and the status is 'idle' rather than 'unsaved'.
  expect([update, toasts, rehydrateLocal].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1]);
  expect(result.current).toMatchObject({ status: 'idle', draft: { name: 'b' } });
});
