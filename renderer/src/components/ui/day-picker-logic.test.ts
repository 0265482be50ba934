/*
 * Checks the pure date logic behind the day picker and the range calendar. Days go in as
 * `YYYY-MM-DD` keys, which `day` turns into dates where a function wants them, and come out again
 * through `ymdUtc` or `dayCode`, so the expected values stay readable. The marks are built from a
 * small event factory and looked up by the number of their day. The range functions work on the
 * keys themselves.
 */
import { describe, expect, it } from 'vitest';
import { dtstartFromDay as day } from '@/lib/rrule/rrule-utils';
import {
  type DayRange,
  dayPosition,
  initialAnchor,
  nextRangeSelection,
} from './date-range-calendar-logic';
import {
  buildMonthIndicators,
  buildMonthRows,
  type DayPickerRRuleEvent,
  dayCode,
  type EventCompletionStatus,
  type EventStatusMap,
  type EventType,
  findSelectedRow,
  shiftMonth,
  ymdUtc,
} from './day-picker-logic';

describe('the grid of a month', () => {
  // The number of weeks is the days before the first plus the days of the month, divided by 7 and
  // rounded up. February 2027 begins on a Monday: 0 + 28 gives 4. February 2028 begins on a
  // Tuesday: 1 + 29 gives 5. March 2026 begins on a Sunday: 6 + 31 gives 6.
  it.each([
    ['2027-02-17', 4, '2027-02-01', '2027-02-28'],
    ['2028-02-29', 5, '2028-01-31', '2028-03-05'],
    ['2026-03-31', 6, '2026-02-23', '2026-04-05'],
  ])('of %s has %d weeks from %s to %s', (month, weeks, first, last) => {
    const rows = buildMonthRows(day(month));
    expect(rows).toHaveLength(weeks);
    const days = rows.flat();
    expect([days[0], days.at(-1)].map((edge) => edge && ymdUtc(edge))).toEqual([first, last]);
    // The edges alone would not show a day that is repeated or left out between them.
    expect(new Set(days.map(dayCode)).size).toBe(weeks * 7);
  });

  it('finds the week of a day, and the first one for a day that is not there', () => {
    const rows = buildMonthRows(day('2026-05-01'));
    // 1 May 2026 is a Friday, so the rows begin on 27 April, 4 May and 11 May.
    expect(findSelectedRow(rows, day('2026-05-11'))).toBe(2);
    expect(findSelectedRow(rows, day('2027-05-11'))).toBe(0);
  });

  it('moves by months from the end of a long one', () => {
    // The day of the month is dropped: kept, the 31st of February would run over into March.
    expect(ymdUtc(shiftMonth(day('2026-01-31'), 1))).toBe('2026-02-01');
    expect(ymdUtc(shiftMonth(day('2026-01-31'), -1))).toBe('2025-12-01');
  });
});

