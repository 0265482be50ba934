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
  const { cachedUrl, isLoading, retry } = useCachedMedia(hookInput, { category });
  const [failures, setFailures] = useState({ source, count: 0 });
  const count = failures.source === source ? failures.count : 0;

  const onError = () => {
    setFailures({ source, count: count + 1 });
    if (count === 0 && hookInput) retry();
  };
  // The first failure may be an evicted file, the second is the picture's own.
  const isBroken = count > (hookInput ? 1 : 0);
  return { src: isBroken ? undefined : (directSrc ?? cachedUrl ?? undefined), isLoading, onError };
}
