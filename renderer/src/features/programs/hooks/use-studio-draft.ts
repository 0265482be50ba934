import { useLayoutEffect, useRef, useState } from 'react';
import { useAutosavedDraft } from '@/hooks/use-autosaved-draft';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { fingerprintOf } from '../lib/studio-shelf';

const LOCAL_SAVE_MS = 600;
const UNDO_STEPS = 100;

/**
 * What an editor holds: undoable, and kept on this device a moment after every change. Until something is
 * typed it shows `newest`, which another tab, another window or a colleague may have gone on with.
 */
export function useStudioDraft<Content extends object>(
  id: string,
  newest: { readonly value: Content; readonly readAt: number },
  saveLocal: (content: Content) => Promise<unknown>,
) {
  const cache = useQueryClient();
  const latestSave = useRef(saveLocal);
  useLayoutEffect(() => {
    latestSave.current = saveLocal;
  });
  const [history, setHistory] = useState<readonly Content[]>([]);
  const typedIn = useRef<Element>(null);
  const {
    value = newest.value,
    isDirty,
    draft,
    saveError,
  } = useAutosavedDraft<Content>(id, newest, () => ({
    delayMs: LOCAL_SAVE_MS,
    write: (content) => latestSave.current(content),
    refresh: () => refreshReads(cache, [queryKeys.programStudio.drafts()]),
    fingerprint: fingerprintOf,
    overtaken() {
      setHistory([]);
      typedIn.current = null;
    },
  }));

  function change(next: Content): void {
    // Keystrokes in one field are one step.
    const field = document.activeElement?.closest('input:not([type="checkbox"])') ?? null;
    if (!field || field !== typedIn.current) setHistory([...history, value].slice(-UNDO_STEPS));
    typedIn.current = field;
    draft.edit(() => next);
  }

  function undo(): void {
    const previous = history.at(-1);
    if (!previous) return;
    typedIn.current = null;
    setHistory(history.slice(0, -1));
    draft.edit(() => previous);
  }
  return {
    value,
    isDirty,
    change,
    undo,
    canUndo: history.length > 0,
    flush: draft.flush,
    saveError,
  };
}
