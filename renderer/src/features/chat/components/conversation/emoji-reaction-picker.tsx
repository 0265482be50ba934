/*
 * Offers a fixed row of emoji as a menu attached to an element and reports the one picked. Focus
 * moves into the menu a frame after it opens, and arrow keys, Home and End move it from there.
 * Picking, Escape and Tab all close the menu and return focus to the anchor, whereas a press
 * outside closes it and leaves focus alone.
 */
import { CHAT_QUICK_REACTIONS as QUICK_REACTIONS } from '@shared/chat/catalog';
import { type KeyboardEvent, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { AnchoredPopover } from '@/components/ui/anchored-popover';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import { useOutsidePress } from '@/components/ui/use-outside-press';

interface EmojiReactionPickerProps {
  anchorEl: HTMLElement;
  /** The user's own reactions. */
  activeEmojis?: readonly string[];
  onSelect: (emoji: string) => void;
  onClose: () => void;
}

/**
 * Wraps at both ends. With 6 emoji, ArrowRight at 5 gives 6 % 6 = 0, and ArrowLeft at 0 gives 5 %
 * 6 = 5; adding the count first keeps the remainder from turning negative. Undefined means that
 * the key is not one for moving.
 */
function positionAfter(key: string, at: number): number | undefined {
  const count = QUICK_REACTIONS.length;
  if (key === 'ArrowRight' || key === 'ArrowDown') return (at + 1) % count;
  if (key === 'ArrowLeft' || key === 'ArrowUp') return (at + count - 1) % count;
  if (key === 'Home') return 0;
  return key === 'End' ? count - 1 : undefined;
}

export function EmojiReactionPicker({
  anchorEl,
  activeEmojis = [],
  onSelect,
  onClose,
}: EmojiReactionPickerProps) {
  const { t } = useTranslation();
  const menu = useRef<HTMLDivElement>(null);

  function leave(): void {
    onClose();
    anchorEl.focus({ preventScroll: true });
  }
  useLayerEscape(true, leave);
  // The anchor counts as inside, so a press on it is left to its own handler. Closing goes through
  // `onClose` and not `leave`, which would pull focus away from whatever was pressed.
  useOutsidePress(true, [menu, { current: anchorEl }], onClose);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new anchor is a new opening
  useEffect(() => {
    // The buttons must be in the document before one can take focus. The cleanup drops a frame
    // still waiting when the menu closes.
    const frame = requestAnimationFrame(() => menu.current?.querySelector('button')?.focus());
    return () => cancelAnimationFrame(frame);
  }, [anchorEl]);

  function onKeyDown(event: KeyboardEvent, at: number): void {
    // Not prevented: Tab then moves on from the anchor.
    if (event.key === 'Tab') leave();
    const next = positionAfter(event.key, at);
    // Compared with undefined because 0 is a valid position.
    if (next === undefined) return;
    event.preventDefault();
    // Keeps handlers further up from acting on the same key as well.
    event.stopPropagation();
    menu.current?.querySelectorAll('button')[next]?.focus();
  }

  return (
    <AnchoredPopover
      anchorEl={anchorEl}
      contentRef={menu}
      maxHeight={80}
      role="menu"
      aria-label={t('chat.actions.react')}
      className="flex gap-0.5 p-1"
    >
      {QUICK_REACTIONS.map((emoji, at) => (
        <button
          key={emoji}
          type="button"
          role="menuitemcheckbox"
          aria-checked={activeEmojis.includes(emoji)}
          title={emoji}
          tabIndex={-1}
          onKeyDown={(event) => onKeyDown(event, at)}
          onClick={() => {
            onSelect(emoji);
            leave();
          }}
          className="size-8 rounded-control text-base -outline-offset-2 hover:bg-highlight aria-checked:bg-accent-surface-strong"
        >
          {emoji}
        </button>
      ))}
    </AnchoredPopover>
  );
}
