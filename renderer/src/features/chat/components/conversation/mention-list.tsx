/*
 * Draws the list of people who can be mentioned, anchored to an element that the caller supplies.
 * The matches, the active index and the action for a choice all come from the caller's mention
 * state, so this component keeps none of its own.
 */
import type { RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { AnchoredPopover } from '@/components/ui/anchored-popover';
import { reveal } from '@/lib/input/reveal';
import type { MentionChoice } from '../../hooks/use-mention-list';

interface MentionListProps {
  /** The options have it as the start of their ids, for the field's `aria-activedescendant`. */
  id: string;
  anchorRef: RefObject<HTMLElement | null>;
  mentions: MentionChoice;
}

/**
 * Option ids join the list's id and the position: with the id "m" and an active index of 2, the
 * third option is "m-2". React calls reveal when an option becomes the active one.
 */
export function MentionList({ id, anchorRef, mentions }: MentionListProps) {
  const { t } = useTranslation();
  return (
    <AnchoredPopover
      id={id}
      role="listbox"
      aria-label={t('chat.composer.mention')}
      anchorRef={anchorRef}
      maxHeight={232}
      // The field keeps the focus.
      onMouseDown={(event) => event.preventDefault()}
      className="min-w-56 p-1"
    >
      {mentions.matches.map((candidate, index) => (
        <button
          key={candidate.userId}
          id={`${id}-${index}`}
          ref={index === mentions.activeIndex ? reveal : undefined}
          type="button"
          role="option"
          tabIndex={-1}
          aria-selected={index === mentions.activeIndex}
          onClick={() => mentions.choose(candidate)}
          className="block h-7 w-full rounded-control px-2 text-left hover:bg-highlight aria-selected:bg-highlight"
        >
          {candidate.name}
        </button>
      ))}
    </AnchoredPopover>
  );
}
