/*
 * Gathers what can be done with a message and defines the context through which rows receive it.
 * Some commands run mutations, some leave a request in the chat store, such as a reply, an edit or
 * a jump, and some open an overlay whose state is held here. Messages that `isBubble` recognizes
 * are pending entries of the store and are sent again or dropped there, while the others are
 * retried or deleted by way of a mutation or a dialog.
 */
import { createContext, useContext, useMemo, useState } from 'react';
import type { MessageItem } from '@/lib/chat/view-models';
import { useChatStore } from '@/stores/chat-store';
import { withdrawWords } from '@/stores/unsaved-words';
import { forwardMediaOf, payloadOf } from '../lib/message-payload';
import { isBubble, ownEmojis } from '../lib/timeline';
import {
  useAddReaction,
  useRemoveReaction,
  useRetryMessage,
  useTogglePinMessage,
} from './use-chat-mutations';
import type { SendContextMessage } from './use-context-send';

type MessageDialog = 'delete' | 'receipts' | 'image';

export type MessageOverlay =
  | { readonly kind: MessageDialog; readonly message: MessageItem }
  | { readonly kind: 'setVideo'; readonly mediaId: string };

/** What can be done with a message. The commands keep their identity, so rows don't render again. */
export function useMessageCommands(
  conversationId: string,
  userId: string,
  send: SendContextMessage,
) {
  const [overlay, setOverlay] = useState<MessageOverlay>();
  // Only `mutate` is taken from each mutation, since React Query keeps its identity. The whole
  // result object is new on each render and would rebuild the commands with it.
  const { mutate: addReaction } = useAddReaction(conversationId);
  const { mutate: removeReaction } = useRemoveReaction(conversationId);
  const { mutate: togglePin } = useTogglePinMessage(conversationId);
  const { mutate: retry } = useRetryMessage(conversationId);

  const commands = useMemo(() => {
    // Only actions are called on this snapshot. A state field read from it would stay as it was
    // when the memo last ran.
    const store = useChatStore.getState();
    const dropBubble = ({ id }: MessageItem) => store.removePendingMessage(conversationId, id);
    return {
      open: (kind: MessageDialog, message: MessageItem) => setOverlay({ kind, message }),
      playSetVideo: (mediaId: string) => setOverlay({ kind: 'setVideo', mediaId }),
      jumpTo: (messageId: string) => store.setPendingScrollToMessage({ conversationId, messageId }),
      reply: (message: MessageItem) => store.setReplyingTo(message),
      edit: (message: MessageItem) => store.setEditingMessage(message),
      forward: (message: MessageItem) =>
        store.setForwardMessageContent(message.content, forwardMediaOf(message)),
      togglePin: (message: MessageItem) => togglePin(message),
      toggleReaction(message: MessageItem, emoji: string) {
        // The direction follows from the message as the row passes it in: an emoji that the user
        // has already given is taken back.
        const change = ownEmojis(message, userId).includes(emoji) ? removeReaction : addReaction;
        change({ messageId: message.id, emoji });
      },
      // A bubble goes out as a new message and is dropped only once `send` has taken it, so a
      // refusal leaves it in place. Any other message is retried under its own id.
      sendAgain(message: MessageItem) {
        if (!isBubble(message))
          retry(message.id, { onSuccess: () => withdrawWords(message.content) });
        else if (send(payloadOf(message))) dropBubble(message);
      },
      discard: (message: MessageItem) =>
        isBubble(message) ? dropBubble(message) : setOverlay({ kind: 'delete', message }),
    };
  }, [conversationId, userId, send, addReaction, removeReaction, togglePin, retry]);

  return { commands, overlay, closeOverlay: () => setOverlay(undefined) };
}

/** What every message of one conversation needs. */
export interface MessageScope {
  readonly userId: string;
  readonly isGroup: boolean;
  readonly canPin: boolean;
  readonly mentionNames: readonly string[];
  readonly commands: ReturnType<typeof useMessageCommands>['commands'];
}

/**
 * The null default lets `useMessageScope` notice a missing provider and throw, so its callers
 * needn't check for null.
 */
export const MessageScopeContext = createContext<MessageScope | null>(null);

export function useMessageScope(): MessageScope {
  const scope = useContext(MessageScopeContext);
  if (!scope) throw new Error('A message must be rendered inside a message list');
  return scope;
}
