/*
 * Lists the messages that match the sidebar's search, each with its conversation's name, its time
 * and up to two lines of its content. A click opens the conversation and passes the message id
 * along, unlike a click on a conversation row. The sidebar owns the search and the keyboard
 * handling, and hands both in as props.
 */
import { CHAT_SEARCH_PAGE_SIZE } from '@shared/chat/catalog';
import type { ChatMessageSearchResult } from '@shared/chat/records';
import { useTranslation } from 'react-i18next';
import type { RowKeyProps } from '@/hooks/use-row-keys';
import { useConversationNames } from '../../hooks/use-chat-names';
import { openConversation } from '../../lib/chat-tabs';
import { chatDisplayTitle } from '../../lib/conversation-name';
import { formatTime } from '../../lib/message-time';

interface MessageHitsProps {
  /**
   * When there are as many hits as a search page holds, older matches may have been cut off, so a
   * hint below the list asks for a narrower query.
   */
  hits: readonly ChatMessageSearchResult[];
  keysOf: (messageId: string) => RowKeyProps;
}

export function MessageHits({ hits, keysOf }: MessageHitsProps) {
  const { t } = useTranslation();
  const nameOf = useConversationNames();
  // Without hits, the heading goes too, so no empty section is announced.
  if (hits.length === 0) return null;
  return (
    <section aria-label={t('chat.list.messages')}>
      <h3 className="px-2 pt-3 pb-1 font-semibold">{t('chat.list.messages')}</h3>
      {hits.map((hit) => {
        const { id: messageId, conversationId } = hit;
        // A hit carries its conversation's title under another field name, so it is copied to
        // title, where nameOf gets it for conversations.
        const name = nameOf({ ...hit, title: hit.conversationTitle });
        return (
          <button
            {...keysOf(messageId)}
            key={messageId}
            type="button"
            onClick={() => openConversation(conversationId, name, messageId)}
            className="block w-full rounded-control p-2 text-left -outline-offset-2 hover:bg-surface-2"
          >
            <span className="flex items-center gap-2">
              <span className="flex-1 truncate">{chatDisplayTitle(name)}</span>
              <span className="figures text-2xs text-foreground-subtle">
                {formatTime(hit.createdAt)}
              </span>
            </span>
            <span className="wrap-anywhere line-clamp-2 text-2xs text-foreground-muted">
              {hit.content}
            </span>
          </button>
        );
      })}
      {hits.length >= CHAT_SEARCH_PAGE_SIZE && (
        <p className="p-2 text-2xs text-foreground-subtle">
          {t('chat.list.newestHits', { count: hits.length })}
        </p>
      )}
    </section>
  );
}
