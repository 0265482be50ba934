/*
 * Lays out one message with its time, status, body, reactions and actions, own messages on the
 * right and others on the left. Hover and focus are tracked here and together decide whether the
 * action bar shows. An own message that failed to send gets buttons to send it again or discard it
 * in place of the bar. The heading that opens a run of messages is exported separately, for the
 * list to place between rows.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { UIcon } from '@/components/ui/uicon';
import type { MessageItem } from '@/lib/chat/view-models';
import { cn } from '@/lib/cn';
import { useSenderName } from '../../hooks/use-chat-names';
import { useMessageScope } from '../../hooks/use-message-commands';
import { formatMessageTime } from '../../lib/message-time';
import { isBubble } from '../../lib/timeline';
import { MessageActions } from './message-actions';
import { MessageBody } from './message-body';
import { MessageReactions } from './message-reactions';
import { MessageStatusIcon } from './message-status-icon';

interface MessageRowProps {
  message: MessageItem;
  /** The message that it replies to, if that is loaded. */
  quoted: MessageItem | undefined;
}

/**
 * Memoized, so a pointer moving over one row, which only sets that row's state, leaves the others
 * alone.
 */
export const MessageRow = memo(function MessageRow({ message, quoted }: MessageRowProps) {
  const { t } = useTranslation();
  const { userId, commands } = useMessageScope();
  const [isHovered, setHovered] = useState(false);
  // Separate from hovering, so the bar stays for a keyboard user when the pointer leaves. Focus
  // events bubble up from the buttons inside, and only visible focus counts, so a mouse click need
  // not hold the bar open. On blur the flag stays while the focus moves within the article; when
  // it goes outside or nowhere, the flag is cleared.
  const [isFocused, setFocused] = useState(false);
  const isOwn = message.senderId === userId;
  // Limited to own messages, as nobody else could send the message again.
  const hasFailed = isOwn && message.status === 'failed';

  return (
    <article
      data-message-id={message.id}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the focus brings up the message's actions
      tabIndex={0}
      onPointerEnter={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
      onFocus={({ target }) => setFocused(target.matches(':focus-visible'))}
      onBlur={({ currentTarget, relatedTarget }) =>
        currentTarget.contains(relatedTarget) || setFocused(false)
      }
      className={cn(
        'flex flex-col gap-1 rounded-control px-18 py-0.5 -outline-offset-2',
        isOwn ? 'items-end' : 'items-start',
      )}
    >
      <div className="relative max-w-[min(640px,100%)]">
        <span
          className={cn(
            'figures absolute flex h-8 items-center gap-1 text-2xs text-foreground-subtle',
            isOwn ? 'bottom-0 left-full ml-2' : 'top-0 right-full mr-4',
          )}
        >
          {!isOwn && message.isPinned && (
            <UIcon name="push-pin" size={12} label={t('chat.pinned.label')} />
          )}
          <time dateTime={message.createdAt}>{formatMessageTime(message.createdAt)}</time>
          {isOwn && <MessageStatusIcon status={message.status} />}
          {isOwn && message.isPinned && (
            <UIcon name="push-pin" size={12} label={t('chat.pinned.label')} />
          )}
        </span>
        <MessageBody message={message} quoted={quoted} isOwn={isOwn} />
        {!isBubble(message) && !hasFailed && (
          <MessageActions message={message} isOwn={isOwn} isShown={isHovered || isFocused} />
        )}
      </div>
      {message.reactions.length > 0 && <MessageReactions message={message} />}
      {hasFailed && (
        <div className="flex">
          <Button
            type="button"
            variant="ghost"
            size="sm"
            onClick={() => commands.sendAgain(message)}
          >
            {t('chat.actions.sendAgain')}
          </Button>
          <Button type="button" variant="ghost" size="sm" onClick={() => commands.discard(message)}>
            {t('common.discard')}
          </Button>
        </div>
      )}
    </article>
  );
});

/**
 * Rendered before the first of several messages from one sender. It is not part of that message's
 * row: the browser stops anchoring the scroll position to a row whose margin changes.
 */
export const RunStart = memo(function RunStart({ message }: { message: MessageItem }) {
  // The paragraph is rendered even when it has no name in it, because its padding sets the run
  // apart. A name appears only in groups and only for other people: in a direct chat, or above own
  // messages, the paragraph stays empty.
  const { userId, isGroup } = useMessageScope();
  const name = useSenderName(message);
  return (
    <p className="px-18 pt-2 font-medium text-2xs text-foreground-muted [overflow-anchor:none]">
      {isGroup && message.senderId !== userId && name}
    </p>
  );
});
