import { useContext, useState } from 'react';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import type { TabParams } from '@/lib/tabs/tab';
import { useLayoutStore } from '@/stores/layout-store';

/**
 * State that starts from a tab's params. Opening an open tab again replaces its params without
 * remounting it, so each arrival that carries any is applied too. `fromParams` gets the present
 * state then, and may keep parts of it. Once the user changes the state, the tab forgets its params,
 * or the next start would undo that.
 */
export function useStateFromParams<State extends object>(
  params: TabParams,
  fromParams: (params: TabParams, before?: State) => State,
): readonly [State, (changes: Partial<State>) => void] {
  const tabId = useContext(EditorTabContext);
  const [state, setState] = useState(() => fromParams(params));
  const [applied, setApplied] = useState(params);
  const hasParams = Object.keys(params).length > 0;
  if (params !== applied) {
    setApplied(params);
    if (hasParams) setState(fromParams(params, state));
  }
  function change(changes: Partial<State>): void {
    setState((before) => ({ ...before, ...changes }));
    if (tabId && hasParams) useLayoutStore.getState().forgetTabParams(tabId);
  }
  return [state, change];
}
