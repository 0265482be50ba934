import type { MediaCategory } from '@shared/media/media-category';
import { useState } from 'react';
import { toCacheableMediaRef } from '@/lib/media-address';
import { useCachedMedia } from './use-cached-media';

/**
 * A picture for an `<img>` or a `ProgressiveImage`: give it both `src` and `onError`. `src` is
 * absent while the picture is missing, loading or broken.
 */
export function useCachedImage(source: string | null | undefined, category?: MediaCategory) {
  const { hookInput, directSrc } = toCacheableMediaRef(source);
  const { cachedUrl, isLoading, onError } = useCachedMedia(hookInput, { category });
  const [brokenSrc, setBrokenSrc] = useState<string>();
  if (!directSrc) return { src: cachedUrl ?? undefined, isLoading, onError };
  return {
    src: brokenSrc === directSrc ? undefined : directSrc,
    isLoading,
    onError: () => setBrokenSrc(directSrc),
  };
}
