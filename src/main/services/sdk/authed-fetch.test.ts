import { captureLog } from '@main/testing/captured-log';
import { afterAll, afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { sdkAuthService } from './auth/sdk-auth-service';
import { authedFetchV1, authedFetchV2 } from './authed-fetch';
import { mainSdkService } from './main-sdk-service';

const log = captureLog();
const server = vi.fn<(url: string, init: RequestInit) => Promise<Response>>();
const refresh = vi.spyOn(sdkAuthService, 'refreshToken');

const answer = (status: number, body: unknown = {}, headers = {}) =>
  new Response([204, 205].includes(status) ? null : JSON.stringify(body), { status, headers });

const sentTokens = () =>
  server.mock.calls.map(([, init]) => new Headers(init.headers).get('Authorization'));

beforeEach(() => {
  vi.stubGlobal('fetch', server);
  mainSdkService.setUserId('user');
  mainSdkService.setCompanyId('company');
  mainSdkService.setUserRoles(['trainer', 'owner']);
  mainSdkService.setAuthToken('old');
  refresh.mockImplementation(async () => {
    mainSdkService.setAuthToken('new');
    return true;
  });
});

afterEach(() => {
  mainSdkService.clear();
  vi.unstubAllGlobals();
  vi.resetAllMocks();
});

afterAll(log.release);

it('calls the API version that it is named after', async () => {
  server.mockImplementation(async () => answer(200, { items: [] }));
  expect(await authedFetchV1('/food', { method: 'POST', body: '{}' })).toEqual({ items: [] });
  await authedFetchV2('/staff/food');
  const [[first, init], [second]] = server.mock.calls as [[string, RequestInit], [string]];
  expect(first).toMatch(/\/api\/v1\/food$/);
  expect(second).toMatch(/\/api\/v2\/staff\/food$/);
  expect(Object.fromEntries(new Headers(init.headers))).toEqual({
    authorization: 'Bearer old',
    'content-type': 'application/json',
  });
});

it('sends nothing without a session, or once the caller has given up', async () => {
  await expect(
    authedFetchV1('/a', { signal: AbortSignal.abort(new Error('gone')) }),
  ).rejects.toThrow('gone');
  mainSdkService.setAuthToken(null);
  await expect(authedFetchV1('/a')).rejects.toThrow('Not authenticated');
  expect(server).not.toHaveBeenCalled();
});

it("parses a special response with the caller's reader, and skips an empty one", async () => {
  for (const status of [200, 204, 205]) server.mockResolvedValueOnce(answer(status, 'text'));
  const readResponse = (response: Response) => response.text();
  expect(await authedFetchV1('/a', {}, { readResponse })).toBe('"text"');
  expect(await authedFetchV1('/a', {}, { readResponse })).toBeUndefined();
  expect(await authedFetchV1('/a')).toBeUndefined();
});

describe('a refusal', () => {
  it('is repeated once with a fresh token when the token was refused', async () => {
    server.mockResolvedValueOnce(answer(401)).mockResolvedValueOnce(answer(200, { ok: true }));
    expect(await authedFetchV1('/a')).toEqual({ ok: true });
    expect(sentTokens()).toEqual(['Bearer old', 'Bearer new']);
  });

  it.each([
    ['403', () => answer(403), {}],
    ['500', () => answer(500), {}],
    ['401 of a request whose stream is spent', () => answer(401), { body: new ReadableStream() }],
  ])('is final for a %s', async (_case, refused, init) => {
    server.mockImplementation(async () => refused());
    await expect(authedFetchV1('/a', { method: 'POST', ...init })).rejects.toThrow();
    expect(server).toHaveBeenCalledTimes(1);
    expect(refresh).not.toHaveBeenCalled();
  });

  it('passes the 401 on when the refresh fails', async () => {
    server.mockResolvedValueOnce(answer(401, { message: 'expired' }));
    refresh.mockResolvedValue(false);
    await expect(authedFetchV1('/a')).rejects.toMatchObject({ status: 401, message: 'expired' });
  });

  it("carries the server's message and retry delay", async () => {
    const error = { code: 'LIMIT', message: 'Slow down', details: { left: 0 } };
    server.mockResolvedValueOnce(answer(429, { error }, { 'Retry-After': '2' }));
    await expect(authedFetchV1('/a')).rejects.toMatchObject({
      ...error,
      status: 429,
      retryAfterMs: 2000,
    });
  });
});

describe('a change of account', () => {
  const changed = { status: 409, code: 'AUTH_CONTEXT_CHANGED' };

  it.each([
    ['the server had answered well', () => answer(200, { secret: 1 })],
    ['the server had refused', () => answer(401)],
  ])('ends the call although %s', async (_case, answered) => {
    server.mockImplementation(async () => {
      mainSdkService.setCompanyId('other');
      return answered();
    });
    await expect(authedFetchV1('/a')).rejects.toMatchObject(changed);
    expect(refresh).not.toHaveBeenCalled();
  });

  it('outranks a lost connection', async () => {
    server.mockImplementation(async () => {
      mainSdkService.setUserId('other');
      throw new TypeError('fetch failed');
    });
    await expect(authedFetchV1('/a')).rejects.toMatchObject(changed);
  });

  it('is not detected when only the order of the roles differs', async () => {
    server.mockImplementation(async () => {
      mainSdkService.setUserRoles(['owner', 'trainer']);
      return answer(200, { ok: true });
    });
    expect(await authedFetchV1('/a')).toEqual({ ok: true });
  });
});

it('ends a request that takes too long', async () => {
  server.mockImplementation(
    (_url, { signal }) =>
      new Promise((_resolve, reject) => {
        signal?.addEventListener('abort', () => reject(signal.reason));
      }),
  );
  await expect(authedFetchV1('/a', {}, { timeoutMs: 5 })).rejects.toThrow('timed out');
});

it.each([
  [true, '1234'],
  [false, 'timed out'],
])('lets a slow file arrive if only silence is limited: %s', async (limitsSilence, outcome) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const pieces = [...'1234'];
  const body = new ReadableStream({
    async pull(stream) {
      await new Promise((resolve) => setTimeout(resolve, 20_000));
      stream.enqueue(Buffer.from(pieces.shift() ?? ''));
      if (pieces.length === 0) stream.close();
    },
  });
  server.mockResolvedValue(new Response(body));
  const readResponse = (response: Response) => response.text();
  const file = authedFetchV1('/a', {}, { readResponse, limitsSilence }).catch(String);
  await vi.advanceTimersByTimeAsync(100_000);
  vi.useRealTimers();
  expect(await file).toContain(outcome);
});
