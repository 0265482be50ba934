import { useState } from 'react';
import type { TabParams } from '@/lib/tabs/tab';

/**
 * State that starts from a tab's params. Opening an open tab again replaces its params without
 * remounting it, so each arrival that carries any is applied too. `fromParams` gets the present
 * state then, and may keep parts of it.
 */
export function useStateFromParams<State extends object>(
  params: TabParams,
  fromParams: (params: TabParams, before?: State) => State,
): readonly [State, (changes: Partial<State>) => void] {
  const [state, setState] = useState(() => fromParams(params));
  const [applied, setApplied] = useState(params);
  if (params !== applied) {
    setApplied(params);
    if (Object.keys(params).length > 0) setState(fromParams(params, state));
  }
  return [state, (changes) => setState((before) => ({ ...before, ...changes }))];
}
