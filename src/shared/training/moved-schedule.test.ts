/*
 * Checks how a schedule moves along when its plan is copied to another first day. Tables of single
 * rules cover the text of a moved UNTIL and the last day it names. A property test then builds
 * random supplement items, moves them with scheduleInCopy and compares the doses due before and
 * after.
 */
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { addDays, daysBetween, eachDay } from '../days/civil-day';
import { movedRule } from '../rrule/rule-days';
import { supplementItemDueTest } from '../supplements/schedule';
import { scheduleInCopy } from './moved-schedule';

// Only the date in UNTIL changes; its time, the letter case and the order of parts stay. An
// impossible date, or one that would pass the year 9999, is left alone.
it.each([
  ['FREQ=DAILY;UNTIL=20261004T235959Z', 14, 'FREQ=DAILY;UNTIL=20261018T235959Z'],
  ['RRULE:UNTIL=20261231;FREQ=DAILY', 1, 'RRULE:UNTIL=20270101;FREQ=DAILY'],
  ['freq=daily;until=20261004t220000z', -27, 'freq=daily;until=20260907t220000z'],
  // Whatever else may be in a rule that another program wrote stays byte for byte.
  [' FREQ=WEEKLY; BYDAY=MO,, ;X=1', 14, ' FREQ=WEEKLY; BYDAY=MO,, ;X=1'],
  ['FREQ=DAILY;COUNT=7', 14, 'FREQ=DAILY;COUNT=7'],
  ['FREQ=DAILY;UNTIL=20269999', 14, 'FREQ=DAILY;UNTIL=20269999'],
  ['FREQ=DAILY;UNTIL=99991231', 14, 'FREQ=DAILY;UNTIL=99991231'],
])('"%s" ends %i days later as "%s"', (rule, days, moved) => {
  expect(movedRule(rule, '2026-09-28', days)).toBe(moved);
});

// The number of due days is kept, not the length. In the first row four Mondays, 5 to 26 October,
// are due; a copy that starts on the 6th has its fourth on 2 November.
it.each([
  ['FREQ=WEEKLY;BYDAY=MO;UNTIL=20261026', 1, '2026-10-05', '20261102'],
  ['FREQ=WEEKLY;BYDAY=MO;UNTIL=20261005', 5, '2026-10-05', '20261012'],
  ['FREQ=WEEKLY;BYDAY=MO,TH;UNTIL=20261017', 7, '2026-10-06', '20261019'],
  ['FREQ=MONTHLY;BYMONTHDAY=15;UNTIL=20261020', 14, '2026-10-05', '20261115'],
])('"%s", %i days later and added on %s, ends on %s', (rule, days, since, until) => {
  expect(movedRule(rule, '2026-10-05', days, since)).toMatch(new RegExp(`UNTIL=${until}$`));
});

const day = fc.integer({ min: 0, max: 30 });
const part = fc.record({
  interval: fc.integer({ min: 1, max: 4 }),
  byDay: fc.constantFrom('', ';BYDAY=MO', ';BYDAY=MO,TH', ';BYDAY=SA,SU'),
  length: day,
  dates: fc.uniqueArray(day, { maxLength: 3 }),
  added: fc.constantFrom(0, 0, 1, 9),
  /** Days before it was assigned, from when on a plan without a first day counts. */
  drafted: fc.constantFrom(0, 0, 5),
  days: fc.integer({ min: -400, max: 400 }),
});

it('asks for as many doses wherever a plan begins, and daily ones as far from its start', () => {
  const start = '2026-09-28';
  fc.assert(
    fc.property(part, ({ interval, byDay, length, dates, added, drafted, days }) => {
      const until = addDays(start, length).replaceAll('-', '');
      const freq = byDay ? 'WEEKLY' : 'DAILY';
      const item = {
        created_at: `${addDays(start, added)}T08:00:00Z`,
        rrule_string: `FREQ=${freq};INTERVAL=${interval}${byDay};UNTIL=${until}T235959Z`,
        specific_dates: dates.map((offset) => addDays(start, offset)),
      };
      // A drafted plan gets no start_date and was created five days before it was assigned, so its
      // first day has to come from assigned_at.
      const [assigned_at, created_at] = [0, -drafted].map((n) => `${addDays(start, n)}T08:00:00Z`);
      const plan = { ...(drafted === 0 && { start_date: start }), assigned_at, created_at };
      const copy = { start_date: addDays(start, days) };
      const moved = scheduleInCopy(plan, copy, () => ({ timezone: 'UTC' }))(item);
      const dosesOf = ({ rrule_string, specific_dates }: typeof item, first: string, from = 0) => {
        const isRuled = supplementItemDueTest({ rruleString: rrule_string }, first);
        // UNTIL is at most 30 days after the start, so 120 days leave room for a later end in the
        // copy.
        const ofRule = eachDay(addDays(first, from), addDays(first, 120)).map(isRuled);
        return { ofRule, dates: specific_dates.map((each) => daysBetween(first, each)) };
      };
      // Days before the item was added don't count in the original, whereas the copy has it from
      // its first day.
      const before = dosesOf(item, start, added);
      const after = dosesOf({ ...item, ...moved }, copy.start_date);
      expect(after.dates).toEqual(before.dates);
      // Weekdays fall differently after a move, so only the number of doses is compared here, not
      // their positions.
      expect(after.ofRule.filter(Boolean)).toEqual(before.ofRule.filter(Boolean));
      if (!byDay && !added) expect(after).toEqual(before);
    }),
  );
});
