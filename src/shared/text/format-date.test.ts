/*
 * Checks date formatting and day keys under stubbed machine zones, so that the results don't
 * depend on where the tests run.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  followMachineZone,
  formatDateTime,
  formatter,
  resolve,
  todayLocalKey,
  utcDayKey,
} from './format-date';

describe('dates on a machine west of UTC', () => {
  beforeEach(() => {
    vi.stubEnv('TZ', 'America/Los_Angeles');
  });
  afterEach(() => {
    vi.unstubAllEnvs();
  });

  // Read in the machine's zone, midnight UTC would show as the afternoon of 4 March.
  it('a bare day keeps its day and begins at 00:00', () => {
    expect(formatDateTime('2024-03-05')).toBe('05.03.2024, 00:00');
  });

  it.each([null, '', '2026-02-30', '2026-13-01', 'week 12'])('%j gives the fallback', (value) => {
    expect(formatDateTime(value)).toBe('—');
    expect(formatDateTime(value, '')).toBe('');
  });

  it("the local and the UTC day differ late in the machine's evening", () => {
    const evening = new Date('2026-06-02T05:30:00Z');
    expect(todayLocalKey(evening)).toBe('2026-06-01');
    expect(utcDayKey(evening)).toBe('2026-06-02');
  });
});

// Formatters without a zone share one cache key, so without the second `followMachineZone` the
// Berlin formatter would still answer in New York.
it('follows the machine into another zone', () => {
  const at = '2026-12-21T23:30:00Z';
  vi.stubEnv('TZ', 'Europe/Berlin');
  followMachineZone();
  expect(formatDateTime(at)).toBe('22.12.2026, 00:30');
  vi.stubEnv('TZ', 'America/New_York');
  followMachineZone();
  expect(formatDateTime(at)).toBe('21.12.2026, 18:30');
  vi.unstubAllEnvs();
});

it('formats an instant in the zone asked for, with midnight as hour 0', () => {
  const at = resolve('2026-12-21T23:30:00Z', 'Europe/Berlin');
  expect(formatter('dateTime', at?.zone).format(at?.at)).toBe('22.12.2026, 00:30');
});

// `toBe` compares identity: the fallback formatter, built after `Intl` rejects the zone, must be
// cached under the unknown name too.
it('makes one formatter for an unknown zone', () => {
  expect(formatter('time', 'Nowhere/Land')).toBe(formatter('time', 'Nowhere/Land'));
});
