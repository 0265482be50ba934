/*
 * Resolves a video's address and poster through one hook and plays the result in a video element,
 * which a second hook watches for pictures that can't be decoded. Three things can bring up a
 * notice with a retry button: the state of the first hook, the report of the second, and an error
 * event of the element. Without a notice, a placeholder stands in until there is an address, and
 * then the player takes its place.
 */
import type { MediaCategory } from '@shared/media/media-category';
import type { UnplayableVideoReport } from '@shared/media/video-codec';
import type { TFunction } from 'i18next';
import { type MouseEventHandler, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useVideoDecodeGuard } from '@/hooks/use-video-decode-guard';
import { useVideoPoster } from '@/hooks/use-video-poster';
import { cn } from '@/lib/cn';
import { Button } from '../ui/button';
import { Spinner } from '../ui/spinner';
import { UIcon } from '../ui/uicon';

export interface CachedVideoProps {
  /** A media id or an address. */
  src: string;
  posterSrc?: string | null | undefined;
  /** Wins over a derived poster. */
  poster?: string | null | undefined;
  category?: MediaCategory;
  /**
   * Goes to the player and to the boxes that replace it, so that they take the same size.
   */
  className?: string;
  controls?: boolean;
  autoPlay?: boolean;
  /** Below `metadata`, no frame shows before playback. */
  preload?: 'none' | 'metadata' | 'auto';
  /**
   * Called when the video element fails, not when the address can't be resolved or the decode
   * guard reports.
   */
  onError?: () => void;
  onClick?: MouseEventHandler<HTMLVideoElement>;
  /** Shown while the address resolves. */
  fallback?: ReactNode;
  /** Switch it off where the layout sets both width and height. */
  reserveAspect?: boolean;
}

/**
 * Names the codec only if it has a label and the finding is confirmed; otherwise the general text
 * avoids stating a guess.
 */
function unplayableText(t: TFunction, { codecLabel: codec, confirmed }: UnplayableVideoReport) {
  return codec && confirmed
    ? t('common.videoCodecUnsupported', { codec })
    : t('common.videoUndecodable');
}

/** A video from the media cache. Every state fills the same box, so nothing jumps. */
export function CachedVideo({
  src,
  posterSrc,
  poster,
  category,
  className,
  controls = true,
  autoPlay = false,
  preload = 'metadata',
  onError,
  onClick,
  fallback,
  reserveAspect = true,
}: CachedVideoProps) {
  const { t } = useTranslation();
  const video = useVideoPoster(src, { explicitPoster: poster, posterSrc, category });
  const guard = useVideoDecodeGuard(video.videoSrc);
  // Holds the address that failed and not a flag, so a new one needs no reset: after "a" has
  // failed, "b" differs from it and gets its player.
  const [failedSrc, setFailedSrc] = useState<string | null>(null);
  const style = reserveAspect ? { aspectRatio: video.aspectRatio } : undefined;
  const box = cn('flex flex-col items-center justify-center gap-1 bg-surface-2', className);

  const { isLoading, isPending, error } = video;
  // Loading comes first, so an error that is still held doesn't show during a new attempt.
  if (!isLoading && (isPending || error || guard.report || failedSrc === src)) {
    const failure = guard.report ? unplayableText(t, guard.report) : t('common.videoLoadFailed');
    // Any one cause is enough to keep the notice up, so a retry has to address all of them.
    const retry = () => {
      setFailedSrc(null);
      guard.reset();
      video.retry();
    };
    return (
      <div role={isPending ? 'status' : 'alert'} className={box} style={style}>
        <span aria-hidden className="flex text-foreground-muted">
          {isPending ? <Spinner size="sm" /> : <UIcon name="alert-triangle" />}
        </span>
        <p className="px-3 text-center text-2xs text-foreground-muted">
          {isPending ? t('common.videoProcessing') : failure}
        </p>
        <Button type="button" variant="ghost" size="sm" onClick={retry}>
          {t('common.retry')}
        </Button>
      </div>
    );
  }

  // Reached without an address, loading or not; the spinner turns only while something is loading.
  if (!video.videoSrc) {
    return (
      fallback ?? (
        <div className={box} style={style}>
          {isLoading && <Spinner size="sm" />}
        </div>
      )
    );
  }

  return (
    // biome-ignore lint/a11y/useMediaCaption: people's own recordings have no captions
    <video
      ref={guard.attach}
      src={video.videoSrc}
      poster={video.posterUrl}
      controls={controls}
      autoPlay={autoPlay}
      preload={preload}
      className={className}
      style={style}
      onLoadedMetadata={video.onLoadedMetadata}
      onClick={onClick}
      onError={() => {
        // The prop and not the resolved address, since the render compares it with the prop.
        setFailedSrc(src);
        onError?.();
      }}
    />
  );
}
