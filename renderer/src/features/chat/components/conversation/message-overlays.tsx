/*
 * Chooses the dialog, picture or player that opens over a conversation, by the kind of the overlay
 * it is given. Which overlay is open is the caller's state; each branch gets the same close
 * callback and reports back through it.
 */
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { SessionVideoOverlay } from '@/features/session-review/components/video/session-video-overlay';
import type { MessageItem } from '@/lib/chat/view-models';
import { withdrawWords } from '@/stores/unsaved-words';
import { useDeleteMessage } from '../../hooks/use-chat-mutations';
import { useStoredMessage } from '../../hooks/use-chat-queries';
import type { MessageOverlay } from '../../hooks/use-message-commands';
import { mediaAddressOf } from '../../lib/message-payload';
import { isBubble } from '../../lib/timeline';
import { ChatFullscreenImage } from '../media/chat-fullscreen-image';
import { ReadReceiptsDialog } from './read-receipts-dialog';

interface Closable {
  onClose: () => void;
}

/** What opens over the conversation for one message. */
export function MessageOverlays({ overlay, onClose }: Closable & { overlay: MessageOverlay }) {
  switch (overlay.kind) {
    case 'receipts':
      return <ReadReceiptsDialog messageId={overlay.message.id} onClose={onClose} />;
    case 'image':
      return <SentPicture message={overlay.message} onClose={onClose} />;
    case 'delete':
      return <DeleteMessageDialog message={overlay.message} onClose={onClose} />;
    case 'setVideo':
      // Without a reference the player offers no "Reply in chat": the user is there already.
      return (
        <SessionVideoOverlay
          key={overlay.mediaId}
          mediaId={overlay.mediaId}
          setVideoReference={null}
          onClose={onClose}
        />
      );
  }
}

/** Goes as soon as its sender deletes it. */
function SentPicture({ message, onClose }: Closable & { message: MessageItem }) {
  // A bubble is not looked up under its own id; null goes to the query instead.
  const storedId = isBubble(message) ? null : message.id;
  const { data: stored } = useStoredMessage(message.conversationId, storedId);
  // Only null takes the picture away. An undefined result, as before the first answer, leaves it
  // on screen, so opening it doesn't wait for the query.
  if (stored === null) return null;
  return <ChatFullscreenImage src={mediaAddressOf(message) ?? ''} onClose={onClose} />;
}

/**
 * A message that failed to send gets its own wording, since it never reached anyone as sent.
 */
function DeleteMessageDialog({ message, onClose }: Closable & { message: MessageItem }) {
  const { t } = useTranslation();
  const { mutate: deleteMessage } = useDeleteMessage(message.conversationId);
  const isUnsent = message.status === 'failed';
  return (
    <ConfirmDialog
      open
      title={t('chat.deleteMessage.title')}
      message={t(`chat.deleteMessage.${isUnsent ? 'notSent' : 'message'}`)}
      confirmLabel={t('common.delete')}
      onConfirm={() => {
        // The dialog closes at once and doesn't wait for the deletion. For a failed message its
        // text is also withdrawn from the unsaved words.
        deleteMessage(message.id);
        if (isUnsent) withdrawWords(message.content);
        onClose();
      }}
      onCancel={onClose}
    />
  );
}
