/*
 * Checks that the hook delivers annotations still waiting for clips that are closed. The first
 * test queues comments on two clips while sending fails, then lets the bridge answer and expects
 * the queue to empty, once for each signal that the server is back. The second puts a comment in
 * storage, has it refused, and checks where its text and its count end up.
 */
import { annotationItemName } from '@shared/media/video-annotation';
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { accountStorage, openAccountStorage } from '@/stores/account-storage';
import { useSyncStore } from '@/stores/sync-store';
import { useUnsavedWords } from '@/stores/unsaved-words';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { annotationsOfClip, countUnsentAnnotations } from '../lib/account-annotations';
import { markOfDraft } from '../lib/video-marks';
import { useAnnotationDelivery } from './use-annotation-delivery';

signedIn();

it.each([
  ['the broker', (bridge: ReturnType<typeof stubBridge>) => bridge.send('onRealtimeConnected')],
  [
    'only the server',
    () => {
      // Goes offline first, so that the next line is a real change from offline to online.
      useSyncStore.getState().setOnline(false);
      useSyncStore.getState().setOnline(true);
    },
  ],
])('sends what was commented on closed clips once %s is back', async (_, comeBack) => {
  const { userId } = ACCOUNT;
  // Fails until the mock is replaced further down, which keeps both comments waiting.
  const put = vi.fn(async (_account: string, _mark: unknown): Promise<object> => {
    throw new Error('Offline');
  });
  const bridge = stubBridge({
    videoAnnotationsPut: put,
    videoAnnotationsList: async () => ({ success: true, data: { annotations: [] } }),
  });
  openAccountStorage(userId, {});
  for (const clip of ['first', 'second']) {
    const store = annotationsOfClip(userId, clip);
    await store.start();
    store.add(markOfDraft({ type: 'comment', text: clip, timestampMs: 0 }, clip));
    // This attempt fails and leaves the comment in the queue; stopping the store then makes the
    // clip a closed one.
    await store.sync();
    store.stop();
  }
  // Forgets the attempts made by the stores, so the calls counted from here on are those of the
  // hook.
  put.mockClear();
  renderHook(useAnnotationDelivery);
  await waitFor(() => expect(put).toHaveBeenCalledTimes(1));
  expect(countUnsentAnnotations(userId).total).toBe(2);

  put.mockImplementation(async (_account, data) => ({ success: true, data }));
  comeBack(bridge);
  await waitFor(() => expect(countUnsentAnnotations(userId).total).toBe(0));
  // Skips the one failed call of the first round. Exactly two calls may follow, in the order of
  // queueing, which also proves that the first round gave up after its first failure instead of
  // trying the second clip.
  expect(put.mock.calls.slice(1)).toMatchObject([
    [userId, { text: 'first' }],
    [userId, { text: 'second' }],
  ]);
});

it.each([
  ['counts it', true, 1],
  ['has nothing to decide where the clip is closed to its author', false, 0],
])('hands back a comment that is refused while nobody sees its clip, and %s', async (...names) => {
  const [, isOpen, refused] = names;
  const { userId } = ACCOUNT;
  const refuse = async () => ({ success: false, error: '', status: 403 });
  const list = async () => ({ success: true, data: { annotations: [] } });
  // Where the clip is closed to its author, listing its marks is refused with the same 403 as the
  // put.
  stubBridge({ videoAnnotationsPut: refuse, videoAnnotationsList: isOpen ? list : refuse });
  openAccountStorage(userId, {});
  const name = annotationItemName(userId, 'clip');
  const annotation = markOfDraft({ type: 'comment', text: 'Knees out', timestampMs: 0 }, 'clip');
  // Written straight into storage, so the hook finds the comment without a clip having been
  // opened.
  accountStorage.setItem(name, JSON.stringify({ outbox: [{ op: 'put', annotation }] }));
  renderHook(useAnnotationDelivery);
  // The words are handed back in both cases; the cases differ only in the count below.
  await waitFor(() => expect([...useUnsavedWords.getState().keys()]).toEqual(['Knees out']));
  // Equal numbers mean that nothing is still waiting to be sent: what remains is the refused
  // comment, or nothing at all.
  expect(countUnsentAnnotations(userId)).toEqual({ refused, total: refused });
});
