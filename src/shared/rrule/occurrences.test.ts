/*
 * Pins which days and times a recurrence rule yields, from fixed examples to random rules that are
 * compared with the `rrule` library. Days are midnights in UTC throughout, so most expectations
 * are compared as day keys. The queries take the rule's text, then the anchor that the series
 * counts from, then the days asked for; `getNextOccurrences` takes a single day for both. Other
 * cases cover the machine's time zone, malformed rules, invalid dates and the clock times attached
 * to a day.
 */
import fc from 'fast-check';
import { RRule, rrulestr } from 'rrule';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { parseScheduledTime } from '../days/time-of-day';
import { dtstartFromDay, nominalDayKey, occurrenceWeekday } from './nominal-day';
import {
  getNextOccurrences,
  getOccurrencesBetween,
  getUpcomingOccurrences,
  nextOccurrence,
  occurrencesInMonth,
  occurrencesInWeek,
  occurrencesOnDay,
  occursOnDate,
  previousOccurrence,
} from './occurrences';
import { DAY_NAMES } from './rule-state';
import { expandScheduledOccurrences } from './scheduled-occurrences';

const day = dtstartFromDay;
const keys = (occurrences: readonly Date[]) => occurrences.map(nominalDayKey);

describe('rules that people rely on', () => {
  // Days that a month lacks are skipped, not moved to its end: monthly from 31 January goes on to
  // 31 March. With an interval of two weeks from Wednesday 6 May, that week's Monday is already
  // past, so Friday the 8th comes first, the next week is left out, and Monday the 18th follows.
  // BYSETPOS=2 picks the second weekday of a month: May 2026 begins on a Friday, so it is Monday
  // the 4th.
  it.each([
    ['FREQ=DAILY;INTERVAL=3', '2026-02-26', '2026-02-26 2026-03-01 2026-03-04'],
    ['FREQ=WEEKLY;INTERVAL=2;BYDAY=MO,FR', '2026-05-06', '2026-05-08 2026-05-18 2026-05-22'],
    ['FREQ=WEEKLY', '2026-05-06', '2026-05-06 2026-05-13 2026-05-20'],
    ['FREQ=MONTHLY', '2026-01-31', '2026-01-31 2026-03-31 2026-05-31'],
    ['FREQ=MONTHLY;BYMONTHDAY=-1', '2027-12-31', '2027-12-31 2028-01-31 2028-02-29'],
    ['FREQ=MONTHLY;BYDAY=1TU', '2026-05-06', '2026-06-02 2026-07-07 2026-08-04'],
    ['FREQ=MONTHLY;BYDAY=-1FR', '2026-05-01', '2026-05-29 2026-06-26 2026-07-31'],
    [
      'FREQ=MONTHLY;BYDAY=MO,TU,WE,TH,FR;BYSETPOS=2',
      '2026-05-01',
      '2026-05-04 2026-06-02 2026-07-02',
    ],
    ['FREQ=YEARLY', '2024-02-29', '2024-02-29 2028-02-29 2032-02-29'],
    ['FREQ=YEARLY;BYMONTH=3,11;BYDAY=-1SU', '2026-01-01', '2026-03-29 2026-11-29 2027-03-28'],
    ['FREQ=YEARLY;BYDAY=-1MO', '2026-01-01', '2026-12-28 2027-12-27 2028-12-25'],
    ['FREQ=DAILY;COUNT=2', '2026-05-01', '2026-05-01 2026-05-02'],
    ['FREQ=DAILY;UNTIL=20260502', '2026-05-01', '2026-05-01 2026-05-02'],
  ])('%s from %s', (text, from, expected) => {
    expect(keys(getNextOccurrences(text, day(from), 3)).join(' ')).toBe(expected);
  });

  // May uses up 31 of the 33 occurrences, which leaves 1 and 2 June; with 31 none is left. The
  // fortnights run 1, 15 and 29 May, so the first one in June is the 12th.
  it('COUNT, UNTIL and INTERVAL count from the anchor, not from the days asked for', () => {
    const anchor = day('2026-05-01');
    const june = [day('2026-06-01'), day('2026-06-30')] as const;
    expect(getOccurrencesBetween('FREQ=DAILY;COUNT=33', anchor, ...june)).toHaveLength(2);
    expect(getOccurrencesBetween('FREQ=DAILY;COUNT=31', anchor, ...june)).toHaveLength(0);
    expect(keys(getUpcomingOccurrences('FREQ=WEEKLY;INTERVAL=2', anchor, june[0], 2))).toEqual([
      '2026-06-12',
      '2026-06-26',
    ]);
  });

  // The two directions differ at the instant itself: `previousOccurrence` may return it,
  // `nextOccurrence` only what is later. `getOccurrencesBetween` includes its end.
  it('knows what comes before and after an instant, and what falls on it', () => {
    const ask = ['FREQ=WEEKLY;BYDAY=MO', day('2026-05-04')] as const;
    const monday = day('2026-05-11');
    expect(previousOccurrence(...ask, monday)).toEqual(monday);
    expect(nextOccurrence(...ask, monday)).toEqual(day('2026-05-18'));
    expect(previousOccurrence(...ask, day('2026-05-03'))).toBeNull();
    expect(getOccurrencesBetween(...ask, day('2026-05-05'), monday)).toEqual([monday]);
    expect(previousOccurrence('FREQ=DAILY;COUNT=3', ask[1], monday)).toEqual(day('2026-05-06'));
    expect(previousOccurrence('FREQ=DAILY;UNTIL=20260505', ask[1], monday)).toEqual(
      day('2026-05-05'),
    );
  });

  // 10 May 2026 is a Sunday. In a week that starts on Monday (0) it is the last day, so the first
  // occurrence is on the 4th; in one that starts on Sunday (6) it is the first day itself. May has
  // five Sundays and four Mondays, which at two hours each makes 18.
  it('finds the occurrences of a day, a week and a month', () => {
    const ask = ['FREQ=WEEKLY;BYDAY=SU,MO;BYHOUR=18,7', day('2026-05-01')] as const;
    expect(occurrencesOnDay(...ask, day('2026-05-03')).map((at) => at.getUTCHours())).toEqual([
      7, 18,
    ]);
    expect(occursOnDate(...ask, new Date('2026-05-03T23:59:00Z'))).toBe(true);
    expect(occursOnDate(...ask, day('2026-05-05'))).toBe(false);
    const week = (start: number) => keys(occurrencesInWeek(...ask, day('2026-05-10'), start));
    expect([week(0)[0], week(6)[0]]).toEqual(['2026-05-04', '2026-05-10']);
    expect(occurrencesInMonth(...ask, day('2026-05-31'))).toHaveLength(18);
  });
});

