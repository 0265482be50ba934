import { useEffect, useEffectEvent } from 'react';

interface Editor {
  isDirty(): boolean;
  /** Fails when it can't; the draft then stays. */
  save(): Promise<unknown>;
}

const editors = new Set<Editor>();

/**
 * Registers an editor of this window for as long as it is shown: its unsaved changes are saved
 * before the window closes or the user signs out.
 */
export function useWindowCloseSave(isDirty: () => boolean, save: () => Promise<unknown>): void {
  const askDirty = useEffectEvent(isDirty);
  const runSave = useEffectEvent(save);
  useEffect(() => {
    const editor: Editor = { isDirty: () => askDirty(), save: () => runSave() };
    editors.add(editor);
    return () => void editors.delete(editor);
  }, []);
}

export const hasUnsavedEditors = (): boolean => [...editors].some((editor) => editor.isDirty());

/** Answers whether nothing unsaved is left. */
export async function saveAllWindowEditors(): Promise<boolean> {
  const dirty = [...editors].filter((editor) => editor.isDirty());
  const results = await Promise.allSettled(dirty.map((editor) => editor.save()));
  return results.every(({ status }) => status === 'fulfilled');
}
