/** The operating system's banner for a chat message that arrives while the user looks elsewhere. */
import type { ChatPlace } from '@shared/bridge/members/chat';
import { isChatLegacyMediaCaption } from '@shared/chat/media';
import type { ChatMessage } from '@shared/chat/records';
import type { Release } from '@shared/core/release';
import { decideNotification } from '@shared/notifications/notification-gate';
import { displayNameOf } from '@shared/people/display-name';
import { logger } from '../logger';
import { desktop } from '../platform/current';
import { mirrorReader } from '../services/persistence/reader/mirror-reader';
import { getMqttRealtimeService } from '../services/realtime/mqtt-realtime-service';
import { type CapturedIdentity, captureIdentity } from '../services/sdk/identity-guard';
import { shownLanguage } from '../services/shown-language';
import { bringForward } from './bring-forward';
import { getNotificationGate } from './desktop-notifications';
import { createWindow, mainWindowRef } from './main-window';
import { tabOfWindow } from './tab-windows';

/**
 * A body of exactly 200 UTF-16 units passes whole, while one of 201 is cut to its first 197 plus
 * the ellipsis, so 198 are shown.
 */
const BODY_LIMIT = 200;
const BODY_CUT = 197;

const TEXTS = {
  en: { someone: 'Someone', noText: 'Sent a message' },
  de: { someone: 'Jemand', noText: 'Hat eine Nachricht gesendet' },
};

/**
 * The returned release is the subscription's own, so whoever starts the banners must keep it to
 * end them. An error in one message's banner is logged here and doesn't reach the service that
 * calls the listener.
 */
export const showChatNotifications = (): Release =>
  getMqttRealtimeService().onMessageFromPeer((message) => {
    try {
      maybeShowChatNotification(message);
    } catch (error) {
      logger.error('[MqttRealtime] Chat notification error:', error);
    }
  });

function maybeShowChatNotification(message: ChatMessage): void {
  const { id: messageId, sender_id, sender_name, conversation_id, content } = message;
  const { notifications } = desktop();
  const gate = getNotificationGate();
  const { show, silent } = decideNotification(gate);
  // The gate has a say twice: its general decision gives `show` and `silent`, and `messages` is a
  // separate switch for chat alone.
  if (!notifications.supported || !show || !gate.messages) return;
  if (!sender_id || !conversation_id) return;
  if (getMqttRealtimeService().windows.isChatInView()) return;
  const texts = TEXTS[shownLanguage()];
  const profile = lookUp(() => mirrorReader.get('profiles', sender_id));
  // Somebody new may write before their profile is here.
  const sender = displayNameOf(profile) ?? (sender_name || texts.someone);
  // A missing row, a failed read and an empty title all lead to a banner titled with the sender
  // alone.
  const group = lookUp(() => mirrorReader.get('chat_conversations', conversation_id))?.title;
  const body = content && !isChatLegacyMediaCaption(content) ? content : texts.noText;
  // Taken while the banner is made, because a capture at the click would only compare the later
  // account with itself.
  const identity = captureIdentity();
  notifications.show({
    title: group ? `${sender} in ${group}` : sender,
    body: body.length > BODY_LIMIT ? `${body.slice(0, BODY_CUT)}…` : body,
    silent,
    onClick: () => {
      // A banner can outlive its account in the system's notification centre.
      if (!identity.isSame()) return;
      const place = { conversationId: conversation_id, ...(messageId && { messageId }) };
      openConversation(place, identity).catch((error) =>
        logger.error('[MqttRealtime] A conversation could not be opened:', error),
      );
    },
  });
}

/** A banner without names is better than none. */
function lookUp<Row>(read: () => Row | null): Row | undefined {
  try {
    return read() ?? undefined;
  } catch {
    return undefined;
  }
}

/**
 * Prefers a separate window that already shows this conversation, and falls back to the main
 * window, which is created only if neither exists.
 */
async function openConversation(place: ChatPlace, identity: CapturedIdentity): Promise<void> {
  const { windows } = getMqttRealtimeService();
  const poppedOut = windows
    .all()
    .find((each) => tabOfWindow(each)?.tabParams.conversationId === place.conversationId);
  if (!poppedOut && !mainWindowRef()) await createWindow();
  const target = poppedOut ?? mainWindowRef();
  // Asked again because creating the window takes time, in which the account may have changed
  // since the click.
  if (!target || !identity.isSame()) return;
  windows.openConversation(target, place);
  await bringForward(target);
}