// One zone is east of UTC and one west, since a day taken from local time would shift in opposite
// directions.
describe.each(['Pacific/Auckland', 'America/Los_Angeles'])('on a machine in %s', (zone) => {
  beforeEach(() => {
    vi.stubEnv('TZ', zone);
  });
  afterEach(() => {
    vi.unstubAllEnvs();
  });

  it('every weekday stays the weekday that the rule names', () => {
    for (const [weekday, name] of DAY_NAMES.entries()) {
      const [first] = getNextOccurrences(`FREQ=WEEKLY;BYDAY=${name}`, day('2026-05-06'), 1);
      expect(first && occurrenceWeekday(first)).toBe(weekday);
      expect(first?.toISOString()).toMatch(/T00:00:00.000Z$/);
    }
  });
});

// The day written in a text counts, even though 23:30 at -05:00 is already 7 May in UTC.
// Unreadable input falls back to 1970-01-01 instead of throwing.
it.each([
  ['2026-05-06T23:30:00-05:00', '2026-05-06'],
  [new Date('2026-05-06T23:30:00Z'), '2026-05-06'],
  ['soon', '1970-01-01'],
  [null, '1970-01-01'],
])('the day of %s is %s', (value, key) => expect(nominalDayKey(day(value))).toBe(key));

describe('texts from elsewhere', () => {
  const anchor = day(null);
  const today = day('2026-05-06');

  // A negative INTERVAL or COUNT still yields occurrences, while an unreadable UNTIL yields none,
  // not an endless series. A daily rule without several hours has one occurrence in each period,
  // so BYSETPOS=2 finds nothing. 30 February is tried at each frequency because each steps through
  // periods of its own length.
  it.each([
    ['FREQ=DAILY;INTERVAL=-1', 3],
    ['FREQ=DAILY;INTERVAL=99999999999999', 0],
    ['FREQ=DAILY;UNTIL=garbage', 0],
    ['FREQ=DAILY;COUNT=-1', 3],
    ['FREQ=DAILY;COUNT=999999999999', 3],
    ['FREQ=DAILY;BYSETPOS=2', 0],
    ['FREQ=DAILY;BYMONTH=2;BYMONTHDAY=30', 0],
    ['FREQ=WEEKLY;BYMONTH=2;BYMONTHDAY=30', 0],
    ['FREQ=MONTHLY;BYMONTH=2;BYMONTHDAY=30', 0],
    ['FREQ=YEARLY;BYMONTH=2;BYMONTHDAY=30', 0],
    ['FREQ=YEARLY;BYMONTH=13', 0],
    ['FREQ=DAILY;BYHOUR=25', 0],
    [`FREQ=DAILY;BYMONTH=2;BYMONTHDAY=30${',30'.repeat(20_000)}`, 0],
    ['', 0],
  ])('%.60s searches no endless future', (text, expected) => {
    const begin = performance.now();
    expect(getUpcomingOccurrences(text, anchor, today, 3)).toHaveLength(expected);
    previousOccurrence(text, anchor, today);
    // Generous, since an endless search is what it looks for, on a busy machine too.
    expect(performance.now() - begin).toBeLessThan(5000);
  });

  it('invalid days give nothing', () => {
    const never = new Date(Number.NaN);
    expect(getUpcomingOccurrences('FREQ=DAILY', anchor, never, 3)).toEqual([]);
    expect(getOccurrencesBetween('FREQ=DAILY', anchor, today, never)).toEqual([]);
    expect(getNextOccurrences('FREQ=DAILY', never, 3)).toEqual([]);
    expect(previousOccurrence('FREQ=DAILY', anchor, never)).toBeNull();
    expect(occursOnDate('FREQ=DAILY', anchor, never)).toBe(false);
  });
});

