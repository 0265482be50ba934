/*
 * Shows who has read one message, and when. The receipts that useReadReceipts gets for the message
 * go to ReadView, whose child function turns the rows into either an empty state or a list. On the
 * way to the list, each raw row passes through toReadReceiptItem together with a ready name and
 * avatar, so the markup deals with view fields alone. The dialog is open for as long as it is
 * mounted, so closing it is up to the parent, through onClose.
 */
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Avatar } from '@/components/ui/avatar';
import { Dialog } from '@/components/ui/dialog';
import { EmptyState } from '@/components/ui/empty-state';
import { toReadReceiptItem } from '@/lib/chat/view-models';
import { formatDateTime } from '@/lib/format';
import { useReadReceipts } from '../../hooks/use-chat-queries';
import { formatMessageTime } from '../../lib/message-time';

export function ReadReceiptsDialog({
  messageId,
  onClose,
}: {
  messageId: string;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const receipts = useReadReceipts(messageId);
  // An empty user_name falls back to the "someone" text just as a missing one does, because of the
  // || operator. A missing avatar becomes null.
  return (
    <Dialog open onClose={onClose} title={t('chat.readReceipts.title')}>
      <ReadView read={receipts}>
        {(rows) =>
          rows.length === 0 ? (
            <EmptyState icon="eye" title={t('chat.readReceipts.none')} />
          ) : (
            <ul>
              {rows
                .map((row) =>
                  toReadReceiptItem(
                    row,
                    row.user_name || t('chat.someone'),
                    row.avatar_url ?? null,
                  ),
                )
                .map(({ id, userName, avatarUrl, readAt }) => (
                  <li key={id} className="flex h-9 items-center gap-3">
                    <Avatar src={avatarUrl} name={userName} size="sm" fallbackIcon="user" />
                    <span className="flex-1 truncate">{userName}</span>
                    {/* The message may have been read on a later day. */}
                    <time
                      title={formatDateTime(readAt)}
                      className="figures text-2xs text-foreground-subtle"
                    >
                      {formatMessageTime(readAt)}
                    </time>
                  </li>
                ))}
            </ul>
          )
        }
      </ReadView>
    </Dialog>
  );
}
