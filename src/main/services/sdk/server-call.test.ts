import { isConnectionLifecycleError } from '@shared/sdk/transport-noise';
import { expect, it, vi } from 'vitest';
import { callServer, jsonOf } from './server-call';

it('reads a character that arrives in two halves, after a byte order mark', async () => {
  const bytes = Buffer.from('\uFEFF{"name":"Jürgen"}');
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
  const pull = (stream: ReadableStreamDefaultController) => stream.enqueue(some);
  vi.stubGlobal('fetch', async () => new Response(new ReadableStream({ pull, cancel })));
  await expect(callServer('http://server/', {})).rejects.toThrow('too large');
  expect(cancel).toHaveBeenCalled();
  vi.unstubAllGlobals();
});

it('gives up on a server that accepts and never responds, as on a lost connection', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', (_: string, { signal }: { signal: AbortSignal }) => {
    return new Promise((_, reject) =>
      signal.addEventListener('abort', () => reject(signal.reason)),
    );
  });
  const failure = callServer('http://server/', {}).catch((error: Error) => error.message);
  vi.advanceTimersByTime(60_000);
  expect(isConnectionLifecycleError(await failure)).toBe(true);
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
