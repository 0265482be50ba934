/*
 * Checks how a failed response becomes an error: which of several message and code fields wins,
 * what replaces them when they are missing, and that status and delay survive an unreadable body.
 */
import { describe, expect, it } from 'vitest';
import { syncHttpError } from './sync-http-error';
import { jsonResponse } from './testing/recorded-server';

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
    const error = await syncHttpError(jsonResponse(body, 500), '[t] ', 'Push failed');
    // Spreading copies only enumerable properties, and an error's message isn't one, so it is
    // added by hand.
    expect({ ...error, message: error.message }).toEqual({
      name: 'SyncHttpError',
      status: 500,
      ...expected,
    });
  });

  it('without a readable body still reports the status and the retry delay', async () => {
    // The header counts in seconds, the error in milliseconds: 2 becomes 2000.
    const response = new Response('<html>', { status: 503, headers: { 'Retry-After': '2' } });
    expect(await syncHttpError(response, '', 'Sync failed (status 503)')).toMatchObject({
      message: 'Sync failed (status 503)',
      status: 503,
      retryAfterMs: 2000,
    });
  });
});
