import { useLayoutEffect, useRef, useState } from 'react';
import { useAutosavedDraft } from '@/hooks/use-autosaved-draft';
import { fingerprintOf } from '../lib/studio-shelf';

const LOCAL_SAVE_MS = 600;
const UNDO_STEPS = 100;

/** What an editor holds: undoable, and kept on this device a moment after every change. */
export function useStudioDraft<Content extends object>(
  id: string,
  opened: Content,
  saveLocal: (content: Content) => Promise<unknown>,
) {
  const [initial] = useState(opened);
  const latestSave = useRef(saveLocal);
  useLayoutEffect(() => {
    latestSave.current = saveLocal;
  });
  const {
    value = initial,
    draft,
    saveError,
  } = useAutosavedDraft<Content>(id, { value: initial, readAt: 0 }, () => ({
    delayMs: LOCAL_SAVE_MS,
    write: (content) => latestSave.current(content),
    fingerprint: fingerprintOf,
  }));
  const [history, setHistory] = useState<readonly Content[]>([]);
  const typedIn = useRef<Element>(null);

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
