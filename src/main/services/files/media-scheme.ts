/*
 * Turns cache keys into addresses that pages can load, and answers requests for them from the
 * cache folder. A request's key is checked first, then the file is inspected for size and type,
 * and finally a stream over the whole file or one range is returned. Refusals are plain-text
 * responses with a status, not exceptions.
 */
import { createReadStream } from 'node:fs';
import { open, stat } from 'node:fs/promises';
import type { SchemeHandler, SchemeResponse } from '../../platform/desktop';
import { healthCacheKeyAllowed } from '../persistence/health/media-guard';
import { parseByteRange } from './byte-range';
import type { FileCacheService } from './file-cache-service';
import { SNIFFED_BYTES, sniffMediaMimeType } from './sniff-media-type';

/**
 * `cacheKeyOf` spells this name out in its pattern, so the two must change together.
 */
export const MEDIA_SCHEME = 'media-cache';

export const cacheAddressOf = (key: string): string => `${MEDIA_SCHEME}://${key}`;

/** The host part of a `media-cache` address; pages may append anything after it. */
export const cacheKeyOf = (address: string): string =>
  /^media-cache:\/\/([^/?#]*)/.exec(address)?.[1] ?? '';

const refusal = (status: number, text: string): SchemeResponse => ({
  status,
  headers: { 'Content-Type': 'text/plain', 'Cache-Control': 'no-cache' },
  body: Buffer.from(text),
});

/** Serves cached files by key, whole or by byte range, without consulting the index. */
export const mediaSchemeHandler =
  (cache: Pick<FileCacheService, 'getCacheFilePath'>): SchemeHandler =>
  async ({ url, headers }) => {
    const key = cacheKeyOf(url);
    if (!healthCacheKeyAllowed(key)) return refusal(403, 'Not available');
    // Hexadecimal digits leave no room for dots or separators, so a key can name neither a parent
    // folder nor the index file.
    if (!/^[0-9a-f]+$/i.test(key)) return refusal(400, 'Invalid cache key');
    const file = await inspect(cache.getCacheFilePath(key)).catch(() => null);
    // A consent may have been withdrawn while we waited for the disk.
    if (!healthCacheKeyAllowed(key)) return refusal(403, 'Not available');
    // `Headers` ignores case, so `Range` and `range` are both found.
    return file ? serve(file, new Headers(headers).get('range')) : refusal(404, 'Not found');
  };

interface CachedFile {
  readonly path: string;
  readonly size: number;
  readonly type: string;
}

async function inspect(path: string): Promise<CachedFile | null> {
  const stats = await stat(path);
  if (!stats.isFile()) return null;
  const file = await open(path);
  try {
    // A short file fills only part of the buffer; cutting at `bytesRead` keeps the zero padding
    // out of the type check.
    const { buffer, bytesRead } = await file.read({ buffer: Buffer.alloc(SNIFFED_BYTES) });
    const type = sniffMediaMimeType(buffer.subarray(0, bytesRead)) ?? 'application/octet-stream';
    return { path, size: stats.size, type };
  } finally {
    await file.close();
  }
}

function serve({ path, size, type }: CachedFile, rangeHeader: string | null): SchemeResponse {
  // "no-cache" keeps a page from showing its own copy after a purge.
  const headers = { 'Content-Type': type, 'Accept-Ranges': 'bytes', 'Cache-Control': 'no-cache' };
  const range = parseByteRange(rangeHeader, size);
  if (range === 'unsatisfiable') {
    return { status: 416, headers: { ...headers, 'Content-Range': `bytes */${size}` }, body: null };
  }
  // Both ends are inclusive: 2 to 4 is 4 - 2 + 1 = 3 bytes. An empty file gives an end of -1 and a
  // length of 0, so it gets no stream.
  const { start, end } = range ?? { start: 0, end: size - 1 };
  return {
    status: range ? 206 : 200,
    headers: {
      ...headers,
      'Content-Length': String(end - start + 1),
      ...(range && { 'Content-Range': `bytes ${start}-${end}/${size}` }),
    },
    body: size === 0 ? null : createReadStream(path, { start, end }),
  };
}
