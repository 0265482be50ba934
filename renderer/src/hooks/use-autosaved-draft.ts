import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { AutosavedDraft, type DraftTarget } from '@/lib/editors/autosaved-draft';
import { registerPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { showErrorToast } from '@/lib/feedback';
import { friendlyError } from '@/lib/friendly-error';
import { useViewActive } from '@/lib/query/view-activity';
import { offerWords } from '@/stores/unsaved-words';
import { currentActorScope, useActorScope } from './use-actor-scope';
import { useWindowCloseSave } from './use-window-close-save';

/**
 * An editor's draft of one record. It follows `stored` while clean, and is saved after a pause,
 * when its user turns to another tab or window, on unmount, before closing and before the record is
 * copied. Key the caller by `id`.
 */
export function useAutosavedDraft<Value>(
  id: string,
  stored: { readonly value: Value | undefined; readonly readAt: number },
  createTarget: () => DraftTarget<Value>,
) {
  const [scope] = useState(useActorScope());
  const isCurrent = () => currentActorScope() === scope;
  const [draft] = useState(() => {
    const target = createTarget();
    return new AutosavedDraft<Value>({
      ...target,
      write: (value, saved) =>
        isCurrent() ? target.write(value, saved) : Promise.reject(new Error('ACTOR_SCOPE_CHANGED')),
    });
  });
  const state = useSyncExternalStore(draft.subscribe, draft.getState);

  useLayoutEffect(() => {
    if (stored.value !== undefined && !state.isDirty) draft.receive(stored.value, stored.readAt);
  }, [draft, stored.value, stored.readAt, state.isDirty]);

  useEffect(() => {
    const release = registerPendingEditorWrite(id, () => draft.flush());
    // A record that a colleague has deleted may have taken its editor along.
    const leave = (error: unknown) => {
      const words = currentActorScope() === scope && draft.words();
      if (!words) return showErrorToast(error);
      offerWords((t) => t('sync.writeDropped', { reason: friendlyError(error, t) }), words);
    };
    return () => void draft.flush().catch(leave).finally(release);
  }, [draft, id, scope]);

  // The same record may be open there, and an edit made on the old state would undo this one.
  const isShown = useViewActive();
  useEffect(() => {
    // A failure is published as `saveError`.
    const save = () => void draft.flush().catch(() => {});
    if (!isShown) return save();
    window.addEventListener('blur', save);
    return () => window.removeEventListener('blur', save);
  }, [draft, isShown]);

  function discard(): boolean {
    if (isCurrent()) draft.discard();
    return isCurrent();
  }

  useWindowCloseSave(() => draft.getState().isDirty, draft.flush, {
    getDraft: draft.words,
    discard,
  });

  return { ...state, draft, discard };
}
