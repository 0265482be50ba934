import { useEffect } from 'react';
import { hasUnsavedEditors, saveAllWindowEditors } from '@/lib/editor-saves';
import { ipc } from '@/lib/ipc';

/** Keeps the window open until its unsaved editors are saved, then closes it. */
export function useSaveBeforeClose(): void {
  useEffect(() => {
    const saveFirst = async (closing: BeforeUnloadEvent) => {
      if (!hasUnsavedEditors()) return;
      closing.preventDefault();
      if (await saveAllWindowEditors()) await ipc.win.close();
    };
    window.addEventListener('beforeunload', saveFirst);
    return () => window.removeEventListener('beforeunload', saveFirst);
  }, []);
}
