/*
 * Chooses what stands in for a voice message: the fallback while it is processed or after it
 * failed, a pulsing bar until the cached address arrives, and then the player, which reports
 * playback errors back through onDecodeError.
 */
import { useTranslation } from 'react-i18next';
import { useChatMediaSource } from '../../hooks/use-chat-media-source';
import { AudioPlayer } from './audio-player';
import { ChatMediaFallback } from './chat-media-fallback';

export function ChatMediaAudio({
  src,
  waveform,
}: {
  src: string;
  waveform: readonly number[] | null;
}) {
  const { t } = useTranslation();
  const { cachedUrl, onDecodeError, ...state } = useChatMediaSource(src);
  if (state.failed || state.isPending) {
    return (
      <div className="min-w-50">
        <ChatMediaFallback {...state} label={t('chat.media.audioUnavailable')} />
      </div>
    );
  }
  if (!cachedUrl) return <div className="h-10 w-50 animate-pulse rounded-full bg-surface-2" />;
  return <AudioPlayer src={cachedUrl} waveform={waveform} onError={onDecodeError} />;
}
