/*
 * Names the people who are typing in a conversation, in one polite live line. The typing users and
 * the known profiles come from two stores, and typingDisplayNames joins them into the names that
 * the text lists.
 */
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui/uicon';
import { useChatStore } from '@/stores/chat-store';
import { useLookupStore } from '@/stores/lookup-store';
import { typingDisplayNames } from '../../lib/typing-names';

/** Keeps its line while nobody types, so that the list doesn't jump. */
export function TypingIndicator({ conversationId }: { conversationId: string }) {
  const { t } = useTranslation();
  // Both stores are subscribed to, so the names are worked out again when either the typing users
  // or the profiles change.
  const users = useChatStore((chat) => chat.getTypingUsers(conversationId));
  const profiles = useLookupStore((lookup) => lookup.profiles);
  const names = typingDisplayNames(users, profiles, t('common.unknownPerson'));
  return (
    <p aria-live="polite" className="flex h-6 items-center gap-2 text-2xs text-foreground-muted">
      {names.length > 0 && (
        <>
          <UIcon name="more" className="animate-pulse" />
          <span className="truncate">
            {t('chat.typing', { count: names.length, names: names.join(', ') })}
          </span>
        </>
      )}
    </p>
  );
}
