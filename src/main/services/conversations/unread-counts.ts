import { type Release, releaseAll } from '@shared/core/release';
import { getMqttRealtimeService } from '../realtime/mqtt-realtime-service';
import { captureIdentity } from '../sdk/identity-guard';
import type { Account } from './account';
import { refreshConversation, reportWhatWasRead } from './conversation-actions';

/** Folds a burst of messages into one request. */
const BURST_MS = 100;

const waiting = new Map<string, NodeJS.Timeout>();

function signedIn(): Account | null {
  const identity = captureIdentity();
  const { userId } = identity;
  return userId ? { ...identity, userId } : null;
}

/**
 * Fetches the unread count that a new message has raised, without which a conversation that is being
 * watched can't be marked as read either, and reports what was read offline.
 */
export function keepUnreadCounts(): Release {
  const service = getMqttRealtimeService();
  return releaseAll([
    service.onMessageFromPeer(({ conversation_id: id }) => {
      if (!id || waiting.has(id)) return;
      waiting.set(id, setTimeout(() => void fetchCount(id), BURST_MS).unref());
    }),
    service.onCaughtUp(() => {
      const account = signedIn();
      if (account) void reportWhatWasRead(account);
    }),
  ]);
}

async function fetchCount(id: string): Promise<void> {
  waiting.delete(id);
  const account = signedIn();
  if (account) await refreshConversation(account, id);
}
