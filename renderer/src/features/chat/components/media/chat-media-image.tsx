/*
 * Draws a picture attached to a chat message in one of three forms. The hook reports on the
 * source: a failed or pending one gives the fallback, one without a cached address gives a pulsing
 * placeholder, and otherwise the picture appears inside a button with the save button over it. If
 * the picture can't be decoded, that goes back to the hook, whose next state may choose another
 * form.
 */
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui/uicon';
import { useChatMediaSource } from '../../hooks/use-chat-media-source';
import { chatMediaFileName } from '../../lib/media-labels';
import { ChatMediaFallback } from './chat-media-fallback';
import { ChatMediaSaveButton } from './chat-media-save-button';

interface ChatMediaImageProps {
  /** Never the thumbnail: its address is not signed. */
  src: string;
  mediaId: string | null;
  onClick: () => void;
}

export function ChatMediaImage({ src, mediaId, onClick }: ChatMediaImageProps) {
  const { t } = useTranslation();
  const { cachedUrl, onDecodeError, ...state } = useChatMediaSource(src);
  // Checked before the address, so that a picture already cached gives way as soon as the hook
  // reports a failure.
  if (state.failed || state.isPending) {
    return (
      <div className="h-30 w-75 max-w-full">
        <ChatMediaFallback {...state} label={t('chat.media.imageUnavailable')} />
      </div>
    );
  }
  if (!cachedUrl) {
    return (
      <div className="grid h-50 w-75 max-w-full animate-pulse place-items-center rounded-card bg-surface-2 text-foreground-subtle">
        <UIcon name="image" size={24} />
      </div>
    );
  }
  return (
    <div className="group/media relative w-fit">
      <button type="button" onClick={onClick} className="block cursor-zoom-in rounded-card">
        <img
          src={cachedUrl}
          alt={t('chat.media.attachmentAlt')}
          loading="lazy"
          onError={onDecodeError}
          className="max-h-80 min-h-10 min-w-10 max-w-75 rounded-card object-contain"
        />
      </button>
      <ChatMediaSaveButton src={src} mediaId={mediaId} fileName={chatMediaFileName(src, 'image')} />
    </div>
  );
}
