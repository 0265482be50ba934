/*
 * Checks when the flag service asks the server again, and that cached flags stay with the user
 * they were fetched for.
 */
import { expect, it, vi } from 'vitest';
import { FeatureFlagsService } from './feature-flags-service';

vi.mock('../../logger');

/**
 * The service reads `session` at each call, so a test changes the user by assigning `userId`.
 */
function serviceFor(flags: object) {
  const session = { userId: 'anna' };
  const request = vi.fn(async (): Promise<unknown> => flags);
  return { session, request, service: new FeatureFlagsService(() => session.userId, request) };
}

// An empty answer never counts as fresh, so the second query asks again: 2 requests instead of 1.
it.each([
  [{ a: true }, 1],
  [{}, 2],
])('two queries of %j cost %i requests, and a forced one another', async (flags, requests) => {
  const { service, request } = serviceFor(flags);
  await service.fetchFlags();
  await service.fetchFlags();
  expect(request).toHaveBeenCalledTimes(requests);
  await service.fetchFlags(true);
  expect(request).toHaveBeenCalledTimes(requests + 1);
});

it('keeps the flags while offline, but never for another user', async () => {
  const { service, request, session } = serviceFor({ a: true, b: 'true' });
  await service.fetchFlags();
  request.mockRejectedValue(new Error('offline'));
  // The string 'true' is not the boolean, so `b` is off.
  expect(await service.fetchFlags(true)).toEqual({ a: true, b: false });
  session.userId = 'ben';
  expect(service.isEnabled('a')).toBe(false);
  expect(await service.fetchFlags()).toEqual({});
});

it('drops a response that arrives after a change of user', async () => {
  const { service, session } = serviceFor({ a: true });
  const fetching = service.fetchFlags();
  // The request has already started for 'anna' at this point, and its answer comes in under 'ben'.
  session.userId = 'ben';
  expect(await fetching).toEqual({});
  expect(service.getAll()).toEqual({});
});
