import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { onAccountReset } from '@/stores/account-reset';
import { followOtherWindows } from '@/stores/follow-other-windows';

export interface SetupDecisions {
  readonly reviewed: readonly string[];
  readonly omitted: readonly string[];
  readonly completed: boolean;
  /** The first day of the first week; undefined follows the contract's start. */
  readonly firstDay?: string;
}

export const NO_DECISIONS: SetupDecisions = { reviewed: [], omitted: [], completed: false };

/** What the coach decided in the setup guides, by company and contract. */
export const useSetupDecisionsStore = create<{
  readonly byScope: Readonly<Record<string, SetupDecisions>>;
}>()(persist(() => ({ byScope: {} }), { name: 'quorvandel-client-setup' }));

export const saveSetupDecisions = (scope: string, changes: Partial<SetupDecisions>): void =>
  void useSetupDecisionsStore.setState(({ byScope }) => ({
    byScope: { ...byScope, [scope]: { ...NO_DECISIONS, ...byScope[scope], ...changes } },
  }));

followOtherWindows(useSetupDecisionsStore);
onAccountReset(() => useSetupDecisionsStore.setState({ byScope: {} }));
