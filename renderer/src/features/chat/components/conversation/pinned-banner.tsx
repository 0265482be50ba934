/*
 * Shows a bar with the newest pinned message and, from two upwards, how many there are. A click
 * passes the id of a pinned message to the caller, which does the jump.
 */
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui/badge';
import { UIcon } from '@/components/ui/uicon';
import type { MessageItem } from '@/lib/chat/view-models';
import { usePinnedMessages } from '../../hooks/use-chat-queries';
import { textOrAttachmentLabel } from '../../lib/media-labels';

interface PinnedBannerProps {
  conversationId: string;
  /** The messages on screen, which show a change before it is stored. */
  loaded: readonly MessageItem[];
  onJump: (messageId: string) => void;
}

/** Each click goes to the next pinned message, from the newest backwards and round again. */
export function PinnedBanner({ conversationId, loaded, onJump }: PinnedBannerProps) {
  const { t } = useTranslation();
  // A ref and not state, because the position in the round isn't shown and needs no render.
  const clicks = useRef(0);
  const pinned = usePinnedMessages(conversationId, loaded);
  const newest = pinned.at(-1);
  if (!newest) return null;

  function jump(): void {
    // With pinned messages a, b, c the clicks give 0, 1, 2 and so c, b, a; the fourth gives 3 % 3
    // = 0 and c again. The remainder also keeps the step in range if the list has become shorter
    // since the last click.
    const back = clicks.current % pinned.length;
    clicks.current = back + 1;
    const target = pinned.at(-1 - back);
    if (target) onJump(target.id);
  }

  return (
    <button
      type="button"
      title={t('chat.pinned.jump')}
      onClick={jump}
      className="flex h-9 shrink-0 items-center gap-3 border-hairline border-b pr-6 pl-8 text-left -outline-offset-2 hover:bg-surface-2"
    >
      <UIcon name="push-pin" className="mr-2 text-foreground-muted" />
      <span className="font-medium">{t('chat.pinned.label')}</span>
      <span className="flex-1 truncate text-foreground-muted">
        {textOrAttachmentLabel(newest.content)}
      </span>
      {pinned.length > 1 && <Badge>{pinned.length}</Badge>}
    </button>
  );
}
