/*
 * Lays out a conversation as a scrolling log with date separators, sender headings and message
 * rows. The loaded history becomes a timeline, which is walked once in order, each message being
 * compared with the one before it. The caller owns the scroll state: its ref and handler are
 * attached here, and it decides when the button to the newest message shows.
 */
import type { ConversationItem } from '@shared/chat/records';
import { memo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { CountBadge } from '@/components/ui/count-badge';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useAgingLabel } from '@/hooks/use-aging-label';
import type { MessageItem } from '@/lib/chat/view-models';
import type { MessageHistory } from '../../hooks/use-chat-queries';
import type { MessageScroll } from '../../hooks/use-message-scroll';
import { useTimeline } from '../../hooks/use-timeline';
import { formatDateSeparator, shouldShowDateSeparator } from '../../lib/message-time';
import { lastingIdOf } from '../../lib/timeline';
import { MessageRow, RunStart } from './message-row';

interface MessageListProps {
  conversation: ConversationItem;
  history: MessageHistory;
  scroll: MessageScroll;
}

/**
 * The hint for an empty conversation waits until the history has settled, so it doesn't flash up
 * while messages are still loading. An error is shown above whatever rows there are.
 */
export function MessageList({ conversation, history, scroll }: MessageListProps) {
  const { t } = useTranslation();
  const timeline = useTimeline(conversation.id, history.messages);
  return (
    <div className="relative min-h-0 flex-1">
      <div
        ref={scroll.listRef}
        onScroll={scroll.onScroll}
        className="h-full overflow-y-auto overflow-x-hidden [scrollbar-gutter:stable_both-edges]"
      >
        <div
          role="log"
          aria-label={t('chat.list.messages')}
          className="mx-auto flex min-h-full max-w-232 flex-col justify-end pt-4 pb-1"
        >
          {history.error && (
            <ErrorState error={history.error} onRetry={history.refetch} className="my-auto" />
          )}
          {timeline.length === 0 && history.isSettled && (
            <EmptyState
              icon="chat"
              title={t('chat.noMessages')}
              description={t('chat.noMessagesHint')}
              className="my-auto"
            />
          )}
          <Rows timeline={timeline} />
        </div>
      </div>
      {!scroll.isNearBottom && (
        <span className="absolute right-6 bottom-2 flex flex-col items-center gap-1">
          <CountBadge count={conversation.unreadCount} />
          <GlyphButton
            icon="arrow-down"
            variant="secondary"
            label={t('chat.actions.jumpToNewest')}
            onClick={scroll.scrollToBottom}
          />
        </span>
      )}
    </div>
  );
}

/**
 * Separate and memoized, so that a change in the scroll state doesn't rebuild the rows while the
 * timeline stays the same array.
 */
const Rows = memo(function Rows({ timeline }: { timeline: readonly MessageItem[] }) {
  // In another time zone the days begin elsewhere.
  useTranslation();
  // Covers the timeline only. A reply to a message outside it gets no quoted message, and the body
  // then looks that one up itself.
  const byId = new Map(timeline.map((message) => [message.id, message]));
  const rows: ReactNode[] = [];
  for (const [index, message] of timeline.entries()) {
    const previous = timeline[index - 1];
    // One key serves up to three siblings in the same array, hence the prefixes for the separator
    // and the heading.
    const key = lastingIdOf(message);
    const startsDay = shouldShowDateSeparator(message.createdAt, previous?.createdAt);
    if (startsDay) rows.push(<DateSeparator key={`day:${key}`} instant={message.createdAt} />);
    // A new day also starts a new run: if one sender writes before and after midnight, the second
    // message gets a separator and a heading. Two messages from that sender on the same day share
    // one heading.
    if (startsDay || previous?.senderId !== message.senderId) {
      rows.push(<RunStart key={`run:${key}`} message={message} />);
    }
    rows.push(
      <MessageRow key={key} message={message} quoted={byId.get(message.replyToId ?? '')} />,
    );
  }
  return rows;
});

const DateSeparator = memo(function DateSeparator({ instant }: { instant: string }) {
  // Called only for its subscription: a change of language renders the label again although the
  // instant is the same.
  useTranslation();
  const label = useAgingLabel(() => formatDateSeparator(new Date(instant)));
  // No scroll anchor: the topmost one goes when older messages of its day come in.
  return (
    <h2 className="mx-18 mt-4 flex items-center gap-3 text-2xs text-foreground-subtle [overflow-anchor:none] before:h-px before:flex-1 before:bg-hairline after:h-px after:flex-1 after:bg-hairline">
      {label}
    </h2>
  );
});
