/*
 * Joins the store of one clip's marks to React, together with the older notes that the account may
 * still import. An effect starts the store and keeps it in step with the server and other windows
 * until the clip or account changes. Changes run through `attempt`, which turns a failure into
 * `false` and `saveFailed`. Notes are listed beside the marks, read-only, until they are imported
 * or dismissed.
 */
import type { VideoAnnotation } from '@shared/media/video-annotation';
import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { useAuthStore } from '@/stores/auth-store';
import { withdrawWords } from '@/stores/unsaved-words';
import { annotationsOfClip } from '../lib/account-annotations';
import { legacyFlagKey, legacyNotes } from '../lib/annotation-storage';
import {
  ANNOTATION_POLL_MS,
  byPosition,
  EMPTY_ANNOTATION_SNAPSHOT,
  type VideoAnnotationStore,
} from '../lib/video-annotation-store';

/**
 * It lives outside the hook because `useSyncExternalStore` subscribes again when `subscribe`
 * changes, and needs the same snapshot object while nothing has changed.
 */
const SIGNED_OUT = { subscribe: () => () => {}, getSnapshot: () => EMPTY_ANNOTATION_SNAPSHOT };

/** Returns the release. */
function keepInSync(store: VideoAnnotationStore, onOtherKey: (key: string | null) => void) {
  const stopped = new AbortController();
  const { signal } = stopped;
  // A hidden page does no work; `visibilitychange` makes up for it on return.
  const wake = () => document.hidden || store.sync();
  const timer = setInterval(() => document.hidden || store.poll(), ANNOTATION_POLL_MS);
  window.addEventListener('online', wake, { signal });
  document.addEventListener('visibilitychange', wake, { signal });
  // The browser sends this event for changes made in other windows, with a null key when the whole
  // storage was cleared.
  window.addEventListener(
    'storage',
    ({ key }) => (key === store.key ? store.reload() : onOtherKey(key)),
    { signal },
  );
  void store.start();
  return () => {
    clearInterval(timer);
    stopped.abort();
    store.stop();
  };
}

export type UseVideoAnnotations = ReturnType<typeof useVideoAnnotations>;

/** The marks of one clip. Every change resolves to whether it was stored on this computer. */
export function useVideoAnnotations(mediaId: string) {
  const account = useAuthStore((state) => state.userId) ?? '';
  const store = useMemo(
    () => (account ? annotationsOfClip(account, mediaId) : null),
    [account, mediaId],
  );
  // Both functions are taken off the store and called on their own, so they must not depend on
  // `this`.
  const { subscribe, getSnapshot } = store ?? SIGNED_OUT;
  const { access, annotations: marks, ...state } = useSyncExternalStore(subscribe, getSnapshot);
  const [saveFailed, setSaveFailed] = useState(false);
  const [notes, setNotes] = useState<readonly VideoAnnotation[]>([]);

  useEffect(() => {
    // This also runs when another window sets the flag, which ends the offer here too.
    const readNotes = () => setNotes(store ? legacyNotes(localStorage, account, mediaId) : []);
    readNotes();
    setSaveFailed(false);
    if (store)
      return keepInSync(store, (key) => key === legacyFlagKey(account, mediaId) && readNotes());
  }, [store, account, mediaId]);

  // Never rejects because of a failed change. Signed out it resolves to false without raising
  // `saveFailed`, since nothing was tried.
  async function attempt(change: (store: VideoAnnotationStore) => unknown): Promise<boolean> {
    if (!store) return false;
    try {
      await change(store);
      setSaveFailed(false);
      return true;
    } catch {
      setSaveFailed(true);
      return false;
    }
  }
  // A refused mark's text may also be on offer to the user as unsaved words. Once the mark is
  // resent or discarded that offer is withdrawn, but not if the change failed.
  async function decide(id: string, change: Parameters<typeof attempt>[0]): Promise<boolean> {
    const refused = state.rejected.find(({ annotation }) => annotation.id === id);
    const isDone = await attempt(change);
    if (isDone && refused?.annotation.text) withdrawWords(refused.annotation.text);
    return isDone;
  }
  // The id is kept, so an imported note and its mark can be matched.
  const asNew = (mark: VideoAnnotation) => ({
    ...mark,
    mediaId,
    createdBy: account,
    revision: 0,
    canDelete: true,
  });
  // Either flag ends the offer, because `legacyNotes` only asks whether one exists. It is written
  // first: if that throws, the notes stay on offer.
  const settleNotes = (flag: 'true' | 'dismissed') => {
    localStorage.setItem(legacyFlagKey(account, mediaId), flag);
    setNotes([]);
  };

  const available = access === 'open';
  const offered = available ? notes : [];
  // An import that stopped halfway leaves some notes that are marks already; these are listed
  // once, as marks.
  const readOnly = offered
    .filter((note) => !marks.some(({ id }) => id === note.id))
    .map((note) => ({ ...note, canDelete: false }));
  return {
    ...state,
    annotations: [...marks, ...readOnly].sort(byPosition),
    available,
    saveFailed,
    legacyCount: offered.length,
    add: (mark: VideoAnnotation) => attempt((own) => own.add(asNew(mark))),
    remove: (id: string) => attempt((own) => own.remove(id)),
    resend: (id: string) => decide(id, (own) => own.resend(id)),
    discard: (id: string) => decide(id, (own) => own.discard(id)),
    retry: () => void store?.sync(),
    importLegacy: () =>
      attempt(async (own) => {
        // The notes are added one by one and the flag comes last, so a failure leaves them on
        // offer for another try.
        for (const note of notes) await own.add(asNew(note));
        if (notes.length > 0) settleNotes('true');
      }),
    dismissLegacy: () => attempt(() => settleNotes('dismissed')),
  };
}
