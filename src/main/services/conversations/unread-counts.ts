import type { Release } from '@shared/core/release';
import { getMqttRealtimeService } from '../realtime/mqtt-realtime-service';
import { captureIdentity } from '../sdk/identity-guard';
import { refreshConversation } from './conversation-actions';

/** Folds a burst of messages into one request. */
const BURST_MS = 100;

const waiting = new Map<string, NodeJS.Timeout>();

/**
 * Fetches the unread count that a new message has raised. Until it is here, a conversation that is
 * being watched can't be marked as read either.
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
  if (userId) await refreshConversation({ ...identity, userId }, id);
}
