/*
 * Gives the timeframe stored for a contract, checked against its phases, and a setter that writes
 * to the same store.
 */
import { normalizeTimeframeSelection, type TimeframeSelection } from '@shared/days/timeframe';
import { useCallback, useEffect, useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { selectTimeframe, useTimeframeStore } from '@/stores/timeframe-store';

/** Pass null for `phases` while they load: a chosen phase is forgotten once a list lacks it. */
export function useClientTimeframe(
  contractId: string | null,
  phases: readonly { readonly id: string }[] | null,
) {
  const stored = useTimeframeStore(useShallow((state) => selectTimeframe(state, contractId)));
  const selection = useMemo(() => normalizeTimeframeSelection(stored, phases), [stored, phases]);

  // A preset that normalizing replaced, as when a lost phase becomes 7d, no longer matches the
  // store. Resetting it keeps the old phase from coming back with a later list.
  const lostItsPhase = selection.preset !== stored.preset;
  useEffect(() => {
    if (lostItsPhase && contractId) useTimeframeStore.getState().resetSelection(contractId);
  }, [lostItsPhase, contractId]);

  const setSelection = useCallback(
    (next: TimeframeSelection) => {
      // Without a contract there is no key to store under, so the choice is dropped.
      if (contractId) useTimeframeStore.getState().setSelection(contractId, next);
    },
    [contractId],
  );
  return { selection, setSelection };
}
