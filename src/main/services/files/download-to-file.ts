import { open } from 'node:fs/promises';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { refusePage } from '../foreign-page';
import { MediaError } from './media-error';
import { isOnServer, validateMediaUrl } from './media-url';

const STALL_TIMEOUT_MS = 30_000;
const MAX_REDIRECTS = 5;
const REDIRECTS = [301, 302, 303, 307, 308];

export interface DownloadOptions {
  readonly apiBaseUrl: string;
  /** Sent to the server's own origin only. */
  readonly token?: string;
  /** Throws for an address that may not be requested; every redirect is checked too. */
  readonly checkAddress?: typeof validateMediaUrl;
  readonly onProgress?: (loaded: number, total: number | null) => void;
  readonly stallTimeoutMs?: number;
  /** For what nobody has asked to keep: a body without an end would fill the disk. */
  readonly maxBytes?: number;
}

/**
 * Streams an address into a file, which the caller deletes after a failure. A stall ends a
 * download, but never its duration: a large video may take long over a slow link.
 */
export async function downloadToFile(
  address: string,
  path: string,
  options: DownloadOptions,
): Promise<void> {
  const { maxBytes = Number.POSITIVE_INFINITY } = options;
  const request = new AbortController();
  const stall = setTimeout(
    () => request.abort(new Error('Request timeout (no data received)')),
    options.stallTimeoutMs ?? STALL_TIMEOUT_MS,
  );
  try {
    const response = await followRedirects(address, options, (url, headers) => {
      stall.refresh();
      return fetch(url, { headers, redirect: 'manual', signal: request.signal }).then(refusePage);
    });
    if (response.status !== 200) {
      throw new MediaError(`HTTP ${response.status}: Failed to fetch media`, response.status);
    }
    const total = Number(response.headers.get('Content-Length')) || null;
    const file = await open(path, 'wx', 0o600);
    try {
      let loaded = 0;
      for await (const chunk of chunksOf(response, request.signal)) {
        loaded += chunk.length;
        if (loaded > maxBytes) throw new MediaError('The file is too large', 413);
        await file.appendFile(chunk);
        stall.refresh();
        options.onProgress?.(loaded, total);
      }
    } finally {
      await file.close();
    }
  } finally {
    clearTimeout(stall);
    request.abort();
  }
}

async function* chunksOf({ body }: Response, signal: AbortSignal): AsyncGenerator<Uint8Array> {
  try {
    if (body) yield* body;
  } catch (cause) {
    throw signal.aborted ? signal.reason : new Error('Download aborted', { cause });
  }
}

/** By hand, because every hop must pass the address check and the token must not travel along. */
async function followRedirects(
  address: string,
  { apiBaseUrl, token, checkAddress = validateMediaUrl }: DownloadOptions,
  get: (url: URL, headers: Record<string, string>) => Promise<Response>,
): Promise<Response> {
  let url = checkAddress(address, apiBaseUrl);
  let bearer = token;
  for (let redirects = 0; ; redirects += 1) {
    if (!isOnServer(url, apiBaseUrl)) bearer = undefined;
    const response = await get(url, {
      'User-Agent': `${BRAND_CONFIG.appName} Desktop`,
      ...(bearer && { Authorization: `Bearer ${bearer}` }),
    });
    if (response.status === 401 && !bearer) {
      // Callers would take a 401 for an expired token, and this host was sent none.
      throw new MediaError('HTTP 401: Failed to fetch media', 403);
    }
    if (!REDIRECTS.includes(response.status)) return response;
    await response.body?.cancel();
    const location = response.headers.get('Location');
    if (!location || redirects === MAX_REDIRECTS) {
      throw new Error('Invalid or excessive media redirects');
    }
    const next = new URL(location, url);
    if (url.protocol === 'https:' && next.protocol !== 'https:') {
      throw new Error('Insecure media redirect');
    }
    url = checkAddress(next.href, apiBaseUrl);
  }
}
