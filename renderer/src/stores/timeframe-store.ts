/*
 * Remembers the timeframe chosen for each contract and persists the choices under one key. The
 * actions replace `byContract` instead of changing it, and readers go through `selectTimeframe`,
 * which normalizes an entry or a missing one. On loading, the module also hooks the store up to
 * other windows and to the account reset.
 */
import { asRecord, isRecord, type UnknownRecord } from '@shared/core/guards';
import { normalizeTimeframeSelection, type TimeframeSelection } from '@shared/days/timeframe';
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { onAccountReset } from './account-reset';
import { followOtherWindows } from './follow-other-windows';

interface TimeframeState {
  /** Only contracts for which somebody chose. Entries are validated when read. */
  readonly byContract: UnknownRecord;
  setSelection(contractId: string, selection: TimeframeSelection): void;
  resetSelection(contractId: string): void;
}

/**
 * Drops entries that are not records: of { a: {…}, b: 'x' } only `a` remains.
 */
const sanitizePersisted = (stored: unknown): Pick<TimeframeState, 'byContract'> => ({
  byContract: Object.fromEntries(
    Object.entries(asRecord(asRecord(stored).byContract)).filter(([, entry]) => isRecord(entry)),
  ),
});

/** The one timeframe that scopes everything shown about a contract. */
export const useTimeframeStore = create<TimeframeState>()(
  persist(
    (set, get) => ({
      byContract: {},
      setSelection: (contractId, selection) =>
        set({ byContract: { ...get().byContract, [contractId]: selection } }),
      resetSelection(contractId) {
        const { [contractId]: stored, ...others } = get().byContract;
        // Without an entry nothing is set, which spares subscribers and storage a pointless
        // update.
        if (stored) set({ byContract: others });
      },
    }),
    {
      name: 'quorvandel-timeframe-scope',
      version: 1,
      partialize: ({ byContract }) => ({ byContract }),
      migrate: sanitizePersisted,
      // `persist` calls `migrate` only when the stored version differs, so the entries are
      // sanitized here too. `byContract` is taken whole from storage, not joined with the one in
      // memory.
      merge: (stored, state) => ({ ...state, ...sanitizePersisted(stored) }),
    },
  ),
);

/** Returns a new object at every call: in a component, use `useClientTimeframe`. */
export const selectTimeframe = (
  { byContract }: Pick<TimeframeState, 'byContract'>,
  contractId: string | null | undefined,
): TimeframeSelection => normalizeTimeframeSelection(contractId && byContract[contractId], null);

followOtherWindows(useTimeframeStore);
onAccountReset(() => useTimeframeStore.setState({ byContract: {} }));
