/*
 * Holds the chat state of one window in memory: selection, presence, typing, connection, unsent
 * bubbles and drafts. Setters put a new Map, Set or array in place of the old one and never change
 * it, because subscribers notice a change by identity. Typing users and bubbles are lists by
 * conversation, written through `setTyping` and `setPending`; a bubble known only by its temporary
 * id is found through `changePending`. `endSession` puts back the starting values but spares the
 * set-video drafts.
 */
import type { ChatForwardMedia } from '@shared/chat/records';
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import { create } from 'zustand';
import type { MessageItem, TypingUser } from '@/lib/chat/view-models';

export type ConnectionStatus = 'connected' | 'disconnected' | 'reconnecting';

export interface ScrollTarget {
  readonly conversationId: string;
  readonly messageId: string;
}

interface ChatData {
  readonly selectedConversationId: string | null;
  readonly onlineUserIds: ReadonlySet<string>;
  readonly typingUsers: ReadonlyMap<string, readonly TypingUser[]>;
  readonly connectionStatus: ConnectionStatus;
  readonly reconnectAttempt: number;
  readonly reconnectMaxAttempts: number;
  readonly connectionError: string | null;
  /** A message arrived while no chat tab was active. */
  readonly newMessageIndicator: boolean;
  /** Bubbles of sends that are in flight or have failed, by conversation. */
  readonly pendingMessages: ReadonlyMap<string, readonly MessageItem[]>;
  /** What was just chosen to be answered or edited, until its conversation takes it over. */
  readonly replyingTo: MessageItem | null;
  readonly editingMessage: MessageItem | null;
  readonly forwardMessageContent: string | null;
  readonly forwardMessageMedia: ChatForwardMedia | null;
  readonly showArchived: boolean;
  readonly pendingScrollToMessage: ScrollTarget | null;
  /** By `setVideoDraftKey`, which keeps a draft with its account. */
  readonly setVideoDrafts: ReadonlyMap<string, SetVideoReference>;
}

export interface ChatState extends ChatData {
  selectConversation(id: string | null): void;
  setOnlineUsers(userIds: readonly string[]): void;
  addOnlineUser(userId: string): void;
  removeOnlineUser(userId: string): void;
  isUserOnline(userId: string): boolean;
  setConnectionConnected(): void;
  setConnectionDisconnected(error?: string): void;
  setConnectionReconnecting(attempt: number, maxAttempts: number): void;
  setNewMessageIndicator(flag: boolean): void;

  addTypingUser(conversationId: string, userId: string, legacyName: string | null): void;
  removeTypingUser(conversationId: string, userId: string): void;
  getTypingUsers(conversationId: string): readonly TypingUser[];

  addPendingMessage(conversationId: string, message: MessageItem): void;
  removePendingMessage(conversationId: string, tempId: string): void;
  getPendingMessages(conversationId: string): readonly MessageItem[];
  replacePendingWithReal(tempId: string, message: MessageItem): void;
  updatePendingStatus(tempId: string, status: 'sending' | 'sent' | 'failed'): void;

  setReplyingTo(message: MessageItem | null): void;
  setEditingMessage(message: MessageItem | null): void;
  setForwardMessageContent(content: string | null, media?: ChatForwardMedia): void;
  setShowArchived(flag: boolean): void;
  setPendingScrollToMessage(target: ScrollTarget | null): void;

  /** False when the key already holds a draft. */
  stageSetVideoDraft(key: string, reference: SetVideoReference): boolean;
  /** Leaves a newer draft alone. */
  clearSetVideoDraft(key: string, reference: SetVideoReference): void;
  /** Forgets everything but the set-video drafts. */
  endSession(): void;
}

// Selectors compare by identity, so a fresh empty list would render without end.
export const EMPTY_TYPING: readonly TypingUser[] = [];
export const EMPTY_PENDING: readonly MessageItem[] = [];

/**
 * These Sets and Maps are put into the store again at each `endSession`, so code that added to one
 * in place would carry its entries into the next session. The type leaves the drafts out, which is
 * what lets them survive.
 */
const SESSION: Omit<ChatData, 'setVideoDrafts'> = {
  selectedConversationId: null,
  onlineUserIds: new Set(),
  typingUsers: new Map(),
  // Optimistic, so that no banner flashes before the first report.
  connectionStatus: 'connected',
  reconnectAttempt: 0,
  reconnectMaxAttempts: 0,
  connectionError: null,
  newMessageIndicator: false,
  pendingMessages: new Map(),
  replyingTo: null,
  editingMessage: null,
  forwardMessageContent: null,
  forwardMessageMedia: null,
  showArchived: false,
  pendingScrollToMessage: null,
};

/**
 * Matches both forms of a bubble: one whose own id is the temporary one, and one that has a real
 * id and carries the temporary one beside it.
 */
const hasTempId = (message: MessageItem, tempId: string) =>
  message.tempId === tempId || message.id === tempId;

