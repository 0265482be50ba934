/** Who is typing and who is online: passed on to the windows, never stored. */
import { isText, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { logger } from '../../../logger';
import type { SendEvent } from '../../broadcast';
import { peerPresence } from '../../chat/peer-presence';

export function handleTypingIndicator({ a, cid, uid, n }: UnknownRecord, send: SendEvent): void {
  logger.info(`[MqttRealtime] Typing event received: action=${a} conversation=${cid} user=${uid}`);
  if (!isText(cid) || !isText(uid)) return;
  const notice = { userId: uid, conversationId: cid };
  // A blank name counts as none, but any other is passed on untrimmed.
  const legacyName = isText(n) && n.trim() ? n : null;
  // Any other action is logged and dropped.
  if (a === 'start') send('onChatTypingStart', { ...notice, legacyName });
  else if (a === 'stop') send('onChatTypingStop', notice);
}

export function handlePresenceEvent({ uid, status }: UnknownRecord, send: SendEvent): void {
  const userId = textOrNull(uid);
  if (!userId) {
    logger.warn('[MqttRealtime] Presence event missing user ID');
    return;
  }
  logger.info(`[MqttRealtime] Presence event: user=${userId} status=${status}`);
  // Away is treated like offline: the user leaves peerPresence and the windows are told so. A
  // status other than these three changes nothing.
  if (status === 'online') {
    // Updated before the windows are told, so that the shared state is already current when they
    // react.
    peerPresence.joined(userId);
    send('onChatPresenceJoin', { userId });
  } else if (status === 'away' || status === 'offline') {
    peerPresence.left(userId);
    send('onChatPresenceLeave', { userId });
  }
}
