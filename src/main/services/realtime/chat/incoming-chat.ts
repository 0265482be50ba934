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
  const messages = new LiveMessages(userId, outlets);
  const events = new ChatEventStream(loadPersistedChatCursors(userId), {
    fetch: fetchChatEvents,
    apply: (event, isSilent) => applyChatEvent(event, isSilent, messages, outlets),
    save: (cursors) => persistChatCursors(userId, cursors),
  });
  return { messages, events };
}
