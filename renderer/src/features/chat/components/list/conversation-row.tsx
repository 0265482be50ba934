/*
 * Renders one conversation in the sidebar as a button that opens it, with its avatar, title, time,
 * preview and unread count, and a separate button to unarchive it. The list gives a row a new key
 * when its last message changes, so the row is unmounted and mounted again in the same update. A
 * module variable carries the keyboard focus across that gap: the row that leaves notes its id,
 * and the new row with the same id claims it.
 */
import type { ConversationItem } from '@shared/chat/records';
import { memo, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { NamesakeAddress } from '@/components/namesake-address';
import { CountBadge } from '@/components/ui/count-badge';
import { GlyphButton } from '@/components/ui/glyph-button';
import { UIcon } from '@/components/ui/uicon';
import { useAgingLabel } from '@/hooks/use-aging-label';
import { cn } from '@/lib/cn';
import { useChatStore } from '@/stores/chat-store';
import { useArchiveConversation } from '../../hooks/use-chat-mutations';
import { usePeerId } from '../../hooks/use-chat-names';
import { openConversation } from '../../lib/chat-tabs';
import { chatDisplayTitle } from '../../lib/conversation-name';
import { chatMediaPreviewLabel } from '../../lib/media-labels';
import { formatTime } from '../../lib/message-time';
import { MessageStatusIcon } from '../conversation/message-status-icon';
import { ConversationAvatar } from '../conversation-avatar';

/** The row that has just gone with the focus, until the end of the same update. */
let goneWithFocus: string | undefined;

/** The list remounts a row that rises. Its successor takes the focus over. */
function useInheritedFocus(id: string) {
  const button = useRef<HTMLButtonElement>(null);
  // This has to be a layout effect. Its cleanup runs while the old button is still in the document
  // and focused, and the new row's effect follows in the same commit. A passive effect would clean
  // up too late to see the focus.
  useLayoutEffect(() => {
    // Kept for the cleanup, since the ref may already be empty by then.
    const element = button.current;
    // With preventScroll, the list stays where the user left it, even though the row has moved to
    // another place.
    if (goneWithFocus === id) element?.focus({ preventScroll: true });
    return () => {
      // A row without the focus leaves no trace, so it can't draw the focus to its successor.
      if (document.activeElement !== element) return;
      goneWithFocus = id;
      // React finishes the commit synchronously, so the successor has read the id before this
      // microtask clears it. Without the reset, a row with this id that is mounted much later
      // would steal the focus.
      queueMicrotask(() => {
        goneWithFocus = undefined;
      });
    };
  }, [id]);
  return button;
}

interface ConversationRowProps {
  conversation: ConversationItem;
  name: string | null;
  /**
   * True for the one row that the Tab key reaches; the others get a tabIndex of -1.
   */
  isTabStop: boolean;
}

/**
 * The memo compares the props one by one. The list spreads its { conversation, name } pairs, so a
 * rebuilt pair alone doesn't render the row again as long as its contents are the same.
 */
export const ConversationRow = memo(function ConversationRow({
  conversation,
  name,
  isTabStop,
}: ConversationRowProps) {
  const { t } = useTranslation();
  const { id, isGroup, isArchived, hasFailed, unreadCount, lastMessageAt } = conversation;
  // The selector yields a boolean, so a change of selection renders just the rows whose answer
  // flips.
  const isSelected = useChatStore((chat) => chat.selectedConversationId === id);
  const title = chatDisplayTitle(name);
  const peerId = usePeerId(conversation);
  const preview = chatMediaPreviewLabel(
    conversation.lastMessagePreview,
    conversation.lastMessageMediaType,
  );
  // A conversation without a last message gets an empty string, and the time is then left out.
  const time = useAgingLabel(() => (lastMessageAt ? formatTime(lastMessageAt) : ''));
  const isUnread = unreadCount > 0;
  const button = useInheritedFocus(id);
  return (
    <li
      className={cn(
        'flex h-13 items-center rounded-control [content-visibility:auto] hover:bg-surface-2',
        isSelected && 'bg-surface-2',
      )}
    >
      <button
        ref={button}
        type="button"
        data-row={id}
        tabIndex={isTabStop ? 0 : -1}
        aria-current={isSelected}
        onClick={() => openConversation(id, name)}
        className="flex h-full min-w-0 flex-1 items-center gap-2 rounded-control px-2 text-left -outline-offset-2"
      >
        <ConversationAvatar conversation={conversation} title={title} />
        <span className="min-w-0 flex-1">
          <span className="flex items-center gap-1.5">
            <span title={title} className={cn('truncate', isUnread && 'font-semibold')}>
              {title}
            </span>
            {isGroup && (
              <UIcon
                name="user-group-2"
                size={12}
                label={t('chat.group')}
                className="text-foreground-subtle"
              />
            )}
            {time && (
              <span className="figures ml-auto shrink-0 text-2xs text-foreground-subtle">
                {time}
              </span>
            )}
          </span>
          <span className="flex items-center gap-2">
            <NamesakeAddress userId={peerId} className="max-w-4/5 shrink-0" />
            <span
              className={cn(
                'flex-1 truncate text-2xs',
                isUnread ? 'text-foreground-muted' : 'text-foreground-subtle',
              )}
            >
              {preview}
            </span>
            {hasFailed && <MessageStatusIcon status="failed" />}
            <CountBadge count={unreadCount} />
          </span>
        </span>
      </button>
      {isArchived && <UnarchiveButton conversationId={id} />}
    </li>
  );
});

/**
 * It sits beside the row's main button and not inside it, so clicking it doesn't open the
 * conversation as well.
 */
function UnarchiveButton({ conversationId }: { conversationId: string }) {
  const { t } = useTranslation();
  const { mutate, isPending } = useArchiveConversation();
  return (
    <GlyphButton
      icon="unarchive"
      label={t('chat.actions.unarchiveConversation')}
      loading={isPending}
      onClick={() => mutate({ conversationId, archive: false })}
    />
  );
}
