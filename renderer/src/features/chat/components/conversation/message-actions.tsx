/*
 * Offers the actions for one message in a floating bar, with an emoji picker that opens from it.
 * The outer component decides whether the bar exists at all and holds the picker's anchor; the
 * inner one measures the space, places the bar and passes each click to the commands of the
 * message scope. An anchor that is set means the picker is open.
 */
import { isChatLegacyMediaCaption } from '@shared/chat/media';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { pressedOnce } from '@/components/ui/remove-button';
import type { MessageItem } from '@/lib/chat/view-models';
import { cn } from '@/lib/cn';
import { useMessageScope } from '../../hooks/use-message-commands';
import { ownEmojis } from '../../lib/timeline';
import { EmojiReactionPicker } from './emoji-reaction-picker';

/** Beside a message that takes more of its row than this, the bar could leave the page. */
const WIDE_MESSAGE = 0.6;

interface MessageActionsProps {
  message: MessageItem;
  isOwn: boolean;
  isShown: boolean;
}

/** Mounted only while it is needed: a thousand bars would make every update slow. */
export function MessageActions({ isShown, ...props }: MessageActionsProps) {
  // Kept above the bar, so that an open picker keeps the bar mounted after the pointer or the
  // focus has left the message.
  const [pickerAnchor, setPickerAnchor] = useState<HTMLElement>();
  if (!isShown && !pickerAnchor) return null;
  return <ActionBar {...props} pickerAnchor={pickerAnchor} onPicker={setPickerAnchor} />;
}

interface ActionBarProps extends Omit<MessageActionsProps, 'isShown'> {
  pickerAnchor: HTMLElement | undefined;
  /**
   * Called with an element it opens the picker there, called without one it closes it.
   */
  onPicker: (anchor?: HTMLElement) => void;
}

/**
 * Anyone can react, reply and forward. Pinning depends on the scope, read receipts need an own
 * message in a group, and editing needs an own message whose content is not a legacy media
 * caption.
 */
function ActionBar({ message, isOwn, pickerAnchor, onPicker }: ActionBarProps) {
  const { t } = useTranslation();
  const { userId, isGroup, canPin, commands } = useMessageScope();
  const [fitsBeside, setFitsBeside] = useState(true);
  // A new function on each render, so React calls it again after each one and the width is
  // measured anew. In a row of 1000 px a message of 590 px keeps the bar beside it, while one of
  // 600 px moves it above. The call with null, when the ref is detached, changes nothing.
  const measure = (bar: HTMLElement | null) => {
    const row = bar?.closest('article');
    if (row && bar?.parentElement)
      setFitsBeside(bar.parentElement.offsetWidth < row.offsetWidth * WIDE_MESSAGE);
  };
  // The bar goes to the inner side: left of an own message, right of someone else's.
  const beside = isOwn ? 'top-0 right-full mr-2' : 'top-0 left-full ml-3';
  return (
    <div
      ref={measure}
      className={cn(
        'absolute z-sticky flex h-8 items-center rounded-control border border-hairline bg-floating px-1',
        fitsBeside ? beside : '-top-6 right-0',
      )}
    >
      <GlyphButton
        icon="smile"
        label={t('chat.actions.react')}
        aria-haspopup="menu"
        aria-expanded={pickerAnchor !== undefined}
        onClick={({ currentTarget }) => onPicker(pickerAnchor ? undefined : currentTarget)}
      />
      <GlyphButton
        icon="reply"
        label={t('chat.actions.reply')}
        onClick={() => commands.reply(message)}
      />
      <GlyphButton
        icon="forward"
        label={t('chat.actions.forward')}
        onClick={() => commands.forward(message)}
      />
      {canPin && (
        <GlyphButton
          ref={pressedOnce}
          icon={message.isPinned ? 'unpin' : 'push-pin'}
          label={t(message.isPinned ? 'chat.actions.unpin' : 'chat.actions.pin')}
          onClick={() => commands.togglePin(message)}
        />
      )}
      {isOwn && isGroup && (
        <GlyphButton
          icon="eye"
          label={t('chat.readReceipts.title')}
          onClick={() => commands.open('receipts', message)}
        />
      )}
      {isOwn && !isChatLegacyMediaCaption(message.content) && (
        <GlyphButton
          icon="pencil"
          label={t('common.edit')}
          onClick={() => commands.edit(message)}
        />
      )}
      {isOwn && (
        <GlyphButton
          icon="trash"
          label={t('common.delete')}
          onClick={() => commands.open('delete', message)}
        />
      )}
      {pickerAnchor && (
        <EmojiReactionPicker
          anchorEl={pickerAnchor}
          activeEmojis={ownEmojis(message, userId)}
          onSelect={(emoji) => commands.toggleReaction(message, emoji)}
          onClose={() => onPicker()}
        />
      )}
    </div>
  );
}
