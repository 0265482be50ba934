/*
 * Runs the hook on a stubbed page bridge and follows two paths: older local notes that become
 * marks of the account, and a mark whose first write to the disk fails. Each test opens the
 * account's storage after its stubs are in place and before the hook renders.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { openAccountStorage } from '@/stores/account-storage';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { annotationStorageKey } from '../lib/annotation-storage';
import { markOfDraft } from '../lib/video-marks';
import { useVideoAnnotations } from './use-video-annotations';

signedIn();

it("offers only the account's own older notes of the clip, and imports them once", async () => {
  const note = (createdBy: string, mediaId = 'clip') => ({
    ...markOfDraft({ type: 'comment', text: 'old', timestampMs: 0 }, mediaId),
    createdBy,
    revision: 5,
  });
  // Only the first note has both the right account and the right clip, so one of three is offered.
  const notes = JSON.stringify([
    note(ACCOUNT.userId),
    note('other'),
    note(ACCOUNT.userId, 'another'),
  ]);
  localStorage.setItem(annotationStorageKey('clip'), notes);
  const put = vi.fn(async (_account: string, data: unknown) => ({ success: true, data }));
  stubBridge({
    videoAnnotationsPut: put,
    // The listing returns just the marks that were put so far, so it is empty until the import.
    videoAnnotationsList: async () => ({
      success: true,
      data: { annotations: put.mock.calls.map(([, mark]) => mark) },
    }),
  });
  openAccountStorage(ACCOUNT.userId, {});
  const { result } = renderHook(() => useVideoAnnotations('clip'));
  // Before the import the note is shown among the marks but can't be deleted.
  expect(result.current).toMatchObject({ legacyCount: 1, annotations: [{ canDelete: false }] });

  await act(() => result.current.importLegacy());
  // The first import has emptied the list and set the flag, so this one finds nothing to add.
  await act(() => result.current.importLegacy());
  await waitFor(() => expect(result.current.pending).toBe(false));
  // There is one put for two imports. Its revision is 0 and not the note's 5, because an import
  // counts as a new mark.
  expect(put.mock.calls).toMatchObject([[ACCOUNT.userId, { revision: 0 }]]);
  expect(result.current).toMatchObject({ legacyCount: 0, annotations: [{ canDelete: true }] });
  // The old notes stay as they were; only the flag tells that they are settled.
  expect(localStorage.getItem(annotationStorageKey('clip'))).toBe(notes);
});

it('reports a mark that could not be stored on this computer, and adds it on a second try', async () => {
  const setPageItem = vi.fn(async () => ({ success: true }));
  stubBridge({ setPageItem });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  openAccountStorage(ACCOUNT.userId, {});
  const { result } = renderHook(() => useVideoAnnotations('full'));
  const add = () =>
    act(() =>
      result.current.add(markOfDraft({ type: 'comment', text: 'deeper', timestampMs: 0 }, 'full')),
    );
  // Only the next write fails, so the second `add` finds a working disk.
  setPageItem.mockRejectedValueOnce(new Error('The disk is full'));
  expect(await add()).toBe(false);
  // The mark that failed must not stay in the list as if it were stored.
  expect(result.current).toMatchObject({ saveFailed: true, annotations: [] });
  expect(await add()).toBe(true);
  expect(result.current).toMatchObject({ saveFailed: false, annotations: [{ text: 'deeper' }] });
});
