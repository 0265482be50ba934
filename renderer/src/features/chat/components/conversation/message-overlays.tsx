import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { useDeleteMessage } from '../../hooks/use-chat-mutations';
import type { MessageOverlay } from '../../hooks/use-message-commands';
import { mediaAddressOf } from '../../lib/message-payload';
import { ChatFullscreenImage } from '../media/chat-fullscreen-image';
import { ReadReceiptsDialog } from './read-receipts-dialog';

/** What opens over the conversation for one message. */
export function MessageOverlays({
  kind,
  message,
  onClose,
}: MessageOverlay & { onClose: () => void }) {
  const { t } = useTranslation();
  const deletion = useDeleteMessage(message.conversationId);
  if (kind === 'receipts') return <ReadReceiptsDialog messageId={message.id} onClose={onClose} />;
  if (kind === 'image')
    return <ChatFullscreenImage src={mediaAddressOf(message) ?? ''} onClose={onClose} />;
  return (
    <ConfirmDialog
      open
      title={t('chat.deleteMessage.title')}
      message={t('chat.deleteMessage.message')}
      confirmLabel={t('common.delete')}
      loading={deletion.isPending}
      onConfirm={() => deletion.mutate(message.id, { onSettled: onClose })}
      onCancel={onClose}
    />
  );
}
