import { stat } from 'node:fs/promises';
import { isUuid } from '@shared/core/guards';
import type { MediaCategory } from '@shared/media/media-category';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';
import { sha256 } from '../sha256';
import { downloadToFile } from './download-to-file';
import { mediaCache } from './media-cache';
import { MediaError, refuseWithdrawnMedia } from './media-error';
import { cacheAddressOf } from './media-scheme';
import {
  hostnameOf,
  isCompanyMedium,
  playbackMediaId,
  serverMediaUrl,
  signedUrlRoute,
} from './media-url';
import { objectStorageConfig } from './object-storage';
import { type PlaybackResource, resolvePlaybackResource } from './playback-resource';
import { Slots } from './slots';
import { withMediaToken } from './with-media-token';

export interface MediaRequest {
  /** A media id or an address. */
  readonly source: string;
  readonly category: MediaCategory;
  readonly playback?: boolean | undefined;
  readonly forceRefresh?: boolean | undefined;
}

const fetchSlots = new Slots(8);
const storageHost = hostnameOf(objectStorageConfig.endpoint);

/** Brings a medium into the cache and returns the address under which pages can load it. */
export async function fetchMedia(account: CapturedIdentity, request: MediaRequest) {
  const { source, category } = request;
  refuseWithdrawnMedia(source);
  const isTrusted = category === 'team';
  if (!isTrusted && !isCompanyMedium(source, mainSdkService.getApiBaseUrl(), storageHost)) {
    throw new MediaError('This file lies outside the company', 403, 'FOREIGN_ADDRESS');
  }
  const key = await (request.playback ? playbackKey : plainKey)(account, request);
  return cacheAddressOf(key);
}

/** The category is part of the key because it decides how long the copy is kept. */
function keyOf({ userId }: CapturedIdentity, request: MediaRequest, variant?: string): string {
  const parts = [userId, request.category, variant, request.source];
  return sha256(JSON.stringify(parts));
}

const canReuse = (key: string, { forceRefresh }: MediaRequest): boolean =>
  !forceRefresh && mediaCache().getCachedFilePath(key) !== null;

/** The file that was fetched for a page, unless it is only a variant made for playback. */
export function cachedOriginal(account: CapturedIdentity, request: MediaRequest): string | null {
  const copies = [undefined, 'original', 'external'].map((kind) =>
    mediaCache().getCachedFilePath(keyOf(account, request, kind)),
  );
  return copies.find(Boolean) ?? null;
}

/** A video as it was transcoded for playback: better than none while its original can't be loaded. */
export const cachedTranscoding = (account: CapturedIdentity, request: MediaRequest) =>
  mediaCache().getCachedFilePath(keyOf(account, request, 'full'));

async function plainKey(account: CapturedIdentity, request: MediaRequest): Promise<string> {
  const key = keyOf(account, request);
  if (canReuse(key, request)) return key;
  const { source } = request;
  const url = isUuid(source) ? serverMediaUrl(source, mainSdkService.getApiBaseUrl()) : source;
  await fetchSlots.run(() => download(account, request, key, { url }));
  return key;
}

async function playbackKey(account: CapturedIdentity, request: MediaRequest): Promise<string> {
  const { source } = request;
  const apiBaseUrl = mainSdkService.getApiBaseUrl();
  // Only a cached original is worth asking the server about: it may have been transcoded since.
  const best = keyOf(account, request, playbackMediaId(source, apiBaseUrl) ? 'full' : 'external');
  if (canReuse(best, request)) return best;
  return fetchSlots.run(async () => {
    let resource: PlaybackResource;
    try {
      resource = await withMediaToken(account, (token) =>
        resolvePlaybackResource(source, apiBaseUrl, token),
      );
    } catch (error) {
      const isRefusal = error instanceof MediaError && error.status < 500;
      const fallback = isRefusal ? null : mediaCache().getVerifiedPlaybackKey(source);
      if (fallback) return fallback;
      throw error;
    }
    const key = keyOf(account, request, resource.kind);
    if (!canReuse(key, request)) await download(account, request, key, resource);
    return key;
  });
}

function download(
  account: CapturedIdentity,
  { source, category }: MediaRequest,
  key: string,
  { url, kind, identity }: Pick<PlaybackResource, 'url'> & Partial<PlaybackResource>,
): Promise<string> {
  const cache = mediaCache();
  const apiBaseUrl = mainSdkService.getApiBaseUrl();
  const address = signedUrlRoute(url, apiBaseUrl, storageHost) ?? url;
  const options = { apiBaseUrl, maxBytes: cache.maxSizeBytes };
  return cache.withTemporaryFile(async (path) => {
    await withMediaToken(account, (token) => downloadToFile(address, path, { ...options, token }));
    // Once in the cache, it would be answered for as long as the cache keeps it.
    if ((await stat(path)).size === 0) throw new Error('The server sent an empty file');
    const playback = { playbackKind: kind, playbackIdentity: identity };
    return cache.cacheFile(key, path, source, category, playback);
  });
}
