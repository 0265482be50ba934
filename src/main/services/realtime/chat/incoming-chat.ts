/*
 * Joins the two paths for one user: the event stream starts from the saved cursors, hands its
 * events to the same LiveMessages that takes the live frames, and saves its progress.
 */
import type { ChatOutlets } from './chat-outlets';
import { loadPersistedChatCursors, persistChatCursors } from './cursor-file';
import { applyChatEvent } from './event-effects';
import { ChatEventStream } from './event-stream';
import { fetchChatEvents } from './fetch-events';
import { LiveMessages } from './live-messages';

/** Both paths on which one user's chat arrives. Lives as long as that user's session. */
export interface IncomingChat {
  readonly messages: LiveMessages;
  readonly events: ChatEventStream;
}

export function openIncomingChat(userId: string, outlets: ChatOutlets): IncomingChat {
  // Read late on purpose: events has no value until the next statement, so LiveMessages mustn't
  // call this while it is being constructed.
  const messages = new LiveMessages(userId, outlets, () => events.catchUp);
  const events: ChatEventStream = new ChatEventStream(loadPersistedChatCursors(userId), {
    fetch: fetchChatEvents,
    apply: (event, isHistory) => applyChatEvent(event, isHistory, messages, outlets),
    save: (cursors) => persistChatCursors(userId, cursors),
  });
  return { messages, events };
}
