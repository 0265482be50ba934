import type { Release } from '@shared/core/release';
import { logger } from '../../logger';
import { getChatRestService } from '../chat/rest/chat-rest-service';
import { getMqttRealtimeService } from '../realtime/mqtt-realtime-service';
import { captureIdentity } from '../sdk/identity-guard';
import { admitChatWrite } from './conversation-actions';

/** Folds a burst of messages into one request. */
const BURST_MS = 100;

const waiting = new Map<string, NodeJS.Timeout>();

/**
 * Fetches the unread count that a new message has raised. A pull would bring it a quarter of a
 * minute later, since the server withholds its youngest rows, and until then a conversation that
 * is being watched could not be marked as read either.
 */
export const keepUnreadCounts = (): Release =>
  getMqttRealtimeService().onMessageFromPeer(({ conversation_id: id }) => {
    if (!id || waiting.has(id)) return;
    waiting.set(id, setTimeout(() => void fetchCount(id), BURST_MS).unref());
  });

async function fetchCount(id: string): Promise<void> {
  waiting.delete(id);
  const identity = captureIdentity();
  const { userId } = identity;
  if (!userId) return;
  try {
    const conversation = await getChatRestService().getConversation(id);
    await admitChatWrite({ ...identity, userId }, conversation);
  } catch (error) {
    logger.warn('[ChatDataIPC] Unread count deferred to the next pull:', error);
  }
}
