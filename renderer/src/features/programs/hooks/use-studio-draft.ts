import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useAutosavedDraft } from '@/hooks/use-autosaved-draft';
import { fingerprintOf, isSameContent } from '../lib/studio-shelf';
import { useCanReplaceEditor } from './use-can-replace-editor';

const LOCAL_SAVE_MS = 600;
const UNDO_STEPS = 100;

/**
 * What an editor holds: undoable, and kept on this device a moment after every change. It follows `newest`,
 * where another tab or a colleague has gone on with it; `saveLocal` ends once that shows the change.
 */
export function useStudioDraft<Content extends object>(
  id: string,
  opened: Content,
  newest: Content | undefined,
  saveLocal: (content: Content) => Promise<unknown>,
) {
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
    fingerprint: fingerprintOf,
  }));
  const [history, setHistory] = useState<readonly Content[]>([]);
  const typedIn = useRef<Element>(null);

  const canTake = useCanReplaceEditor(!isDirty && !isSameContent(value, newest ?? value));
  useEffect(() => {
    if (!canTake || !newest) return;
    setTaken({ value: newest, readAt: Date.now() });
    setHistory([]);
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
