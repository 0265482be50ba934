export type MediaAddressKind = 'local' | 'remote' | 'refused';

const parse = (address: string, base?: string): URL | null =>
  URL.canParse(address, base) ? new URL(address, base) : null;

/** Read as the page would: blanks at the start don't count, and "\" is "/". */
const BEGINS_WITH_SLASH = /^[\0- ]*[/\\]/;

/**
 * Whether an element may load the address directly (`local`) or only the main process can fetch it
 * (`remote`; ids of media too). Other people write these texts: what would lead to a file share or
 * to a host of their choice is `refused`.
 */
export function mediaAddressKind(address: string): MediaAddressKind {
  const absolute = parse(address);
  if (!absolute && !BEGINS_WITH_SLASH.test(address)) return 'remote';
  const url = absolute ?? parse(address, 'file:///');
  if (!url) return 'refused';
  if (url.protocol === 'data:' || url.protocol === 'media-cache:') return 'local';
  if (url.protocol !== 'file:') return 'remote';
  return url.host || url.pathname.startsWith('//') ? 'refused' : 'local';
}

const SERVER_MEDIA =
  /\/api\/v[12]\/media\/([0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12})/i;

export interface CacheableMediaRef {
  /** To be fetched through the media cache. */
  hookInput?: string;
  /** An element may load it unchanged. */
  directSrc?: string;
}

/**
 * Splits the address of a picture. The server's own addresses ask for the user's sign-in, which no
 * element has: they become the id of their file.
 */
export function toCacheableMediaRef(src: string | null | undefined): CacheableMediaRef {
  if (!src) return {};
  const mediaId = SERVER_MEDIA.exec(src)?.[1];
  if (mediaId) return { hookInput: mediaId };
  const kind = mediaAddressKind(src);
  if (kind === 'refused') return {};
  return kind === 'local' ? { directSrc: src } : { hookInput: src };
}
