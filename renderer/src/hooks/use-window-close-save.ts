import { useContext, useLayoutEffect, useReducer, useRef } from 'react';
import { flushSync } from 'react-dom';
import {
  type DraftRecovery,
  publishDirtyFlag,
  registerEditor,
} from '@/lib/editors/editor-registry';
import { EditorTabContext, EndsWithContractContext } from '@/lib/editors/editor-tab-context';

/**
 * Registers an editor: its draft is saved before its tab or window closes, before the tab pops
 * out and before a sign-out.
 *
 * `save` resolves once `isDirty` is false for what it wrote, or rejects with a sentence for the
 * user. Without `recovery`, a draft that can't be saved can be neither copied nor discarded.
 */
export function useWindowCloseSave(
  isDirty: () => boolean,
  save: () => Promise<unknown>,
  recovery?: DraftRecovery,
): void {
  const tabId = useContext(EditorTabContext);
  const endsWithContract = useContext(EndsWithContractContext);
  const latest = useRef({ isDirty, save, recovery });
  const [, renderAgain] = useReducer((renders: number) => renders + 1, 0);

  useLayoutEffect(
    () =>
      registerEditor({
        tabId,
        endsWithContract,
        get recovery() {
          return latest.current.recovery;
        },
        isDirty: () => latest.current.isDirty(),
        async save() {
          await latest.current.save();
          // The state that the save has set isn't rendered yet, so `isDirty` would still see the
          // old draft and have it saved twice.
          flushSync(renderAgain);
        },
      }),
    [tabId, endsWithContract],
  );

  useLayoutEffect(() => {
    latest.current = { isDirty, save, recovery };
    publishDirtyFlag(tabId);
  });
}
