/*
 * Keeps the suggestions for an "@" in step with a field whose text belongs to the caller. The
 * caller reports the caret through `follow` and offers keys to `onKeyDown`, acting on them itself
 * only when that returns false. The matches are derived on each render, so the caret and the
 * highlighted position are the only state.
 */
import { type KeyboardEvent, type RefObject, useState } from 'react';
import { flushSync } from 'react-dom';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import { ignoreRestOfDoubleClick } from '@/lib/input/double-click';
import { type MentionCandidate, suggestMentions } from '../lib/mentions';

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

export type MentionChoice = ReturnType<typeof useMentionList>;

/** The list that opens at an "@". The focus stays in the field. */
export function useMentionList(
  field: RefObject<HTMLTextAreaElement | null>,
  { text, setText }: { text: string; setText: (text: string) => void },
  candidates: readonly MentionCandidate[],
) {
  /** Null while the list is dismissed. */
  const [caret, setCaret] = useState<number | null>(null);
  const [position, setPosition] = useState(0);
  const suggestion =
    caret === null || caret > text.length ? null : suggestMentions(text, caret, candidates);
  const matches = suggestion?.matches ?? [];
  // The matches can become fewer while the position stays, hence the clamp. With none it is -1,
  // which finds no active match, so `onKeyDown` leaves the key alone.
  const activeIndex = Math.min(position, matches.length - 1);
  const close = () => setCaret(null);
  useLayerEscape(suggestion !== null, close);

  function follow(nextCaret: number): void {
    setCaret(nextCaret);
    setPosition(0);
  }

  function choose({ name }: MentionCandidate): void {
    if (!suggestion || caret === null) return;
    // A second Enter would send the message.
    ignoreRestOfDoubleClick();
    const before = `${text.slice(0, suggestion.start)}@${name} `;
    // Flushed at once, because the caret can be placed behind the name only when the field already
    // holds the new text.
    flushSync(() => {
      setText(before + text.slice(caret));
      close();
    });
    field.current?.setSelectionRange(before.length, before.length);
  }

  /** Returns whether the list took the key. */
  function onKeyDown(event: KeyboardEvent): boolean {
    const active = matches[activeIndex];
    const step = STEPS[event.key];
    if (!active) return false;
    // Adding the length keeps the remainder from going negative: ArrowUp at 0 of 3 gives (0 - 1 +
    // 3) % 3 = 2, the last match.
    if (step) setPosition((activeIndex + step + matches.length) % matches.length);
    else if (event.key === 'Enter' || event.key === 'Tab') choose(active);
    else return false;
    event.preventDefault();
    return true;
  }

  return { matches, activeIndex, follow, choose, close, onKeyDown };
}
