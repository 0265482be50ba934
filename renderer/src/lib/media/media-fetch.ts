/** A page's requests to the media cache of the main process, merged and remembered. */
import { failureText } from '@shared/core/failure-text';
import { isUuid } from '@shared/core/guards';
import type { MediaCategory } from '@shared/media/media-category';
import { dlog } from '../data-logger';
import { event, request } from '../ipc/bridge-calls';
import { mediaAddressKind } from '../media-address';

export interface FetchOutcome {
  readonly url: string | null;
  /** The medium exists but is still being processed. */
  readonly pending: boolean;
  readonly error: string | null;
  readonly retryable?: boolean;
  /** The server refused, as opposed to giving no answer. */
  readonly isAnswered?: boolean;
  /** Somebody else's host: only the user may open it. */
  readonly isForeign?: boolean;
}

const LOG = '[useCachedMedia]';
const TRANSIENT_STATUS: ReadonlySet<number> = new Set([401, 408, 429, 500, 502, 503, 504]);

/** A picture that is shown twice costs one request. Playback addresses are never kept. */
const urlCache = new Map<string, string>();
const inFlightRequests = new Map<string, Promise<FetchOutcome>>();
const listeners = new Set<() => void>();

export function onMediaAddressesChange(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function tellListeners(): void {
  for (const listener of listeners) listener();
}

/** The category decides how long the file is kept, so it's part of what was asked for. */
export const cacheKeyFor = (url: string, category: MediaCategory, playback: boolean): string =>
  JSON.stringify([category, playback, url]);

export const knownMediaAddress = (key: string): string | null => urlCache.get(key) ?? null;

export function forgetMediaAddress(key: string): void {
  if (urlCache.delete(key)) tellListeners();
}

/** Forgets every address: the files behind them go with the session. */
export function clearMediaCache(): void {
  urlCache.clear();
  inFlightRequests.clear();
  tellListeners();
}

/** Without a status the request never reached the server, or there was no sign-in yet. */
export const isTransient = (status: number | undefined): boolean =>
  status === undefined || TRANSIENT_STATUS.has(status);

export const canFetchMedia = (): boolean => typeof window.desktopApi?.fetchMedia === 'function';

const fetchMedia = request('fetchMedia');
export const onMediaWithdrawn = event('onMediaWithdrawn');

const failure = (error: string, retryable: boolean, isAnswered = false): FetchOutcome => ({
  url: null,
  pending: false,
  error,
  retryable,
  isAnswered,
});

/** Never logs the address: it may be signed, or reveal whose picture it is. */
async function fetchOnce(
  url: string,
  category: MediaCategory,
  playback: boolean,
  forceRefresh: boolean,
): Promise<FetchOutcome> {
  if (!canFetchMedia()) return failure('Media fetch unavailable', false);
  const facts = { category, playback };
  dlog.info(LOG, 'Fetching', { isMediaId: isUuid(url), ...facts });
  try {
    const response = await (playback || forceRefresh
      ? fetchMedia(url, category, playback, forceRefresh)
      : fetchMedia(url, category));
    if (response.success && response.data) {
      return { url: response.data, pending: false, error: null };
    }
    const { code, status, error } = response.success ? {} : response;
    if (code === 'MEDIA_PROCESSING') {
      dlog.info(LOG, 'Still processing', facts);
      return { url: null, pending: true, error: null };
    }
    dlog.warn(LOG, 'Fetch failed', { status, ...facts });
    return {
      ...failure(error || 'Failed to fetch media', isTransient(status), status !== undefined),
      isForeign: code === 'FOREIGN_ADDRESS',
    };
  } catch (error) {
    dlog.error(LOG, 'Transport failed', facts);
    return failure(failureText(error), true);
  }
}

/** Everybody who wants the same medium at the same time waits for one fetch. Never rejects. */
export function fetchAndCache(
  url: string,
  category: MediaCategory,
  playback = false,
  forceRefresh = false,
): Promise<FetchOutcome> {
  const cacheKey = cacheKeyFor(url, category, playback);
  const requestKey = forceRefresh ? `${cacheKey}|reload` : cacheKey;
  const running = inFlightRequests.get(requestKey);
  if (running) return running;
  const fetching = fetchOnce(url, category, playback, forceRefresh).then((outcome) => {
    // After a clearing the result belongs to a session that has ended.
    if (inFlightRequests.get(requestKey) !== fetching) return outcome;
    inFlightRequests.delete(requestKey);
    if (outcome.url && !playback) {
      urlCache.set(cacheKey, outcome.url);
      tellListeners();
    }
    return outcome;
  });
  inFlightRequests.set(requestKey, fetching);
  return fetching;
}

/** `useCachedMedia` for code outside a component: one attempt, and null for every failure. */
export async function fetchCachedMedia(
  mediaUrl: string | null | undefined,
  category: MediaCategory = 'default',
): Promise<string | null> {
  if (!mediaUrl || !canFetchMedia()) return null;
  const kind = mediaAddressKind(mediaUrl);
  if (kind !== 'remote') return kind === 'local' ? mediaUrl : null;
  const known = knownMediaAddress(cacheKeyFor(mediaUrl, category, false));
  return known ?? (await fetchAndCache(mediaUrl, category)).url;
}