describe('the marks of a month', () => {
  // Without a status of its own, so that a test sees the fallback to `pending` unless it sets one.
  const event = (own: Partial<DayPickerRRuleEvent>): DayPickerRRuleEvent => ({
    rrule: 'FREQ=DAILY',
    dtstart: day('2026-05-01'),
    type: 'workout',
    ...own,
  });
  const marks = (
    events: DayPickerRRuleEvent[],
    status?: Parameters<typeof buildMonthIndicators>[2],
  ) => buildMonthIndicators(events, day('2026-05-15'), status);

  it('show each kind once a day, as its first event has it', () => {
    const shown = marks([
      event({ status: 'completed' }),
      event({ status: 'skipped' }),
      event({ type: 'meal', rrule: 'FREQ=DAILY;COUNT=1' }),
    ]);
    expect(shown.size).toBe(31);
    // The second workout is passed over because its kind already has a mark; its `skipped` must
    // not replace `completed`.
    expect(shown.get(20260501)).toEqual([
      { type: 'workout', status: 'completed' },
      { type: 'meal', status: 'pending' },
    ]);
    expect(shown.get(20260502)).toHaveLength(1);
  });

  it('show what is recorded, and a habit only there', () => {
    const recorded: EventStatusMap = new Map<number, ReadonlyMap<EventType, EventCompletionStatus>>(
      [
        [20260503, new Map([['habit', 'completed']])],
        [20260504, new Map([['workout', 'skipped']])],
      ],
    );
    // The marks of a day follow the order of the events, hence the habit before the workout below.
    const events = [event({ type: 'habit' }), event({ status: 'completed' })];
    const shown = marks(events, recorded);
    expect(shown.get(20260503)).toEqual([
      { type: 'habit', status: 'completed' },
      { type: 'workout', status: 'completed' },
    ]);
    // The record beats the event's own `completed`, and the habit has no record on this day.
    expect(shown.get(20260504)).toEqual([{ type: 'workout', status: 'skipped' }]);
    expect(marks([event({ type: 'habit' })]).size).toBe(0);
  });

  it('leave out a series that has ended and unparseable rules', () => {
    // Thirty days from 1 January end on 30 January, long before May.
    const past = event({ dtstart: day('2026-01-01'), rrule: 'FREQ=DAILY;COUNT=30' });
    expect(marks([past, event({ rrule: null }), event({ rrule: 'FREQ=HOURLY' })]).size).toBe(0);
    // The readable event must still give its 31 days after the one with the bad end.
    expect(marks([event({ rrule: 'FREQ=DAILY;UNTIL=garbage' }), event({})]).size).toBe(31);
  });
});

describe('choosing a range', () => {
  const range = (from: string | null, to: string | null = null): DayRange => ({ from, to });

  // A first click sets the start and a second one the end, with the two swapped if it lies
  // earlier. A click on a finished range begins a new one, even inside the old.
  it.each([
    [range(null), '2026-05-10', range('2026-05-10')],
    [range('2026-05-10'), '2026-05-10', range('2026-05-10', '2026-05-10')],
    [range('2026-05-10'), '2026-06-01', range('2026-05-10', '2026-06-01')],
    [range('2026-05-10'), '2026-05-02', range('2026-05-02', '2026-05-10')],
    [range('2026-05-02', '2026-05-10'), '2026-05-05', range('2026-05-05')],
  ])('%o and a click on %s', (before, clicked, after) => {
    expect(nextRangeSelection(before, clicked)).toEqual(after);
  });

  it.each([
    ['a finished range', range('2026-05-02', '2026-05-04'), null, '- s i e -'],
    ['a range of one day', range('2026-05-03', '2026-05-03'), null, '- - s - -'],
    ['nothing chosen', range(null), '2026-05-03', '- - - - -'],
    ['only a start', range('2026-05-03'), null, '- - s - -'],
    ['the pointer after the start', range('2026-05-03'), '2026-05-05', '- - s i e'],
    ['the pointer before the start', range('2026-05-03'), '2026-05-01', 's i e - -'],
  ])('paints %s', (_, value, preview, painted) => {
    // The keys are the positions that `dayPosition` returns; each painted string stands for 1 to 5
    // May.
    const letters = { start: 's', ende: 'e', innen: 'i', außerhalb: '-' };
    const days = [1, 2, 3, 4, 5].map((number) => `2026-05-0${number}`);
    expect(days.map((key) => letters[dayPosition(key, value, preview)]).join(' ')).toBe(painted);
  });

  it('begins where the range ends, else in the present month', () => {
    // The anchor is the first of the month: 31 March gives 1 March, not the month of the start.
    expect(ymdUtc(initialAnchor(range('2026-01-31', '2026-03-31'), '2026-05-15'))).toBe(
      '2026-03-01',
    );
    expect(ymdUtc(initialAnchor(range(null), '2026-05-15'))).toBe('2026-05-01');
  });
});
