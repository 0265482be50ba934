/*
 * Shows the reactions to a message as one button per emoji, with the number only from two upwards.
 */
import { pressedOnce } from '@/components/ui/remove-button';
import type { MessageItem } from '@/lib/chat/view-models';
import { useMessageScope } from '../../hooks/use-message-commands';
import { groupReactions, ownEmojis } from '../../lib/timeline';

export function MessageReactions({ message }: { message: MessageItem }) {
  const { userId, commands } = useMessageScope();
  // Decides which buttons appear pressed. A click sends the same toggle command either way, so
  // adding or taking back is settled there and not here.
  const own = ownEmojis(message, userId);
  return (
    <div className="flex flex-wrap gap-1">
      {groupReactions(message.reactions).map(([emoji, count]) => (
        <button
          key={emoji}
          ref={pressedOnce}
          type="button"
          title={emoji}
          aria-pressed={own.includes(emoji)}
          onClick={() => commands.toggleReaction(message, emoji)}
          className="figures flex h-6 items-center gap-1 rounded-full border border-hairline px-2 hover:bg-surface-2 aria-pressed:border-accent-ink aria-pressed:bg-accent-surface"
        >
          {emoji}
          {count > 1 && <span className="font-medium text-2xs">{count}</span>}
        </button>
      ))}
    </div>
  );
}
