/*
 * Checks how the address is read from the environment, and how values are put into a path's
 * placeholders, partly by what a URL parser makes of the result.
 */
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { resolveEndpoint } from './server-address';

describe("the server's address", () => {
  afterEach(() => vi.unstubAllEnvs());

  it.each([
    ['http://127.0.0.1:4000/', 'http://127.0.0.1:4000'],
    ['', expect.stringMatching(/^https:\/\/[^/]+$/)],
  ])('%j in the environment gives %s', async (value, address) => {
    vi.stubEnv('QUORVANDEL_API_URL', value);
    // The address is computed once, on import, so the module must be loaded anew to see the
    // variable.
    vi.resetModules();
    const { API_BASE_URL } = await import('./server-address');
    expect(API_BASE_URL).toEqual(address);
  });
});

it('fills every placeholder that has a value, literally', () => {
  const swap = ApiEndpoints.workoutSessionExerciseSwap;
  // In a replacement string, `$&` would insert the matched placeholder.
  expect(resolveEndpoint(swap, { session_id: 's$&1', exercise_id: 'e1' })).toBe(
    '/api/v2/workout-sessions/s$&1/exercises/e1/swap',
  );
  expect(resolveEndpoint(swap, { session_id: 's1' })).toContain('/:exercise_id/');
});

it.each([
  ['../../me', '..%2F..%2Fme'],
  ['a\\b?c#d', 'a%5Cb%3Fc%23d'],
  ['a b\t\n\u0000', 'a%20b%09%0A%00'],
  ['.', '%252E'],
  ['..', '%252E%252E'],
  ['%2e.', '%252E%252E'],
  ['already%20encoded', 'already%20encoded'],
  [':id_kind', ':id_kind'],
])('keeps the value %j inside its own segment', (id, segment) => {
  // For '..' the path holds `%252E%252E`, which the parser doesn't take for dots. ':id_kind' stays
  // as it is because a filled-in value isn't searched for placeholders again.
  const path = resolveEndpoint({ path: '/rows/:id/:id_kind' }, { id, id_kind: 'photo' });
  expect(new URL(path, 'https://server').pathname).toBe(`/rows/${segment}/photo`);
});
