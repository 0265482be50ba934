/*
 * Draws the picture of a conversation and marks an online counterpart. Two hooks derive the
 * picture's address and the online state from the same conversation object; the caller adds only
 * the title and the look.
 */
import { useTranslation } from 'react-i18next';
import { Avatar, type AvatarProps } from '@/components/ui/avatar';
import {
  type ConversationAvatarSource,
  useConversationAvatarUrl,
  usePeerOnline,
} from '../hooks/use-chat-names';

/**
 * Size and class go to the picture itself, not to the wrapper, which serves as the frame in which
 * the dot is positioned.
 */
interface ConversationAvatarProps extends Pick<AvatarProps, 'size' | 'className'> {
  conversation: ConversationAvatarSource;
  /**
   * Becomes the name of the avatar, for groups and single people alike.
   */
  title: string;
}

/** The group's or the counterpart's picture, with a dot while the counterpart is online. */
export function ConversationAvatar({
  conversation,
  title,
  size = 'sm',
  className,
}: ConversationAvatarProps) {
  const { t } = useTranslation();
  const src = useConversationAvatarUrl(conversation);
  // The dot has a role and a label because colour alone would tell a screen reader nothing.
  const isOnline = usePeerOnline(conversation);
  return (
    <span className="relative flex shrink-0">
      <Avatar
        src={src}
        name={title}
        size={size}
        fallbackIcon={conversation.isGroup ? 'user-group-2' : 'user'}
        className={className}
      />
      {isOnline && (
        <span
          role="img"
          aria-label={t('common.online')}
          className="absolute -right-0.5 -bottom-0.5 size-3 rounded-full border-2 border-background bg-success"
        />
      )}
    </span>
  );
}
