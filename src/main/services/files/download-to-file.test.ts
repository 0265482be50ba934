/*
 * Exercises the download with a stubbed fetch: chains of redirects, a body that stalls and one
 * that never ends. The redirect tests share a helper that records which token each request
 * carried. The last cases check which storage addresses are sent through the server for signing.
 */
import { statSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterEach, expect, it, vi } from 'vitest';
import { downloadToFile } from './download-to-file';
import { signedUrlRoute } from './media-url';

const SERVER = 'https://api.example';
const apiBaseUrl = `${SERVER}/api/v1`;

// The stubs are global and would otherwise reach the next test.
afterEach(() => vi.unstubAllGlobals());

/** Requests the first address; each redirects to the next. Returns the tokens that were sent. */
async function follow(first: string, ...locations: string[]) {
  const sent: (string | undefined)[] = [];
  vi.stubGlobal('fetch', async (_: URL, { headers }: { headers: Record<string, string> }) => {
    // The new length less one is the index of this request. The first request gets the first
    // redirect, and the one after the last gets the bytes.
    const location = locations[sent.push(headers.Authorization) - 1];
    return new Response('bytes', location ? { status: 302, headers: { location } } : {});
  });
  // Needs a new folder each time, as the download refuses to overwrite an existing file.
  await downloadToFile(first, join(temporaryFolder(), 'file'), { apiBaseUrl, token: 'T' });
  return sent;
}

it('drops the token for good once a redirect has left the server', async () => {
  const sent = await follow(
    `${SERVER}/a`,
    '/b',
    'https://storage.example/c',
    `${SERVER}/d`,
    '/e',
    '/f',
  );
  // The third request is the first to leave the server. The fourth is back on it, but still goes
  // without a token.
  expect(sent).toEqual(['Bearer T', 'Bearer T', ...Array(4).fill(undefined)]);
});

// In the first case five redirects are followed and the sixth is refused. The second fails for
// stepping down from HTTPS, before its address is checked, and so has its own message.
it.each([
  [[SERVER, ...Array(6).fill('/next')], 'Invalid or excessive media redirects'],
  [[SERVER, 'http://api.example/plain'], 'Insecure media redirect'],
  [[SERVER, 'https://user@storage.example/'], 'Media URL must use HTTPS'],
  [['http://localhost/a'], 'Media URL must use HTTPS'],
  [['file:///etc/passwd'], 'Media URL must use HTTPS'],
])('refuses %j', async ([first = '', ...locations], message) => {
  await expect(follow(first, ...locations)).rejects.toThrow(message);
});

it('gives up on a body that stalls', async () => {
  // A real fetch fails its body when the signal aborts. The stub has to do so itself, or the read
  // would wait forever after the first byte.
  vi.stubGlobal('fetch', async (_: URL, { signal }: { signal: AbortSignal }) => {
    const body = new ReadableStream({
      start(stream) {
        stream.enqueue(new Uint8Array(1));
        signal.addEventListener('abort', () => stream.error(signal.reason));
      },
    });
    return new Response(body);
  });
  await expect(
    downloadToFile(SERVER, join(temporaryFolder(), 'file'), { apiBaseUrl, stallTimeoutMs: 20 }),
  ).rejects.toThrow('Request timeout (no data received)');
});

it('ends a download for the cache that outgrows it', async () => {
  const endless = {
    pull: (stream: ReadableStreamDefaultController) => stream.enqueue(new Uint8Array(1000)),
  };
  vi.stubGlobal('fetch', async () => new Response(new ReadableStream(endless)));
  const path = join(temporaryFolder(), 'file');
  const download = downloadToFile(SERVER, path, { apiBaseUrl, maxBytes: 2500 });
  await expect(download).rejects.toThrow('too large');
  // The third chunk would make 3000 bytes and is refused before it is written, so two remain.
  // Deleting the file is left to the caller.
  expect(statSync(path).size).toBe(2000);
});

// The last host merely ends in the same letters, without a dot before them, and doesn't count as a
// part of the storage domain.
it.each([
  ['https://bucket.storage.example/a', true],
  ['https://storage.example/a?x-amz-signature=1', false],
  ['https://evilstorage.example/a', false],
])('has the server sign %s: %s', (address, isRouted) => {
  expect(signedUrlRoute(address, apiBaseUrl, 'storage.example')).toBe(
    isRouted ? `${apiBaseUrl}/media/signed?url=${encodeURIComponent(address)}` : null,
  );
});
