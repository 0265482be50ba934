/*
 * Moves a metric to another focus rank within a contract, which can take several writes.
 * `setFocus` plans the steps from the stored ranks, hands them to `runFocusPlan` and then
 * refreshes the cached settings. Until that is done, the hook shows the ranks from before.
 */
import { useState } from 'react';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { ipc, unwrap } from '@/lib/ipc';
import type { Id } from '@/lib/query/keys/key';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';
import { useQueryClient } from '@/lib/query/view-query';
import {
  type FocusConflict,
  type FocusMap,
  type FocusRank,
  focusConflictFrom,
  planFocusChange,
  runFocusPlan,
} from '../lib/metric-focus';

export interface FocusFailure {
  /**
   * Null when no response named a conflict; `error` then is all there is to go by.
   */
  readonly conflict: FocusConflict | null;
  readonly error: unknown;
  readonly rollbackFailed: boolean;
}

/** Moves a contract's focus ranks. The caller locks its controls while `isPending`. */
export function useClientMetricFocus(contractId: Id, stored: FocusMap) {
  const cache = useQueryClient();
  /** The ranks from before the running plan: its steps in between are not shown. */
  const [before, setBefore] = useState<FocusMap | null>(null);
  const [failure, setFailure] = useState<FocusFailure | null>(null);

  async function setFocus(metricId: string, target: FocusRank | null): Promise<boolean> {
    if (!contractId) return false;
    const steps = planFocusChange(stored, metricId, target);
    // A metric that already has the wanted rank counts as success, without a request.
    if (steps.length === 0) return true;

    const actor = currentActorScope();
    let conflict: FocusConflict | null = null;
    setBefore(stored);
    setFailure(null);
    try {
      const write = async (id: string, focus_rank: FocusRank | null) => {
        // Checked before each write, since the account can change between two steps and the rest
        // of the plan would then go out under another identity.
        if (currentActorScope() !== actor) throw new Error('Identity changed');
        const response = await ipc.clientMetricSettings.update(contractId, id, { focus_rank });
        // Read before `unwrap`, which may throw. A later response without a conflict keeps the one
        // already found.
        conflict = focusConflictFrom(response) ?? conflict;
        unwrap(response);
      };
      const result = await finishBeforeClosing(runFocusPlan(steps, write));
      // Runs after a failure too, as some steps may have been written. It is awaited while
      // `before` still covers the stored ranks.
      await invalidateEntityQueries(cache, 'clientMetricSettings');
      if (!result.ok) {
        setFailure({
          conflict,
          error: result.error,
          rollbackFailed: result.rollbackFailed,
        });
      }
      return result.ok;
    } finally {
      // In `finally`, because a throw would otherwise leave `isPending` true and the caller's
      // controls locked.
      setBefore(null);
    }
  }

  return { focusMap: before ?? stored, isPending: before !== null, failure, setFocus };
}
