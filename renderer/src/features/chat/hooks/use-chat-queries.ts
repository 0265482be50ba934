/*
 * Reads the chat's data over IPC through the query cache: conversations, contacts, messages, pins,
 * search hits, receipts and participants. The conversations are one list under one key, from which
 * both the filtered list and the single conversation are taken. Hooks that accept a null id put a
 * placeholder into the key and stay disabled until there is a real one. Rows of messages are
 * turned into view items before a component sees them, except for search hits, which are passed on
 * as they come.
 */
import {
  CHAT_SEARCH_DEBOUNCE_MS,
  CHAT_SEARCH_MIN_CHARS,
  CHAT_SEARCH_PAGE_SIZE,
} from '@shared/chat/catalog';
import type { ChatContact, ChatMessage, ChatParticipant } from '@shared/chat/records';
import type { PagedResult } from '@shared/mirror/page-query';
import { useQuery as useAlwaysActiveQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useDebouncedValue } from '@/hooks/use-debounced-value';
import { ipcQueryFn, useIpcQuery } from '@/hooks/use-ipc-query';
import { type MessageItem, toMessageItem } from '@/lib/chat/view-models';
import { ipc, unwrap } from '@/lib/ipc';
import { whereDeleted, whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { keepPreviousData, queryOptions, useQuery } from '@/lib/query/view-query';
import { useChatStore } from '@/stores/chat-store';
import { shareById } from '../lib/share-by-id';
import { useMessagePreviews } from './use-message-previews';

export const MESSAGE_PAGE_SIZE = 50;
const MOST_PINNED = 100;

const { chat } = queryKeys;
const NO_ID = '__none__';
/**
 * One shared array, because a fresh `[]` on each render would defeat the memos that have it as a
 * dependency.
 */
const NONE: readonly never[] = [];

/**
 * `useConversation` spreads these options too, so both readers use the same cache entry and can't
 * drift apart in key, fetch or sharing.
 */
const conversationList = queryOptions({
  queryKey: chat.conversations(),
  queryFn: ipcQueryFn(() => ipc.chat.getAllConversations()),
  structuralSharing: shareById,
});

export function useConversations() {
  const showArchived = useChatStore((state) => state.showArchived);
  const { data: allConversations = NONE, isLoading, error, refetch } = useQuery(conversationList);
  // The flag switches between two lists instead of adding to one: with `showArchived` set, only
  // the archived conversations remain.
  const conversations = useMemo(
    () => allConversations.filter(({ isArchived }) => isArchived === showArchived),
    [allConversations, showArchived],
  );
  return { conversations, allConversations, isLoading, error, refetch };
}

/** Keeps reading in a hidden tab, whose title must follow a rename. */
export function useConversation(conversationId: string) {
  const {
    data: conversation,
    isPending,
    isFetching,
    isFetchedAfterMount,
    error,
    refetch,
  } = useAlwaysActiveQuery({
    ...conversationList,
    // Undefined when the list holds no such id, so look at `isLoading` and `error` before taking
    // that for a missing conversation.
    select: (all) => all.find(({ id }) => id === conversationId),
  });
  // A cached list may predate a conversation that was just created.
  const isLoading = isPending || (isFetching && !isFetchedAfterMount);
  return { conversation, isLoading, error, refetch };
}

/** Whether the mirror holds proof that the conversation was deleted. */
export const useConversationDeleted = (conversationId: string) =>
  useIpcQuery(
    chat.tombstone(conversationId),
    () =>
      ipc.entity('chatConversations').getPageAdvanced({
        filters: [whereEquals('id', conversationId), whereDeleted],
        limit: 1,
      }),
    { select: ({ items }) => items.length > 0, meta: { background: true } },
  );

export type NamedContact = ChatContact & { readonly name: string };

const FIRST_CONTACTS = 40;
/**
 * Within this minute a new mount takes the contacts from the cache instead of reading them again,
 * unless they were invalidated.
 */
const CONTACTS_FRESH_MS = 60_000;

/** Behind `useChatClients`, to load one client's contact ahead of the workspace. */
export const chatClientsQuery = (clientId?: string) => ({
  queryKey: chat.clients(clientId),
  queryFn: ipcQueryFn(() => ipc.chat.getClients(clientId)),
  staleTime: CONTACTS_FRESH_MS,
});

/**
 * Those whom the user may write to, or only the one named. Of thousands, the first come
 * ahead, while the rest `isLoading`.
 */
export function useChatClients(clientId?: string) {
  const unknown = useTranslation().t('common.unknownPerson');
  const isOne = clientId !== undefined;
  const first = useIpcQuery(
    chat.firstClients(),
    () => ipc.chat.getClients(undefined, FIRST_CONTACTS),
    { staleTime: CONTACTS_FRESH_MS, enabled: !isOne, meta: { background: true } },
  );
  // The full read starts once the short one has settled, be it with data or with an error, so a
  // failed first read doesn't block the list. With a `clientId` it doesn't wait at all.
  const {
    data = first.data ?? NONE,
    isPending: isLoading,
    error,
    refetch,
  } = useQuery({ ...chatClientsQuery(clientId), enabled: isOne || !first.isPending });
  // The fallback name is translated, so a change of language has to rebuild the list as well.
  const clients = useMemo(
    () => data.map((contact): NamedContact => ({ ...contact, name: contact.name ?? unknown })),
    [data, unknown],
  );
  return { clients, isLoading, error, refetch };
}

export type ContactsRead = ReturnType<typeof useChatClients>;

/** The newest messages. Older ones come by raising the limit, so a refresh covers all of them. */
export function useMessages(conversationId: string | null) {
  // The limit is part of the query key. Raising it from 50 to 100 therefore reads the newest 100
  // under a new key, and does not append 50 to the old entry.
  const [limit, setLimit] = useState(MESSAGE_PAGE_SIZE);
  const id = conversationId ?? NO_ID;
  const query = useQuery({
    queryKey: chat.newestMessages(id, limit),
    queryFn: async () =>
      unwrap(await ipc.chat.getMessages(id, { limit })).map((row) =>
        toMessageItem(row, row._reactions),
      ),
    enabled: conversationId !== null,
    staleTime: 10_000,
    placeholderData: keepPreviousData,
    structuralSharing: shareById,
  });
  // While the larger read runs, the messages of the previous key stay as a placeholder, so the
  // list doesn't go empty. That state is what counts as loading older ones.
  const { data: loaded = NONE, isPlaceholderData: isLoadingOlder } = query;
  const messages = useMessagePreviews(id, loaded);
  // A full page is the sign that older messages may exist: 50 loaded at a limit of 50 allow
  // another read, while 37 mean that the beginning is reached. A conversation of exactly 50 costs
  // one read more, which returns 50 at a limit of 100 and so ends it.
  return {
    messages,
    isLoading: query.isLoading,
    error: query.error,
    refetch: query.refetch,
    isLoadingOlder,
    /** What is shown may be outdated, so a missing message proves nothing yet. */
    isSettled: query.isSuccess && !query.isFetching,
    canLoadOlder: !isLoadingOlder && loaded.length >= limit,
    // It counts from the limit of the current render, so two calls before the next render raise it
    // only once: from 50 to 100, not to 150.
    loadOlder: (count = MESSAGE_PAGE_SIZE) => setLimit(limit + count),
  };
}

export type MessageHistory = ReturnType<typeof useMessages>;

/**
 * This selector and `toItems` stand outside the hooks because an inline one would have a new
 * identity, and run again, on each render.
 */
const toItem = (row: ChatMessage | null) => row && toMessageItem(row);

/** One message, also from before those that are loaded; null when it is gone. */
export const useStoredMessage = (conversationId: string, id: string | null) =>
  useIpcQuery(
    chat.storedMessage(conversationId, id ?? NO_ID),
    () => ipc.entity('chatMessages').get(id ?? NO_ID),
    { select: toItem, enabled: id !== null, meta: { background: true } },
  );

const toItems = ({ items }: PagedResult<ChatMessage>) => items.map((row) => toMessageItem(row));

/** All of the conversation's, oldest first, however long ago they were written. */
export function usePinnedMessages(conversationId: string, loaded: readonly MessageItem[]) {
  const { data: stored = NONE } = useIpcQuery(
    chat.pinnedMessages(conversationId),
    () =>
      ipc.entity('chatMessages').getPageAdvanced({
        filters: [
          whereEquals('conversation_id', conversationId),
          { field: 'is_pinned', type: 'boolean', op: 'eq', value: true },
        ],
        limit: MOST_PINNED,
      }),
    { select: toItems, meta: { background: true } },
  );
  // Later entries of a Map replace earlier ones with the same id, so the loaded copy of a message
  // wins over the stored one. The filter must come after this merge: a message that was just
  // unpinned in `loaded` but is still pinned in `stored` drops out, whereas filtering first would
  // bring it back.
  return useMemo(() => {
    const messages = new Map([...stored, ...loaded].map((message) => [message.id, message]));
    return [...messages.values()]
      .filter(({ isPinned }) => isPinned)
      .sort((a, b) => Date.parse(a.createdAt) - Date.parse(b.createdAt));
  }, [stored, loaded]);
}

export function useSearchMessages(query: string) {
  const text = useDebouncedValue(query, CHAT_SEARCH_DEBOUNCE_MS).trim();
  // Both the typed and the debounced text must be long enough. Shortening the query thus hides the
  // results at once, and a query that has just become long enough starts no search before the
  // debounced text has caught up.
  const enabled = Math.min(text.length, query.trim().length) >= CHAT_SEARCH_MIN_CHARS;
  const {
    data = NONE,
    isFetching,
    error,
    refetch,
  } = useIpcQuery(
    chat.searchMessages(text),
    () => ipc.chat.searchMessages(text, CHAT_SEARCH_PAGE_SIZE),
    { enabled, staleTime: 10_000, placeholderData: keepPreviousData },
  );
  // While the typed words are ahead of the debounced ones, the results still belong to the earlier
  // words, so this counts as loading although no request may be running yet.
  const isDebouncing = query.trim().length >= CHAT_SEARCH_MIN_CHARS && query.trim() !== text;
  // Results and error are blanked while disabled, since the previous search's data would otherwise
  // remain as a placeholder under a query that is too short.
  return {
    results: enabled ? data : NONE,
    isLoading: isDebouncing || (enabled && isFetching),
    error: enabled ? error : null,
    refetch,
  };
}

// These two query the server. Offline they fail, since an empty list would be a wrong result.

export const useReadReceipts = (messageId: string | null) =>
  useIpcQuery(
    chat.readReceipts(messageId ?? NO_ID),
    () => ipc.chat.getReadReceipts(messageId ?? NO_ID),
    {
      enabled: messageId !== null,
      meta: { background: true },
    },
  );

/**
 * Rows without a user are left out, so readers of the list can rely on `user_id`.
 */
const withUser = (rows: readonly ChatParticipant[]) => rows.filter(({ user_id }) => user_id);

export const useParticipants = (conversationId: string | null) =>
  useIpcQuery(
    chat.participants(conversationId ?? NO_ID),
    () => ipc.chat.getParticipants(conversationId ?? NO_ID),
    { enabled: conversationId !== null, select: withUser, meta: { background: true } },
  );
