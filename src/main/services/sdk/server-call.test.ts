import { isConnectionLifecycleError } from '@shared/sdk/transport-noise';
import { describe, expect, it, vi } from 'vitest';
import {
  callServer,
  jsonOf,
  parseRetryAfterMs,
  retryDelayWithServerFloor,
  serverRetryAfterMs,
  stableMutationId,
  syncHttpError,
} from './server-call';
import { answer } from './testing/recorded-server';

const NOW = Date.parse('2026-01-01T00:00:00Z');

describe('retry delays requested by the server', () => {
  it.each([
    ['120', 120_000, 120_000],
    [' 600 ', 600_000, 300_000],
    ['0', 0, null],
    ['1.5', null, null],
    ['-3', null, null],
    ['soon', null, null],
    ['Thu, 01 Jan 2026 00:00:30 GMT', 30_000, 30_000],
    ['Wed, 31 Dec 2025 00:00:00 GMT', 0, null],
  ])('%j', (header, parsed, honoured) => {
    expect(parseRetryAfterMs(header, NOW)).toBe(parsed);
    expect(serverRetryAfterMs(answer({}, 429, { 'retry-after': header }), NOW)).toBe(honoured);
  });

  it.each([
    [2000, 90_000, 90_000],
    [2000, 900_000, 300_000],
    [5000, 1000, 5000],
    [400_000, 1000, 400_000],
    [-1, null, 0],
    [Number.NaN, 1000, 1000],
  ])('a local wait of %d with a hint of %j lasts %d', (local, server, wait) => {
    expect(retryDelayWithServerFloor(local, server)).toBe(wait);
  });
});

describe('mutation ids', () => {
  const edit = { id: 'abc', updated_at: '2026-01-01T00:00:00Z' };

  it('stay the same for the same edit of a row', () => {
    expect(stableMutationId('client_notes', 'update', { ...edit, content: 'x' })).toBe(
      '9cd5bfab-e014-4a64-a22f-0fa93655dfca',
    );
  });

  it('are random for a row without a stamp', () => {
    const unstamped = { id: 'abc', updated_at: 5 };
    const first = stableMutationId('client_notes', 'update', unstamped);
    expect(first).toMatch(/^[0-9a-f-]{36}$/);
    expect(stableMutationId('client_notes', 'update', unstamped)).not.toBe(first);
  });
});

describe('a refused request', () => {
  it.each([
    [
      { error: { message: 'x', code: 'c2', details: { code: 'c1' } }, error_code: 'c3' },
      { message: '[t] x', code: 'c1' },
    ],
    [
      { error: { message: '', code: 'c2' }, message: 'y' },
      { message: '[t] y', code: 'c2' },
    ],
    [
      { error: 'text', error_code: 'c3' },
      { message: '[t] Push failed', code: 'c3' },
    ],
    [null, { message: '[t] Push failed' }],
  ])('%j', async (body, expected) => {
    const error = await syncHttpError(answer(body, 500), '[t] ', 'Push failed');
    expect({ ...error, message: error.message }).toEqual({
      name: 'SyncHttpError',
      status: 500,
      ...expected,
    });
  });

  it('without a readable body still reports the status and the retry delay', async () => {
    const response = new Response('<html>', { status: 503, headers: { 'Retry-After': '2' } });
    expect(await syncHttpError(response, '', 'Sync failed (status 503)')).toMatchObject({
      message: 'Sync failed (status 503)',
      status: 503,
      retryAfterMs: 2000,
    });
  });
});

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
