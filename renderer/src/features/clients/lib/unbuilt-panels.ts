import { PANEL_COMPONENTS } from '@/features/registry';
import { CLIENT_PANELS } from './client-panels';
import type { ClientPanelId } from './panel-ids';

/** A panel is offered as soon as a feature contributes it. */
export const UNBUILT_PANEL_IDS: readonly ClientPanelId[] = CLIENT_PANELS.map(({ id }) => id).filter(
  (id) => !PANEL_COMPONENTS[id],
);

/** The nutrition plan owns the meal slots: a second editor would let the two disagree. */
export const HIDDEN_PANEL_IDS: readonly ClientPanelId[] = ['mealSchedule'];

export const isPanelVisible = (panelId: ClientPanelId): boolean =>
  !UNBUILT_PANEL_IDS.includes(panelId) && !HIDDEN_PANEL_IDS.includes(panelId);
