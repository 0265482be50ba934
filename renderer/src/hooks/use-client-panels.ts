import { useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import {
  type ClientPanelConfig,
  enabledFlags,
  getAccessiblePanels,
  isPanelVisible,
  PREPARATION_PANEL_IDS,
} from '@/lib/client-panels';
import { CYCLE_TRACKING_PANEL_IDS } from '@/lib/cycle-tracking-state';
import type { Id } from '@/lib/query/keys/key';
import { useAuthStore } from '@/stores/auth-store';
import { panelKey, useClientDetailUiStore } from '@/stores/client-detail-ui-store';
import { useAssignment, usePreparationAssignment } from './use-assignment';
import { useWorkspaceContract } from './use-client-contracts';
import { useClientFeatureSettings } from './use-client-feature-settings';
import { useCycleTrackingSetting } from './use-cycle-tracking-setting';
import { useFeatureFlags } from './use-feature-flags';

const NO_PANELS: readonly ClientPanelConfig[] = [];

const idsOf = (panels: readonly ClientPanelConfig[] | undefined) =>
  panels?.map(({ id }) => id).join();

interface Known {
  readonly panels?: readonly ClientPanelConfig[];
  /** Assigned by the rule that holds for the selected contract. */
  readonly canCoach: boolean;
}

/** The panels that the signed-in user sees for this client, in the selected contract. */
export function useClientPanels(clientId: Id) {
  const { role } = useAuthStore();
  const { contract, contracts } = useWorkspaceContract(clientId);
  const ordinary = useAssignment(clientId);
  const preparation = usePreparationAssignment(clientId, contract);
  const flags = useFeatureFlags().data;
  const features = useClientFeatureSettings(clientId).data;
  const cycleTracking = useCycleTrackingSetting();

  const isPreparing = contract?.status === 'pending';
  const { isAssigned, isKnown } = isPreparing ? preparation : ordinary;
  const current = getAccessiblePanels(role ? [role] : [], isAssigned, enabledFlags(flags)).filter(
    ({ id }) =>
      isPanelVisible(id) &&
      (!isPreparing || PREPARATION_PANEL_IDS.has(id)) &&
      // A trainer who lost the client has none of the rows, and would read its figures as zeros.
      (id !== 'status' || contract || isAssigned) &&
      (cycleTracking.showSurfaces || !CYCLE_TRACKING_PANEL_IDS.has(id)),
  );

  // What was last known stays while its inputs reload: a panel that blinked would lose its draft.
  const [{ panels, canCoach }, setKnown] = useState<Known>({ canCoach: false });
  const hasChanged = idsOf(panels) !== idsOf(current) || canCoach !== isAssigned;
  if (isKnown && !contracts.isPending && hasChanged)
    setKnown({ panels: current, canCoach: isAssigned });

  const disabledClientFeatures: ReadonlySet<string> = new Set(
    Object.entries(features ?? {}).flatMap(([feature, on]) => (on ? [] : feature)),
  );
  return {
    panels: panels ?? NO_PANELS,
    isKnown: panels !== undefined,
    isAssigned: ordinary.isAssigned,
    canCoach,
    disabledClientFeatures,
  };
}

/** Undefined for a panel that was never toggled. Other clients' flags cause no render. */
export const useClientPanelState = (
  clientId: string,
  panels: readonly { readonly id: string }[],
): Readonly<Record<string, boolean | undefined>> =>
  useClientDetailUiStore(
    useShallow(({ openPanels }) =>
      Object.fromEntries(panels.map(({ id }) => [id, openPanels[panelKey(clientId, id)]])),
    ),
  );

export const useClientPanelFocusRequest = (clientId: string) =>
  useClientDetailUiStore(({ focusRequest }) =>
    focusRequest?.clientId === clientId ? focusRequest : undefined,
  );
