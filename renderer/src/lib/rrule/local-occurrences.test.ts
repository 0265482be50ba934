/*
 * Checks that a nominal day keeps its date when it is formatted or turned into a local day,
 * whatever the machine's zone, and that a label names the year only when it isn't the current one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import {
  dtstartFromDay as day,
  formatOccurrence,
  getUpcomingOccurrences,
  occurrenceToLocalDay,
  todayDtstart,
} from './rrule-utils';

afterEach(() => {
  vi.unstubAllEnvs();
});

// One zone lies east of UTC and one west, so a shift in either direction shows.
it.each(['Pacific/Auckland', 'America/Los_Angeles'])('a day keeps its date in %s', (zone) => {
  vi.stubEnv('TZ', zone);
  expect(formatOccurrence(day('2021-05-06'))).toBe('Do., 6. Mai 2021');
  expect(occurrenceToLocalDay(day('2026-05-06')).toString()).toMatch(/^Wed May 06 2026 00:00:00/);
  const now = new Date();
  expect(occurrenceToLocalDay(todayDtstart()).toDateString()).toBe(now.toDateString());
});

it('the dates of a yearly rule differ in their year', () => {
  // The clock is fixed in 2026, so the first birthday goes without its year.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 0, 1) });
  const birthdays = getUpcomingOccurrences('FREQ=YEARLY', day('1990-04-01'), todayDtstart(), 2);
  expect(birthdays.map((date) => formatOccurrence(date))).toEqual([
    'Mi., 1. Apr.',
    'Do., 1. Apr. 2027',
  ]);
  vi.useRealTimers();
});
