import { useEffect, useState } from 'react';
import { useCachedMedia } from '@/hooks/use-cached-media';
import { useSyncStore } from '@/stores/sync-store';

/** Few, since each retry is itself a run of attempts that takes a quarter of a minute. */
const MEDIA_RETRY_DELAYS = [2000, 5000];

/** Resolves an attachment, with a few automatic retries: a placeholder must not pulse for ever. */
export function useChatMediaSource(src: string, { playback = false } = {}) {
  const { cachedUrl, isLoading, error, isPending, isBroken, link, retry, onError } = useCachedMedia(
    src,
    { category: 'chat', playback },
  );
  const [attempts, setAttempts] = useState(0);
  const isStuck = !cachedUrl && !isLoading && !isBroken && (error !== null || isPending);
  const isOnline = useSyncStore((sync) => sync.isOnline);
  // Offline it is unavailable at once, and tried again when the connection is back.
  const delay = isOnline && !link ? MEDIA_RETRY_DELAYS[attempts] : undefined;

  useEffect(() => {
    if (cachedUrl || !isOnline) setAttempts(0);
    if (!isStuck || delay === undefined) return;
    const timer = setTimeout(() => {
      setAttempts((count) => count + 1);
      retry();
    }, delay);
    return () => clearTimeout(timer);
  }, [cachedUrl, isOnline, isStuck, delay, retry]);

  return {
    cachedUrl,
    isPending,
    link,
    failed: isBroken || (isStuck && delay === undefined),
    /** The element's `onError`. */
    onDecodeError: onError,
    retry() {
      setAttempts(0);
      retry();
    },
  };
}
