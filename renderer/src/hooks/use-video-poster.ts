import type { MediaCategory } from '@shared/media/media-category';
import {
  aspectRatioOf,
  DEFAULT_VIDEO_ASPECT,
  videoAspectCacheKey,
  videoPosterSource,
  withFirstFrameFragment,
} from '@shared/media/video-first-frame';
import { type SyntheticEvent, useEffect, useEffectEvent, useState } from 'react';
import { type UseCachedMediaResult, useCachedMedia } from './use-cached-media';

export interface UseVideoPosterOptions {
  /** A cover that the caller already has. With it, no poster is derived. */
  readonly explicitPoster?: string | null | undefined;
  /** The address that the generated poster is stored beside; by default the video's own. */
  readonly posterSrc?: string | null | undefined;
  readonly category?: MediaCategory | undefined;
}

export interface VideoPresentation {
  /** Empty while unresolved. */
  readonly videoSrc: string;
  /** Absent when the first frame serves. */
  readonly posterUrl: string | undefined;
  /** Width by height, to reserve before the clip has loaded. */
  readonly aspectRatio: number;
  readonly onLoadedMetadata: (event: SyntheticEvent<HTMLVideoElement>) => void;
}

export type VideoPoster = VideoPresentation & Omit<UseCachedMediaResult, 'cachedUrl'>;

/** A clip that is shown again gets the right box from the first paint. */
const aspectCache = new Map<string, number>();

/** A `<video>` doesn't report a poster that fails to load, so an image of our own tries it too. */
function usePosterUrl(poster: string | null | undefined, category: MediaCategory | undefined) {
  const { cachedUrl, onError } = useCachedMedia(poster, { category });
  const reportError = useEffectEvent(onError);
  useEffect(() => {
    if (!cachedUrl) return;
    const probe = new Image();
    probe.onerror = () => reportError();
    probe.src = cachedUrl;
    return () => {
      probe.onerror = null;
    };
  }, [cachedUrl]);
  return cachedUrl ?? undefined;
}

/** `identity` is the id or address that the caller started from; a resolved address may change. */
export function useVideoPresentation(
  resolvedUrl: string | null | undefined,
  identity: string | null | undefined,
  { explicitPoster, posterSrc, category }: UseVideoPosterOptions = {},
): VideoPresentation {
  const poster = explicitPoster || videoPosterSource(posterSrc ?? identity);
  const posterUrl = usePosterUrl(poster, category);
  const key = videoAspectCacheKey(identity);
  const [measured, setMeasured] = useState<{ key: string | null; ratio: number }>();
  const remembered = key === null ? undefined : aspectCache.get(key);

  return {
    videoSrc: !resolvedUrl ? '' : posterUrl ? resolvedUrl : withFirstFrameFragment(resolvedUrl),
    posterUrl,
    aspectRatio: measured?.key === key ? measured.ratio : (remembered ?? DEFAULT_VIDEO_ASPECT),
    onLoadedMetadata({ currentTarget: { videoWidth, videoHeight } }) {
      const ratio = aspectRatioOf(videoWidth, videoHeight);
      if (key !== null) aspectCache.set(key, ratio);
      setMeasured({ key, ratio });
    },
  };
}

/** Resolves a video, by its id or address, together with its poster and its box. */
export function useVideoPoster(
  src: string | null | undefined,
  options: UseVideoPosterOptions = {},
): VideoPoster {
  const { category } = options;
  const { cachedUrl, ...state } = useCachedMedia(src, { category, playback: true });
  return { ...useVideoPresentation(cachedUrl, src, options), ...state };
}
