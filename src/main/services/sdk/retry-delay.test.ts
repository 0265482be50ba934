/*
 * Checks in tables of numbers how a Retry-After header becomes a wait and how that combines with a
 * local one.
 */
import { describe, expect, it } from 'vitest';
import { parseRetryAfterMs, retryDelayWithServerFloor, serverRetryAfterMs } from './retry-delay';
import { jsonResponse } from './testing/recorded-server';

const NOW = Date.parse('2026-01-01T00:00:00Z');

describe('retry delays requested by the server', () => {
  // The last column is the capped wait: 600 seconds become 300_000 ms, and a parsed 0 becomes
  // null, meaning no hint.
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
    expect(serverRetryAfterMs(jsonResponse({}, 429, { 'retry-after': header }), NOW)).toBe(
      honoured,
    );
  });

  // Only the server's part is capped, so a local 400_000 stays; negative numbers and NaN count as
  // 0.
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
