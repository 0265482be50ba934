/*
 * Calls the scheme handler directly on files in a temporary folder and checks status, headers and
 * body. The handler needs only a way from key to path, so a plain object stands in for the cache.
 * The tables cover byte ranges, types detected from content, and keys that must be refused.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it } from 'vitest';
import { mediaSchemeHandler } from './media-scheme';

const folder = temporaryFolder();
const handle = mediaSchemeHandler({ getCacheFilePath: (key) => join(folder, key) });

async function serve(content: string, range?: string) {
  // In latin1 each character becomes one byte; UTF-8 would turn `\x89` into two and spoil the PNG
  // signature.
  writeFileSync(join(folder, 'ab12'), content, 'latin1');
  // The slash, query and fragment must all be ignored, leaving the key `ab12`.
  const request = { url: 'media-cache://ab12/?a#t=1', headers: { Range: range ?? '' } };
  const { status, headers, body } = await handle(request);
  return { status, headers, body: body && !(body instanceof Uint8Array) ? await text(body) : '' };
}

it.each([
  [undefined, 200, undefined, '0123456789'],
  ['bytes=0-', 206, 'bytes 0-9/10', '0123456789'],
  ['bytes=2-4', 206, 'bytes 2-4/10', '234'],
  ['bytes=8-99', 206, 'bytes 8-9/10', '89'],
  ['bytes=-3', 206, 'bytes 7-9/10', '789'],
  ['bytes=-20', 206, 'bytes 0-9/10', '0123456789'],
  ['bytes=10-', 416, 'bytes */10', ''],
  ['bytes=-0', 416, 'bytes */10', ''],
  ['bytes=5-2', 200, undefined, '0123456789'],
  ['bytes=0-1,3-4', 200, undefined, '0123456789'],
])('serves the range %s with %i', async (range, ...expected) => {
  const { status, headers, body } = await serve('0123456789', range);
  expect([status, headers['Content-Range'], body]).toEqual(expected);
  // A 416 carries no length, which counts as 0 and matches its empty body.
  expect(Number(headers['Content-Length'] ?? 0)).toBe(body.length);
});

it.each([
  ['\0\0\0\x14ftypqt  ', 'video/quicktime'],
  ['\0\0\0\x14ftypisom', 'video/mp4'],
  ['\x89PNG\r\n', 'image/png'],
  ['RIFF\0\0\0\0WEBP', 'image/webp'],
  ['RIFF', 'audio/wav'],
  ['<svg onload="">', 'application/octet-stream'],
  ['', 'application/octet-stream'],
])('takes the type of %j from its bytes', async (content, type) => {
  expect(await serve(content)).toMatchObject({ status: 200, headers: { 'Content-Type': type } });
});

// The first two contain characters that aren't hexadecimal; `ffff` is well formed but has no file.
it.each([
  ['cache-index.json', 400],
  ['..', 400],
  ['ffff', 404],
])('refuses the key %s with %i', async (key, status) => {
  expect(await handle({ url: `media-cache://${key}`, headers: {} })).toMatchObject({ status });
});
