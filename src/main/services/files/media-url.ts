import { isUuid } from '@shared/core/guards';
import { VIDEO_STILLS } from '@shared/media/video-first-frame';
import { MediaError } from './media-error';

const LOOPBACK = ['localhost', '127.0.0.1', '[::1]'];

const parse = (address: string): URL | null => (URL.canParse(address) ? new URL(address) : null);

export const hostnameOf = (address: string): string => parse(address)?.hostname ?? '';

export const isOnServer = (url: URL, apiBaseUrl: string): boolean =>
  url.origin === parse(apiBaseUrl)?.origin;

/** Throws unless the address is HTTPS, or that of a server on this machine. */
export function validateMediaUrl(address: string, apiBaseUrl: string): URL {
  const url = parse(address);
  if (url && !url.username && !url.password) {
    if (url.protocol === 'https:') return url;
    if (isOnServer(url, apiBaseUrl) && LOOPBACK.includes(url.hostname)) return url;
  }
  throw new MediaError('Media URL must use HTTPS', 403);
}

const isInStorage = (address: string, storageHost: string): boolean =>
  storageHost !== '' && `.${hostnameOf(address)}`.endsWith(`.${storageHost}`);

/**
 * Whether a medium may be fetched although nobody has asked for it. Clients and strangers write
 * addresses too: a host of theirs would learn who reads them, and when.
 */
export function isCompanyMedium(source: string, apiBaseUrl: string, storageHost: string): boolean {
  const url = parse(source);
  if (!url) return isUuid(source);
  return (
    isOnServer(url, apiBaseUrl) ||
    isInStorage(source, storageHost) ||
    source.startsWith(VIDEO_STILLS)
  );
}

/** The server route that signs an unsigned object-storage address; null for any other address. */
export function signedUrlRoute(
  address: string,
  apiBaseUrl: string,
  storageHost: string,
): string | null {
  if (!apiBaseUrl || /[?&]X-Amz-Signature=/i.test(address)) return null;
  if (!isInStorage(address, storageHost)) return null;
  return `${apiBaseUrl}/media/signed?url=${encodeURIComponent(address)}`;
}

export const serverMediaUrl = (mediaId: string, apiBaseUrl: string): string =>
  `${apiBaseUrl}/media/${encodeURIComponent(mediaId)}`;

/** The id of a source that is one, or that is the server's own address of one. */
export function playbackMediaId(source: string, apiBaseUrl: string): string | null {
  if (!apiBaseUrl) return null;
  if (isUuid(source)) return source;
  const url = parse(source);
  if (!url || !isOnServer(url, apiBaseUrl)) return null;
  const id = /\/api\/v[12]\/media\/([^/]+)$/.exec(url.pathname)?.[1];
  return isUuid(id) ? id : null;
}