describe('days with times', () => {
  const [from, to] = [day('2026-05-01'), day('2026-05-02')];
  const expand = (times?: string[]) =>
    expandScheduledOccurrences('FREQ=DAILY', from, from, to, times).map(
      ({ scheduledTime, dateTime }) => [scheduledTime, dateTime.toISOString().slice(8, 16)],
    );

  // As plain text `20:00` would sort before `8:05`. The time keeps its spelling, and the
  // unreadable `late` is dropped without affecting the others.
  it('come in the order of the clock, and at noon without a time', () => {
    expect(expand(['20:00', 'late', '8:05'])).toEqual([
      ['8:05', '01T08:05'],
      ['20:00', '01T20:00'],
      ['8:05', '02T08:05'],
      ['20:00', '02T20:00'],
    ]);
    expect(expand()).toEqual([
      [null, '01T12:00'],
      [null, '02T12:00'],
    ]);
  });

  it.each(['24:00', '12:60', '12', '12:5', 'a:bc', '', null])('%j is not a time', (text) => {
    expect(parseScheduledTime(text)).toBeNull();
  });

  it('ignores seconds', () => {
    expect(parseScheduledTime('07:30:15')).toEqual({ hour: 7, minute: 30 });
  });
});

/**
 * Where the standard leaves no choice, an independent implementation finds the same days. It takes
 * seconds for rules that hardly ever occur: the samples end when their time is up.
 */
it('agrees with another expander', () => {
  // At least one value is drawn, so that an empty list comes only from the separate
  // `fc.constant([])`.
  const some = (min: number, max: number) =>
    fc.uniqueArray(fc.integer({ min, max }), { minLength: 1, maxLength: 3 });
  const part = (key: string, values: readonly (string | number)[]) =>
    values.length ? `;${key}=${values.join(',')}` : '';
  const rule = fc
    .record({
      freq: fc.constantFrom('DAILY', 'WEEKLY', 'MONTHLY', 'YEARLY'),
      interval: fc.integer({ min: 1, max: 5 }),
      days: fc.uniqueArray(fc.constantFrom(...DAY_NAMES), { maxLength: 4 }),
      ordinal: fc.constantFrom('', 1, 2, 5, -1, -2),
      monthDays: fc.oneof(fc.constant([]), some(1, 28), some(-28, -1)),
      months: fc.oneof(fc.constant([]), some(1, 12)),
      position: fc.constantFrom([], [1], [-1]),
      hours: fc.constantFrom([], [6, 18]),
      weekStart: fc.constantFrom(...DAY_NAMES),
      end: fc.constantFrom('', ';COUNT=7', ';UNTIL=20270615T235959Z'),
    })
    .map(({ freq, interval, days, ordinal, monthDays, months, position, hours, ...rest }) => {
      const isLong = freq === 'MONTHLY' || freq === 'YEARLY';
      // Ordinals are added only to monthly and yearly rules without month days: 2 with MO and FR
      // becomes `BYDAY=2MO,2FR`.
      const nth = isLong && !monthDays.length ? ordinal : '';
      return [
        `FREQ=${freq};INTERVAL=${interval}`,
        part(
          'BYDAY',
          days.map((name) => `${nth}${name}`),
        ),
        part('BYMONTHDAY', monthDays),
        part('BYMONTH', months),
        // The first week of a series that begins within it is read in two ways.
        part('BYSETPOS', isLong ? position : []),
        part('BYHOUR', hours),
        `;WKST=${rest.weekStart}${rest.end}`,
      ].join('');
    });
  // The starts reach from January 2024 to April 2027, so a series may begin before the queried
  // window or inside it.
  const start = fc.integer({ min: 0, max: 1200 }).map((n) => new Date(Date.UTC(2024, 0, 1 + n)));
  const [from, to] = [day('2026-06-01'), day('2028-06-01')];
  fc.assert(
    fc.property(rule, start, (text, dtstart) => {
      // `origOptions` holds only what the text names. The library therefore takes missing days and
      // times from `dtstart`, as the expander under test does from its anchor.
      const other = new RRule({ ...rrulestr(text).origOptions, dtstart });
      // The `true` makes the library include both ends, and in `before` the instant itself, to
      // match the functions compared here.
      expect(getOccurrencesBetween(text, dtstart, from, to)).toEqual(other.between(from, to, true));
      expect(previousOccurrence(text, dtstart, to)).toEqual(other.before(to, true));
    }),
    { numRuns: 100, interruptAfterTimeLimit: 2_000 },
  );
});
