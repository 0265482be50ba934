/*
 * Reads a cached clip into memory and offers it under a blob address, with its loading and error
 * state. The cache hook turns the source into a cache address, and the effect fetches the bytes
 * for it over ipc.
 */
import type { MediaCategory } from '@shared/media/media-category';
import { useEffect, useState } from 'react';
import { useCachedMedia } from '@/hooks/use-cached-media';
import { friendlyError } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';

/**
 * A clip under an address of the page's own origin. The cache's address is a foreign one: a canvas
 * that has drawn from it can't be read.
 */
export function useDrawableClip(source: string, category: MediaCategory) {
  const cache = useCachedMedia(source, { category, playback: true });
  const { cachedUrl } = cache;
  const [clip, setClip] = useState<{ address?: string; error?: unknown }>();

  useEffect(() => {
    if (!cachedUrl) return;
    let isCurrent = true;
    let address: string | undefined;
    ipc.exerciseThumbnail.readCachedMedia(cachedUrl).then(
      (response) => {
        // An answer that arrives after the cleanup is dropped; otherwise it would create an
        // address that nothing revokes and replace a newer clip.
        if (!isCurrent) return;
        if (!response.success || !response.data) {
          setClip({ error: (!response.success && response.error) || 'read failed' });
          return;
        }
        address = URL.createObjectURL(new Blob([response.data], { type: 'video/mp4' }));
        setClip({ address });
      },
      (error) => isCurrent && setClip({ error }),
    );
    return () => {
      isCurrent = false;
      if (address) URL.revokeObjectURL(address);
      // Withdraws the revoked address and makes the hook report loading until the next clip is
      // read.
      setClip(undefined);
    };
  }, [cachedUrl]);

  const error = clip?.error ?? cache.error;
  // A cache address without a clip still counts as loading. A failed read also sets the clip
  // state, which ends the loading.
  return {
    address: clip?.address,
    error: error ? friendlyError(error) : null,
    isLoading: cache.isLoading || cache.isPending || (cachedUrl !== null && !clip),
  };
}
