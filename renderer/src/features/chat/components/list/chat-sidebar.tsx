/*
 * Renders the chat sidebar: a search field, the switch between active and archived conversations,
 * the conversation rows and the messages that match the search. One query drives both halves: it
 * filters the loaded conversations here and goes to useSearchMessages for the message hits. The
 * conversations are sorted, named and matched first, and split by archive state afterwards, so
 * that an empty list can tell "nothing found" from "found on the other side". The archive switch
 * lives in the chat store, while the query is local and is lost when the sidebar unmounts.
 */
import { sum } from '@shared/core/numbers';
import { teamMemberUserIds } from '@shared/sdk/staff-roles';
import { containsText } from '@shared/text/contains-text';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SidebarActions } from '@/components/layout/sidebar-actions';
import { Button } from '@/components/ui/button';
import { CountBadge } from '@/components/ui/count-badge';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { LoadingState } from '@/components/ui/loading-state';
import { SearchInput } from '@/components/ui/search-input';
import { useRowKeys } from '@/hooks/use-row-keys';
import { useChatStore } from '@/stores/chat-store';
import { useLookupStore } from '@/stores/lookup-store';
import { useConversationNames, useUserId } from '../../hooks/use-chat-names';
import { useConversations, useSearchMessages } from '../../hooks/use-chat-queries';
import { openBroadcast, openCreateGroup, openNewChat } from '../../lib/chat-tabs';
import { chatDisplayTitle } from '../../lib/conversation-name';
import { sortConversations } from '../../lib/conversation-order';
import { ConnectionStatusIndicator } from '../connection-status-indicator';
import { ConversationRow } from './conversation-row';
import { MessageHits } from './message-hits';

export function ChatSidebar() {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const { allConversations, isLoading, error, refetch } = useConversations();
  const search = useSearchMessages(query);
  const showArchived = useChatStore((chat) => chat.showArchived);
  // The setter is read once from the store's state, without a subscription, since it is needed for
  // clicks and not for rendering.
  const { setShowArchived } = useChatStore.getState();
  const roles = useLookupStore((lookup) => lookup.roles);
  const userId = useUserId();
  const nameOf = useConversationNames();

  // Active and archived matches stay together here. The text is looked for in the displayed title
  // as well as in the last message's preview, so a conversation can match by either.
  const matching = useMemo(
    () =>
      sortConversations(allConversations, userId, teamMemberUserIds(roles))
        .map((conversation) => ({ conversation, name: nameOf(conversation) }))
        .filter(({ conversation, name }) =>
          containsText(query, chatDisplayTitle(name), conversation.lastMessagePreview),
        ),
    [allConversations, userId, roles, nameOf, query],
  );
  const rows = matching.filter(({ conversation }) => conversation.isArchived === showArchived);
  // Counted over all conversations and not over the matches, so the badge stays the same while the
  // user searches. Archived chats with 2 and 3 unread messages and an active one with 4 give 5.
  const unreadInArchive = sum(
    allConversations.map(({ isArchived, unreadCount }) => (isArchived ? unreadCount : 0)),
  );
  const selectedId = useChatStore((chat) => chat.selectedConversationId);
  // The ids follow the order on the screen, conversations first and message hits after them, so
  // that both lists form one sequence for the keyboard. Change the rendering order and this array
  // together.
  const { tabStop, rowProps, listProps } = useRowKeys(
    [...rows.map(({ conversation }) => conversation.id), ...search.results.map(({ id }) => id)],
    selectedId ?? undefined,
  );
  // A failed message search doesn't count as empty, because it has its own compact error below the
  // list.
  const isEmpty = rows.length + search.results.length === 0 && !search.error;

  // Runs only when there is neither a row nor a hit. The order of the checks matters: a failure or
  // a pending read must come before any text that claims there is nothing. If rows are at hand
  // despite an error, they stay in view and this isn't reached.
  function emptyState() {
    if (error) return <ErrorState error={error} onRetry={refetch} />;
    if (isLoading || search.isLoading) return <LoadingState />;
    // A query of nothing but spaces is treated as no search, so the ordinary empty texts apply.
    if (query.trim()) {
      if (matching.length === 0)
        return <EmptyState icon="search" title={t('common.nothingFound')} />;
      // Something matched, but on the side that the filter hides. If "runn" matches just an
      // archived "Runners" while the active chats are shown, the title says that it was found in
      // the archive only, and the button leads there.
      const [title, label] = showArchived
        ? (['chat.list.onlyInActive', 'chat.list.showActive'] as const)
        : (['chat.list.onlyInArchive', 'chat.list.showArchive'] as const);
      // The click flips the filter and leaves the query alone, so the hidden matches appear at
      // once.
      const showThem = (
        <Button variant="secondary" onClick={() => setShowArchived(!showArchived)}>
          {t(label)}
        </Button>
      );
      return <EmptyState icon="search" title={t(title)} action={showThem} />;
    }
    if (showArchived) return <EmptyState icon="archivebox" title={t('chat.list.noArchived')} />;
    const action = (
      <Button variant="secondary" onClick={openNewChat}>
        {t('chat.empty.newConversation')}
      </Button>
    );
    return (
      <EmptyState
        icon="chat"
        title={t('chat.noConversations')}
        description={t('chat.noConversationsHint')}
        action={action}
      />
    );
  }

  return (
    <div className="flex min-h-0 flex-1 flex-col" {...listProps}>
      <ConnectionStatusIndicator className="pr-2 pl-4" />
      <SearchInput
        value={query}
        onChange={setQuery}
        placeholder={t('chat.list.search')}
        className="mx-4 mt-3"
      />
      <div className="flex items-center py-1.5 pr-3 pl-5">
        <FilterChips className="flex-1 flex-nowrap gap-0">
          <FilterChip pressed={!showArchived} onClick={() => setShowArchived(false)}>
            {t('common.active')}
          </FilterChip>
          <FilterChip pressed={showArchived} onClick={() => setShowArchived(true)}>
            {t('chat.list.archived')}
            <CountBadge count={unreadInArchive} />
          </FilterChip>
        </FilterChips>
        <SidebarActions
          actions={[
            { icon: 'chat-text', label: t('chat.newChat'), onClick: openNewChat },
            { icon: 'users', label: t('chat.createGroup'), onClick: openCreateGroup },
            { icon: 'megaphone', label: t('chat.broadcast.title'), onClick: openBroadcast },
          ]}
        />
      </div>
      <div className="min-h-0 flex-1 overflow-y-auto px-2 pb-2">
        {isEmpty && <div className="pt-6">{emptyState()}</div>}
        <ul aria-label={t('chat.list.conversations')}>
          {rows.map((row) => (
            // A row that rises is remounted. To keep it, React would move every row that it passes.
            <ConversationRow
              key={`${row.conversation.id}:${row.conversation.lastMessageAt}`}
              {...row}
              isTabStop={row.conversation.id === tabStop}
            />
          ))}
        </ul>
        <MessageHits hits={search.results} keysOf={rowProps} />
        {search.error && (
          <ErrorState variant="compact" error={search.error} onRetry={search.refetch} />
        )}
      </div>
    </div>
  );
}
