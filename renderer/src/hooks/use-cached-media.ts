import type { IpcResponse } from '@shared/bridge/ipc-response';
import type { MediaCategory } from '@shared/media/media-category';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { dlog } from '@/lib/data-logger';
import { request } from '@/lib/ipc/bridge-calls';
import { mediaAddressKind } from '@/lib/media-address';

/** The pauses before another try of a fetch that failed for a passing reason. */
const RETRY_DELAYS_MS = [1000, 3000, 10_000];
const PASSING_STATUS: ReadonlySet<number> = new Set([401, 500, 502, 503, 504]);

/** What this page has fetched already: a picture that stands twice costs one request. */
const urlCache = new Map<string, string>();
const inFlightRequests = new Map<string, Promise<IpcResponse<string>>>();
const listeners = new Set<() => void>();

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => listeners.delete(listener);
};

const tellListeners = () => {
  for (const listener of listeners) listener();
};

/** The category decides how long the file is kept, so it's part of what was asked for. */
const cacheKeyFor = (url: string, category: MediaCategory): string => `${category}|${url}`;

/** Forgets every address: the files behind them go with the session. */
export function clearMediaCache(): void {
  urlCache.clear();
  inFlightRequests.clear();
  tellListeners();
}

/** Without a status the request never reached the server, or there was no sign-in yet. */
export const isTransient = (status: number | undefined): boolean =>
  status === undefined || PASSING_STATUS.has(status);

const fetchMedia = request('fetchMedia', {
  success: false,
  status: 501,
  error: 'Media fetch unavailable',
});

async function fetchLogged(url: string, category: MediaCategory): Promise<IpcResponse<string>> {
  try {
    const answer = await fetchMedia(url, category);
    if (!answer.success) {
      dlog.warn('[useCachedMedia]', 'Fetch failed', { status: answer.status, category });
    }
    return answer;
  } catch (error) {
    dlog.error('[useCachedMedia]', 'Transport failed', { category });
    return { success: false, error: String(error) };
  }
}

/** Puts the address into the cache. All who want it at the same time wait for one fetch. */
function fetchAndCache(url: string, category: MediaCategory): Promise<IpcResponse<string>> {
  const key = cacheKeyFor(url, category);
  const running = inFlightRequests.get(key);
  if (running) return running;
  const fetching = fetchLogged(url, category).then((answer) => {
    // After a clearing the answer belongs to a session that has ended.
    if (inFlightRequests.get(key) !== fetching) return answer;
    inFlightRequests.delete(key);
    if (answer.success && answer.data) urlCache.set(key, answer.data);
    tellListeners();
    return answer;
  });
  inFlightRequests.set(key, fetching);
  return fetching;
}

export interface UseCachedMediaResult {
  /** What an element can show; null while there is nothing. */
  cachedUrl: string | null;
  /** Fetches again, as when an element can't load the address: its file may have been evicted. */
  retry: () => void;
}

/** Resolves a picture of the server, by its address or media id, to one that an element can load. */
export function useCachedMedia(
  mediaUrl: string | null | undefined,
  { category = 'default' }: { category?: MediaCategory } = {},
): UseCachedMediaResult {
  const kind = mediaUrl ? mediaAddressKind(mediaUrl) : 'refused';
  const source = mediaUrl && kind === 'remote' ? mediaUrl : null;
  const key = source && cacheKeyFor(source, category);
  const fetched = useSyncExternalStore(subscribe, () => (key && urlCache.get(key)) ?? null);
  const [retries, setRetries] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another retry runs it again
  useEffect(() => {
    if (!source || urlCache.has(cacheKeyFor(source, category))) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isCurrent = true;
    const attempt = async (number: number) => {
      const answer = await fetchAndCache(source, category);
      const delay = RETRY_DELAYS_MS[number];
      if (!isCurrent || answer.success || !isTransient(answer.status) || !delay) return;
      timer = setTimeout(attempt, delay, number + 1);
    };
    void attempt(0);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [source, category, retries]);

  const retry = useCallback(() => {
    if (key && urlCache.delete(key)) tellListeners();
    setRetries((count) => count + 1);
  }, [key]);

  return { cachedUrl: kind === 'local' && mediaUrl ? mediaUrl : fetched, retry };
}