/** What the chat of one window knows beyond the server's data. Nothing here is saved. */
export const useChatStore = create<ChatState>((set, get) => {
  const setTyping = (conversationId: string, users: readonly TypingUser[]) =>
    set({ typingUsers: new Map(get().typingUsers).set(conversationId, users) });

  const setPending = (conversationId: string, messages: readonly MessageItem[]) =>
    set({ pendingMessages: new Map(get().pendingMessages).set(conversationId, messages) });

  // Looks through all conversations, since the caller has only the temporary id. `setPending`
  // replaces the store's Map, so the one being looped over stays as it was. An id that is found
  // nowhere changes nothing.
  function changePending(tempId: string, change: (bubble: MessageItem) => MessageItem): void {
    for (const [conversationId, bubbles] of get().pendingMessages) {
      const index = bubbles.findIndex((bubble) => hasTempId(bubble, tempId));
      // `findIndex` gives -1 for no match, and `bubbles[-1]` is undefined, so the check below
      // skips that conversation.
      const bubble = bubbles[index];
      if (bubble) setPending(conversationId, bubbles.with(index, change(bubble)));
    }
  }

  return {
    ...SESSION,
    setVideoDrafts: new Map(),

    selectConversation: (selectedConversationId) => set({ selectedConversationId }),
    setOnlineUsers: (userIds) => set({ onlineUserIds: new Set(userIds) }),
    // The Set drops an id that is already there, so adding a user twice counts once, and one
    // removal is enough.
    addOnlineUser: (userId) => get().setOnlineUsers([...get().onlineUserIds, userId]),
    removeOnlineUser: (userId) =>
      get().setOnlineUsers([...get().onlineUserIds].filter((id) => id !== userId)),
    isUserOnline: (userId) => get().onlineUserIds.has(userId),
    // Clears the error but leaves the attempt counts at their last values, until the next
    // reconnecting report or `endSession`.
    setConnectionConnected: () => set({ connectionStatus: 'connected', connectionError: null }),
    setConnectionDisconnected: (error) =>
      set({ connectionStatus: 'disconnected', connectionError: error ?? null }),
    // Keeps the error of the last disconnection, which stays readable while attempts go on.
    setConnectionReconnecting: (reconnectAttempt, reconnectMaxAttempts) =>
      set({ connectionStatus: 'reconnecting', reconnectAttempt, reconnectMaxAttempts }),
    setNewMessageIndicator: (newMessageIndicator) => set({ newMessageIndicator }),

    addTypingUser(conversationId, userId, legacyName) {
      const users = get().getTypingUsers(conversationId);
      // Repeated signals from one user leave the list untouched, so they cause no update. The
      // first `legacyName` stays.
      if (users.some((user) => user.userId === userId)) return;
      setTyping(conversationId, [...users, { userId, conversationId, legacyName }]);
    },
    // Nothing here expires by itself: a user counts as typing until this is called or the session
    // ends.
    removeTypingUser(conversationId, userId) {
      const users = get().getTypingUsers(conversationId);
      const rest = users.filter((user) => user.userId !== userId);
      // Sets only when somebody was really removed. After the last user an empty list stays under
      // the conversation, and its identity is stable too.
      if (rest.length < users.length) setTyping(conversationId, rest);
    },
    getTypingUsers: (conversationId) => get().typingUsers.get(conversationId) ?? EMPTY_TYPING,

    addPendingMessage: (conversationId, message) =>
      setPending(conversationId, [...get().getPendingMessages(conversationId), message]),
    removePendingMessage(conversationId, tempId) {
      const bubbles = get().getPendingMessages(conversationId);
      const rest = bubbles.filter((bubble) => !hasTempId(bubble, tempId));
      if (rest.length < bubbles.length) setPending(conversationId, rest);
    },
    getPendingMessages: (conversationId) =>
      get().pendingMessages.get(conversationId) ?? EMPTY_PENDING,
    // The real message takes the bubble's position and keeps `tempId`. Without it, a later
    // `removePendingMessage` with the temporary id would no longer find the bubble, whose own id
    // is now the real one.
    replacePendingWithReal: (tempId, message) =>
      changePending(tempId, () => ({ ...message, tempId })),
    updatePendingStatus: (tempId, status) =>
      changePending(tempId, (bubble) => ({ ...bubble, status })),

    setReplyingTo: (replyingTo) => set({ replyingTo }),
    setEditingMessage: (editingMessage) => set({ editingMessage }),
    // Leaving out `media` clears what an earlier call set, so new text never goes along with the
    // old attachment. Passing null alone empties both.
    setForwardMessageContent: (content, media) =>
      set({ forwardMessageContent: content, forwardMessageMedia: media ?? null }),
    setShowArchived: (showArchived) => set({ showArchived }),
    setPendingScrollToMessage: (pendingScrollToMessage) => set({ pendingScrollToMessage }),

    // The first draft under a key wins. The caller must look at the result, because a refused
    // reference is not kept anywhere here.
    stageSetVideoDraft(key, reference) {
      if (get().setVideoDrafts.has(key)) return false;
      set({ setVideoDrafts: new Map(get().setVideoDrafts).set(key, reference) });
      return true;
    },
    clearSetVideoDraft(key, reference) {
      const setVideoDrafts = new Map(get().setVideoDrafts);
      // Compares by identity, so the caller must pass the very object that it staged; an equal
      // copy removes nothing. A key without a draft ends here too, as undefined differs from the
      // reference.
      if (setVideoDrafts.get(key) !== reference) return;
      setVideoDrafts.delete(key);
      set({ setVideoDrafts });
    },
    // The status must come after the spread, which would otherwise report `connected`. `set`
    // merges, so `setVideoDrafts`, absent from `SESSION`, keeps its value.
    endSession: () => set({ ...SESSION, connectionStatus: 'disconnected' }),
  };
});
