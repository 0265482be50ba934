/*
 * Runs the request and body-reading helpers against made-up responses and a stubbed global
 * `fetch`, with no network. The cases cover decoding across chunk borders, a body without end, a
 * server that stays silent, and a write that is repeated after hanging.
 */
import { isConnectionLifecycleError } from '@shared/sdk/transport-noise';
import { expect, it, vi } from 'vitest';
import { leftNoTrace } from './offline/server/failures';
import { repeatHungRequests } from './persistent-fetch';
import { callServer, jsonOf } from './server-call';

/**
 * Settles only when the caller aborts, and then rejects with the signal's own reason, so the test
 * sees the error that the time limit created.
 */
const neverAnswered: typeof fetch = (_url, init) =>
  new Promise((_resolve, reject) =>
    init?.signal?.addEventListener('abort', () => reject(init.signal?.reason)),
  );

it('reads a character that arrives in two halves, after a byte order mark', async () => {
  const bytes = Buffer.from('\uFEFF{"name":"Jürgen"}');
  // `ü` takes two bytes in UTF-8. The cut falls one past its first byte, so each chunk holds half
  // of it.
  const half = bytes.indexOf('ü') + 1;
  const body = new ReadableStream({
    start(stream) {
      stream.enqueue(bytes.subarray(0, half));
      stream.enqueue(bytes.subarray(half));
      stream.close();
    },
  });
  expect(await jsonOf(new Response(body))).toEqual({ name: 'Jürgen' });
});

it('ends a response that has no end', async () => {
  const cancel = vi.fn();
  const some = new Uint8Array(8 * 2 ** 20);
  // The stream is never closed, so only a limit on the size can end the read.
  const pull = (stream: ReadableStreamDefaultController) => stream.enqueue(some);
  vi.stubGlobal('fetch', async () => new Response(new ReadableStream({ pull, cancel })));
  await expect(callServer('http://server/', {})).rejects.toThrow('too large');
  expect(cancel).toHaveBeenCalled();
  vi.unstubAllGlobals();
});

it('gives up on a server that accepts and never responds, as on a lost connection', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', neverAnswered);
  const failure = callServer('http://server/', {}).catch((error: Error) => error.message);
  // Equals the default limit. `callServer` starts its timer before it returns, so this fires it.
  vi.advanceTimersByTime(60_000);
  expect(isConnectionLifecycleError(await failure)).toBe(true);
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it.each([
  ['fails', () => Promise.reject(Object.assign(new Error('fetch failed'), { code: 'ENOTFOUND' }))],
  ['is refused', async () => new Response(null, { status: 429 })],
])('takes a write for one that may have arrived when its repetition %s', async (_, repetition) => {
  vi.stubGlobal('fetch', vi.fn<typeof fetch>(repetition).mockImplementationOnce(neverAnswered));
  const failure = callServer('http://server/', { method: 'POST', isRepeatable: true }).catch(
    (error) => error,
  );
  repeatHungRequests({ isNewNetwork: true });
  // The first attempt may have reached the server, whatever became of the second. Were this true,
  // `sendOnce` would rethrow without looking for what the write has made.
  expect(leftNoTrace(await failure)).toBe(false);
  expect(isConnectionLifecycleError((await failure).message)).toBe(true);
  vi.unstubAllGlobals();
});
