/*
 * Plays a video attached to a chat message, with its address passing through two hooks. The first
 * turns the source into a cached address for playback, and the second derives from that the
 * address and poster for the player and the shape of the box. Until there is an address to play,
 * the box holds a fallback or a pulsing icon. A playback error goes back to the first hook, which
 * decides what is shown next.
 */
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui/uicon';
import { useVideoPresentation } from '@/hooks/use-video-poster';
import { useChatMediaSource } from '../../hooks/use-chat-media-source';
import { chatMediaFileName } from '../../lib/media-labels';
import { ChatMediaFallback } from './chat-media-fallback';
import { ChatMediaSaveButton } from './chat-media-save-button';

/** Every state has the same box, so the message never changes size. */
export function ChatMediaVideo({ src, mediaId }: { src: string; mediaId: string | null }) {
  const { t } = useTranslation();
  // What is left in state goes to the fallback as a whole, so it must keep failed and isPending,
  // which also choose the branch below.
  const { cachedUrl, onDecodeError, ...state } = useChatMediaSource(src, {
    playback: true,
  });
  // The cached address may still be missing here, as hooks can't be called conditionally.
  const { videoSrc, posterUrl, aspectRatio, onLoadedMetadata } = useVideoPresentation(
    cachedUrl,
    src,
    { category: 'chat' },
  );
  return (
    <div
      style={{ aspectRatio }}
      className="group/media relative w-75 max-w-full overflow-hidden rounded-card bg-surface-2"
    >
      {state.failed || state.isPending ? (
        <ChatMediaFallback {...state} label={t('chat.media.videoUnavailable')} />
      ) : videoSrc ? (
        <>
          {/* biome-ignore lint/a11y/useMediaCaption: people's own recordings have no captions */}
          <video
            src={videoSrc}
            poster={posterUrl}
            controls
            preload="metadata"
            onLoadedMetadata={onLoadedMetadata}
            onError={onDecodeError}
            className="size-full"
          />
          <ChatMediaSaveButton
            src={src}
            mediaId={mediaId}
            fileName={chatMediaFileName(src, 'video')}
          />
        </>
      ) : (
        <div className="grid size-full animate-pulse place-items-center text-foreground-subtle">
          <UIcon name="play" size={24} />
        </div>
      )}
    </div>
  );
}
