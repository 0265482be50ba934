import type { DashboardCardSlot } from '@shared/clients/dashboard-cards';
import { isOneOf } from '@shared/core/guards';

/** Notices of the system are not content, so staff can't take them away. */
export const CONFIGURABLE_DASHBOARD_CARD_IDS = [
  'night',
  'pillarRow',
  'workout',
  'habits',
  'calorieCompact',
  'supplements',
  'checkIn',
  'goals',
  'weight',
  'weeklyRecap',
] as const;

/** Always first, visible and unlocked. */
export const PINNED_DASHBOARD_CARD_ID = 'night';

export const dashboardCardLabelKey = (id: string) => `clients.dashboardSettings.cards.${id}`;

/** The whole catalogue in the stored order. A card that is newer than the preset is shown. */
export function foldPresetOntoCatalog(stored: readonly DashboardCardSlot[]): DashboardCardSlot[] {
  const slots = new Map(
    stored.filter(({ id }) => id !== PINNED_DASHBOARD_CARD_ID).map((slot) => [slot.id, slot]),
  );
  return [
    ...new Set([PINNED_DASHBOARD_CARD_ID, ...slots.keys(), ...CONFIGURABLE_DASHBOARD_CARD_IDS]),
  ]
    .filter((id) => isOneOf(CONFIGURABLE_DASHBOARD_CARD_IDS, id))
    .map((id) => slots.get(id) ?? { id, visible: true, locked: false });
}
