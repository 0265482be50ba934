import { asRecord, isText } from '../core/guards';

const MAX_CARDS = 64;
const MAX_CARD_ID_LENGTH = 64;

/** A card on the home screen of the client's app. The list's order is the screen's. */
export interface DashboardCardSlot {
  readonly id: string;
  readonly visible: boolean;
  /** The client may not change this card. */
  readonly locked: boolean;
}

export interface DashboardPreset {
  readonly cards: readonly DashboardCardSlot[];
  /** True also when the stored cards are unusable. */
  readonly configured: boolean;
}

/** Null unless the whole list is usable. Unknown ids are kept: a newer app may have such cards. */
export function sanitizeCards(cards: unknown): DashboardCardSlot[] | null {
  if (!Array.isArray(cards) || cards.length === 0 || cards.length > MAX_CARDS) return null;
  const slots = new Map<string, DashboardCardSlot>();
  for (const card of cards) {
    const { id, visible, locked } = asRecord(card);
    if (!isText(id) || !id || id.length > MAX_CARD_ID_LENGTH || slots.has(id)) return null;
    slots.set(id, { id, visible: visible === true, locked: locked === true });
  }
  return [...slots.values()];
}
