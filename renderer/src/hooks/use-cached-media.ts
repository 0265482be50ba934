import type { MediaCategory } from '@shared/media/media-category';
import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import {
  cacheKeyFor,
  canFetchMedia,
  type FetchOutcome,
  fetchAndCache,
  forgetMediaAddress,
  knownMediaAddress,
  onMediaAddressesChange,
  onMediaWithdrawn,
} from '@/lib/media/media-fetch';
import { resolveMedia } from '@/lib/media/resolve-media';
import { mediaAddressKind } from '@/lib/media-address';

export interface UseCachedMediaOptions {
  readonly skip?: boolean | undefined;
  readonly category?: MediaCategory | undefined;
  /** For video and audio: the main process resolves the playable variant. */
  readonly playback?: boolean | undefined;
}

export interface UseCachedMediaResult {
  /** What an element can load; null while there is nothing. */
  readonly cachedUrl: string | null;
  /** Stays set between the attempts after a transient failure. */
  readonly isLoading: boolean;
  readonly error: string | null;
  /** The server is still processing the medium. That is not an error: it is polled. */
  readonly isPending: boolean;
  /** An address outside the company, for the user to open as a link. */
  readonly link: string | null;
  /** Downloads it again: what the caches hold may be damaged. */
  readonly retry: () => void;
  /**
   * For the element. The cached file of a picture may be gone or damaged, so the first load error
   * downloads it once more; any other becomes `error`.
   */
  readonly onError: () => void;
  /** The element can't load what was resolved; resolving again by itself won't help. */
  readonly isBroken: boolean;
}

const BROKEN = 'The medium could not be loaded';

/** A refreshed clip has the same key, and an element reloads only when its address differs. */
const playbackResourceUrl = (address: string, retries: number): string =>
  retries > 0 ? `${address}?retry=${retries}` : address;

/** Resolves a medium of the server, by its address or id, to an address that an element can load. */
export function useCachedMedia(
  mediaUrl: string | null | undefined,
  options: UseCachedMediaOptions | boolean = {},
): UseCachedMediaResult {
  const given: UseCachedMediaOptions = typeof options === 'boolean' ? { skip: options } : options;
  const { skip = false, category = 'default', playback = false } = given;
  const wanted = mediaUrl && !skip && canFetchMedia() ? mediaUrl : null;
  const kind = wanted && mediaAddressKind(wanted);
  const source = kind === 'remote' ? wanted : null;
  const key = source && cacheKeyFor(source, category, playback);

  const known = useSyncExternalStore(onMediaAddressesChange, () => key && knownMediaAddress(key));
  const [retries, setRetries] = useState(0);
  const run = `${retries}|${key}`;
  const [settled, setSettled] = useState<{ run: string; outcome: FetchOutcome } | null>(null);
  /** The source for which a retry was requested, until one run has used it. */
  const retriedKey = useRef<string | null>(null);

  useEffect(() => {
    const forceRefresh = retriedKey.current === key;
    retriedKey.current = null;
    if (!source || !key || knownMediaAddress(key)) return;
    const cancel = resolveMedia(
      () => fetchAndCache(source, category, playback, forceRefresh),
      (outcome) => setSettled({ run, outcome }),
    );
    return () => {
      cancel();
      setSettled(null);
    };
  }, [source, key, category, playback, run]);

  const resolveAgain = useCallback(() => {
    retriedKey.current = key;
    if (key) forgetMediaAddress(key);
    setRetries((count) => count + 1);
  }, [key]);

  const [loadErrors, setLoadErrors] = useState({ wanted, count: 0 });
  const errorCount = loadErrors.wanted === wanted ? loadErrors.count : 0;
  const allowedErrors = source && !playback ? 1 : 0;
  const isBroken = errorCount > allowedErrors;
  const onError = () => {
    setLoadErrors({ wanted, count: errorCount + 1 });
    if (errorCount < allowedErrors) resolveAgain();
  };
  const retry = useCallback(() => {
    setLoadErrors({ wanted, count: 0 });
    resolveAgain();
  }, [wanted, resolveAgain]);

  const outcome = !known && settled?.run === run ? settled.outcome : null;
  const played = playback && outcome?.url ? playbackResourceUrl(outcome.url, retries) : null;
  const resolved = kind === 'local' ? wanted : (known ?? played);

  // An element goes on showing what it has loaded. Resolving again takes it away, and says why.
  useEffect(() => {
    if (!resolved) return;
    return onMediaWithdrawn((addresses) => {
      if (addresses.some((address) => resolved.startsWith(address))) retry();
    });
  }, [resolved, retry]);

  return {
    cachedUrl: isBroken ? null : resolved,
    isLoading: source !== null && !known && !outcome,
    error: isBroken ? BROKEN : (outcome?.error ?? null),
    isPending: outcome?.pending ?? false,
    link: outcome?.isForeign ? source : null,
    retry,
    onError,
    isBroken,
  };
}
