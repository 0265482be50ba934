import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useAutosavedDraft } from '@/hooks/use-autosaved-draft';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { fingerprintOf, isSameContent } from '../lib/studio-shelf';

const LOCAL_SAVE_MS = 600;
const UNDO_STEPS = 100;

/**
 * What an editor holds: undoable, and kept on this device a moment after every change. It follows `newest`,
 * where another tab, another window or a colleague has gone on with it.
 */
export function useStudioDraft<Content extends object>(
  id: string,
  opened: Content,
  newest: Content | undefined,
  saveLocal: (content: Content) => Promise<unknown>,
) {
  const cache = useQueryClient();
  const [taken, setTaken] = useState({ value: opened, readAt: 0 });
  const latestSave = useRef(saveLocal);
  useLayoutEffect(() => {
    latestSave.current = saveLocal;
  });
  const {
    value = taken.value,
    isDirty,
    draft,
    saveError,
  } = useAutosavedDraft<Content>(id, taken, () => ({
    delayMs: LOCAL_SAVE_MS,
    write: (content) => latestSave.current(content),
    refresh: () => refreshReads(cache, [queryKeys.programStudio.drafts()]),
    fingerprint: fingerprintOf,
  }));
  const [history, setHistory] = useState<readonly Content[]>([]);
  const typedIn = useRef<Element>(null);

  const canTake = !isDirty && !isSameContent(value, newest ?? value);
  useEffect(() => {
    if (!canTake || !newest) return;
    setTaken({ value: newest, readAt: Date.now() });
    setHistory([]);
    typedIn.current = null;
  }, [canTake, newest]);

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
  return { value, change, undo, canUndo: history.length > 0, flush: draft.flush, saveError };
}
