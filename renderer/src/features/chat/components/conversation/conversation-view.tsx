/*
 * Shows one conversation in a tab and decides what stands in for it while it loads, fails or is
 * gone. The outer component resolves the record and holds on to it while a draft is unsent; the
 * inner one joins history, scrolling, sending and message commands and passes them to the list and
 * the composer. Message rows get their shared settings through a context instead of props. A
 * forward requested through the chat store opens its dialog in the active view.
 */
import type { ConversationItem } from '@shared/chat/records';
import { useContext, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { useRowsInUse } from '@/hooks/use-rows-in-use';
import { useEditorDirtyFlags } from '@/lib/editors/editor-registry';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { useChatStore } from '@/stores/chat-store';
import { useConversationNames, useMentionCandidates, useUserId } from '../../hooks/use-chat-names';
import {
  useConversation,
  useConversationDeleted,
  useMessages,
  useParticipants,
} from '../../hooks/use-chat-queries';
import { useContextSend } from '../../hooks/use-context-send';
import { useChatTabTitle, useReadWhileWatched } from '../../hooks/use-conversation-tab';
import { MessageScopeContext, useMessageCommands } from '../../hooks/use-message-commands';
import { useMessageScroll } from '../../hooks/use-message-scroll';
import { chatDisplayTitle } from '../../lib/conversation-name';
import { canDeleteConversation, canPinInConversation } from '../../lib/conversation-rights';
import { ConnectionStatusIndicator } from '../connection-status-indicator';
import { Composer } from './composer';
import { ConversationHeader } from './conversation-header';
import { ForwardMessageDialog } from './forward-message-dialog';
import { GroupInfoPanel } from './group-info-panel';
import { MessageList } from './message-list';
import { MessageOverlays } from './message-overlays';
import { PinnedBanner } from './pinned-banner';

interface ConversationViewProps {
  conversationId: string;
  /** Its tab is the active one of the window. */
  isActive: boolean;
}

/** Key it by the conversation: none of its state may carry over to another. */
export function ConversationView({ conversationId, isActive }: ConversationViewProps) {
  const { conversation, isLoading, error, refetch } = useConversation(conversationId);
  const name = useConversationNames()(conversation);
  // Passes undefined on while there is no record, so no title is derived from a missing
  // conversation.
  useChatTabTitle(conversation && name);
  const tabId = useContext(EditorTabContext) ?? '';
  // Looked up by tab and not by conversation. A tab without an entry counts as having nothing
  // unsent.
  const isUnsent = useEditorDirtyFlags(({ tabs }) => tabs[tabId] ?? false);
  // One that is deleted while something is being written stays until that is copied or discarded.
  const [shown] = useRowsInUse(conversation ? [conversation] : [], () => isUnsent);
  // Tested before loading and error, so a record at hand stays on screen whatever a later fetch
  // does. With a draft in a deleted conversation, `conversation` is undefined but `shown` is still
  // the old record, hence `isGone`. Once the draft is gone too, the checks below take over.
  if (shown)
    return (
      <OpenConversation
        conversation={shown}
        isGone={!conversation}
        title={chatDisplayTitle(name)}
        isActive={isActive}
      />
    );
  if (isLoading) return <LoadingState />;
  if (error)
    return <ErrorState error={error} onRetry={refetch} className="h-full justify-center" />;
  // Reached only when the lookup has ended without an error, so a missing record really means that
  // the conversation is not there.
  return <GoneNotice conversationId={conversationId} />;
}

/**
 * Fills the whole view when nothing is left to show, and takes the place of the message list when
 * a draft keeps the composer open.
 */
function GoneNotice({ conversationId }: { conversationId: string }) {
  const { t } = useTranslation();
  const { data: isDeleted, isLoading } = useConversationDeleted(conversationId);
  // Draws nothing until the answer is in, so the text does not switch from "unavailable" to
  // "deleted" before the reader's eyes.
  if (isLoading) return null;
  return (
    <EmptyState
      icon="chat"
      title={t(isDeleted ? 'chat.conversationDeleted' : 'chat.conversationUnavailable')}
      description={isDeleted && t('chat.conversationDeletedHint')}
      className="h-full justify-center"
    />
  );
}

interface OpenConversationProps {
  conversation: ConversationItem;
  /**
   * Removes header, messages and info panel but leaves the composer, which must survive with its
   * text.
   */
  isGone: boolean;
  title: string;
  isActive: boolean;
}

/**
 * The composer sits outside the `isGone` branches and so keeps its place in the tree. Moving it
 * into one of them would remount it when the conversation disappears and lose its local state.
 */
function OpenConversation({ conversation, isGone, title, isActive }: OpenConversationProps) {
  const { id, isGroup, createdBy } = conversation;
  const userId = useUserId() ?? '';
  const history = useMessages(id);
  // The next hooks build on each other: scrolling needs the history, sending needs a way to scroll
  // to the bottom, and the commands need the sender. Their order cannot be changed.
  const scroll = useMessageScroll(id, history);
  const sender = useContextSend(id, isGroup, scroll.scrollToBottom);
  const { commands, overlay, closeOverlay } = useMessageCommands(
    id,
    userId,
    sender.sendContextMessage,
  );
  // The rows receive every candidate's name, the user's own included, so that mentions of the user
  // are known there as well. The composer gets the list without the user.
  const candidates = useMentionCandidates(conversation);
  // Direct chats pass null and have no roles. In a group this is undefined until the participants
  // have loaded.
  const me = useParticipants(isGroup ? id : null).data?.find(({ user_id }) => user_id === userId);
  // Stays undefined as long as the user's own row is not found. Any role other than "admin" counts
  // as "member".
  const myRole = me && (me.role === 'admin' ? 'admin' : 'member');
  const canPin = canPinInConversation({ isGroup, myRole });
  const [showsInfo, setShowsInfo] = useState(false);
  // An active tab is not enough: someone scrolled up to older messages has not seen the newest
  // one.
  useReadWhileWatched(conversation, isActive && scroll.showsNewest);

  // A context value with a new identity renders all its readers again. The memo keeps it the same
  // across renders of this component, provided `commands` and `candidates` keep theirs.
  const scope = useMemo(
    () => ({ userId, isGroup, canPin, commands, mentionNames: candidates.map(({ name }) => name) }),
    [userId, isGroup, canPin, commands, candidates],
  );

  return (
    <div className="@container flex h-full flex-col">
      {!isGone && (
        <ConversationHeader
          conversation={conversation}
          title={title}
          canDelete={canDeleteConversation({ isGroup, myRole, createdBy, currentUserId: userId })}
          showsInfo={showsInfo}
          onToggleInfo={() => setShowsInfo(!showsInfo)}
        />
      )}
      <div className="relative flex min-h-0 flex-1">
        <div className="flex min-w-0 flex-1 flex-col">
          {isGone ? (
            <GoneNotice conversationId={id} />
          ) : (
            <>
              <ConnectionStatusIndicator className="pr-4 pl-8" />
              <PinnedBanner
                conversationId={id}
                loaded={history.messages}
                onJump={commands.jumpTo}
              />
              <MessageScopeContext value={scope}>
                <MessageList conversation={conversation} history={history} scroll={scroll} />
              </MessageScopeContext>
            </>
          )}
          <Composer
            conversationId={id}
            sender={sender}
            isActive={isActive}
            isGone={isGone}
            candidates={candidates.filter((each) => each.userId !== userId)}
          />
        </div>
        {showsInfo && !isGone && (
          <GroupInfoPanel conversation={conversation} isAdmin={myRole === 'admin'} />
        )}
      </div>
      {overlay && <MessageOverlays overlay={overlay} onClose={closeOverlay} />}
      {isActive && <PendingForward />}
    </div>
  );
}

/**
 * Rendered in the active view alone, as several mounted views would otherwise each open a dialog
 * for the same request. The test is for null and not for falsy, so media without any text can be
 * forwarded too.
 */
function PendingForward() {
  const content = useChatStore((chat) => chat.forwardMessageContent);
  const media = useChatStore((chat) => chat.forwardMessageMedia);
  if (content === null) return null;
  const close = () => {
    // Read when closing, not when rendering: `content` is what this dialog was opened with, the
    // store holds what is wanted now. If "A" finishes after "B" was requested, the two differ and
    // "B" stays open.
    const { forwardMessageContent, setForwardMessageContent } = useChatStore.getState();
    // A forward that was left to run ends later, perhaps beside the dialog of the next.
    if (forwardMessageContent === content) setForwardMessageContent(null);
  };
  return <ForwardMessageDialog content={content} media={media ?? undefined} onClose={close} />;
}
