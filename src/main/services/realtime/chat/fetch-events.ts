import { isFiniteNumber, isRecord, type UnknownRecord } from '@shared/core/guards';
import { logger } from '../../../logger';
import { authorizedGet } from '../authorized-get';
import type { ChatCursors } from './cursor-file';

const PAGE_SIZE = 100;

export interface ChatEventsPage {
  readonly events: readonly UnknownRecord[];
  readonly hasMore: boolean;
  readonly nextDeliverySeq: number;
}

/** The events after the user cursor, or else after the delivery cursor. Null when that fails. */
export async function fetchChatEvents(after: ChatCursors): Promise<ChatEventsPage | null> {
  const bound =
    after.user === null ? `after_delivery_seq=${after.delivery}` : `after_user_seq=${after.user}`;
  try {
    const page = await authorizedGet(`/api/v2/chat/events?${bound}&limit=${PAGE_SIZE}`, {
      context: 'Chat events catch-up',
      unauthorized: 'Chat events request failed:',
      refused: '[MqttRealtime] Chat events request failed:',
    });
    // Taken for the end of the stream, an empty object would make the rest of the history news.
    if (!isRecord(page) || (page.events === undefined && page.has_more === undefined)) return null;
    return {
      events: Array.isArray(page.events) ? page.events.filter(isRecord) : [],
      hasMore: page.has_more === true,
      nextDeliverySeq: isFiniteNumber(page.next_delivery_seq) ? page.next_delivery_seq : 0,
    };
  } catch (error) {
    logger.error('[MqttRealtime] Failed to fetch chat events:', error);
    return null;
  }
}
