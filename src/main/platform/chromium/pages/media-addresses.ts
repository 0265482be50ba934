/**
 * Cached media has one address for pages, `media-cache://<key>`. The browser knows that scheme only
 * by name: it requests a picture there, but gives up on a video after its first piece. So every
 * such request is redirected to a twin on an origin that exists only here.
 */
export const MEDIA_SCHEME = 'media-cache:';
const TWIN_ORIGIN = 'https://media-cache.localhost';

/** Both forms, as a content security policy names them. */
export const MEDIA_SOURCES = `${MEDIA_SCHEME} ${TWIN_ORIGIN}`;

/** The prefix before the key, in both forms. */
export const MEDIA_PREFIXES = [`${MEDIA_SCHEME}//`, `${TWIN_ORIGIN}/`] as const;

/** Patterns of the requests that are served here. */
export const MEDIA_REQUESTS = [`${MEDIA_SCHEME}*`, `${TWIN_ORIGIN}/*`] as const;

/** `media-cache://<key>` for an address of the twin, else null. */
export function mediaAddress(twin: string): string | null {
  return twin.startsWith(`${TWIN_ORIGIN}/`)
    ? `${MEDIA_SCHEME}//${twin.slice(TWIN_ORIGIN.length + 1)}`
    : null;
}

/** Where a request for `media-cache://<key>` is redirected to, else null. */
export function mediaTwin(address: string): string | null {
  return address.startsWith(`${MEDIA_SCHEME}//`)
    ? `${TWIN_ORIGIN}/${address.slice(MEDIA_SCHEME.length + 2)}`
    : null;
}

const LARGEST_PIECE = 2 * 1024 * 1024;

/** An open or long byte range is served in chunks; the player requests the next one. */
export function limitRange(range: string): string {
  const [, start, end] = /^bytes=(\d+)-(\d*)$/.exec(range.trim()) ?? [];
  if (start === undefined) return range;
  const last = Number(start) + LARGEST_PIECE - 1;
  return `bytes=${start}-${end && Number(end) < last ? end : last}`;
}
