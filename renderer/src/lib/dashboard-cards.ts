import { type DashboardCardSlot, sanitizeCards } from '@shared/clients/dashboard-cards';
import { isOneOf } from '@shared/core/guards';
import { mergeDocuments } from '@shared/sdk/merge-documents';

type Cards = readonly DashboardCardSlot[];

export type CardsEdit = readonly [cards: Cards, before: Cards];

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
export function foldPresetOntoCatalog(stored: Cards): DashboardCardSlot[] {
  const slots = new Map(
    stored.filter(({ id }) => id !== PINNED_DASHBOARD_CARD_ID).map((slot) => [slot.id, slot]),
  );
  return [
    ...new Set([PINNED_DASHBOARD_CARD_ID, ...slots.keys(), ...CONFIGURABLE_DASHBOARD_CARD_IDS]),
  ]
    .filter((id) => isOneOf(CONFIGURABLE_DASHBOARD_CARD_IDS, id))
    .map((id) => slots.get(id) ?? { id, visible: true, locked: false });
}

/** The same with an edit on top, which leaves alone what others have stored since it began. */
export function editedCards(stored: Cards | null | undefined, edit?: CardsEdit): Cards {
  const latest = foldPresetOntoCatalog(stored ?? []);
  return sanitizeCards(edit && mergeDocuments(...edit, latest, 'own')) ?? latest;
}
