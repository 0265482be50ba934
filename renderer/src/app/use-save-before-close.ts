import { useEffect } from 'react';
import { settleDrafts } from '@/lib/editors/close-tabs';
import { allEditors, holdsDraft } from '@/lib/editors/editor-registry';
import { ipc } from '@/lib/ipc';
import { forgetTypedWords } from './use-typed-words';

/** Keeps the window open until its drafts are saved or discarded, then closes it. */
export function useSaveBeforeClose(): void {
  useEffect(() => {
    // An editor whose draft was discarded may not have rendered that yet.
    let isSettled = false;
    const saveFirst = async (closing: BeforeUnloadEvent) => {
      if (isSettled || !allEditors().some(holdsDraft)) return forgetTypedWords();
      closing.preventDefault();
      if (!(await settleDrafts(allEditors))) return;
      isSettled = true;
      try {
        await ipc.win.close();
      } finally {
        isSettled = false;
      }
    };
    window.addEventListener('beforeunload', saveFirst);
    return () => window.removeEventListener('beforeunload', saveFirst);
  }, []);
}
