import fc from 'fast-check';
import { expect, it } from 'vitest';
import { addDays, eachDay } from '../days/civil-day';
import { movedRule } from '../rrule/rule-text';
import { supplementItemDueTest } from '../supplements/schedule';
import { movedSchedule } from './moved-schedule';

it.each([
  ['FREQ=DAILY;UNTIL=20261004T235959Z', 14, 'FREQ=DAILY;UNTIL=20261018T235959Z'],
  ['RRULE:UNTIL=20261231;FREQ=DAILY', 1, 'RRULE:UNTIL=20270101;FREQ=DAILY'],
  ['freq=daily;until=20261004t220000z', -27, 'freq=daily;until=20260907t220000z'],
  // Whatever else may be in a rule that another program wrote stays byte for byte.
  [' FREQ=WEEKLY; BYDAY=MO,, ;X=1', 14, ' FREQ=WEEKLY; BYDAY=MO,, ;X=1'],
  ['FREQ=DAILY;COUNT=7', 14, 'FREQ=DAILY;COUNT=7'],
  ['FREQ=DAILY;UNTIL=20269999', 14, 'FREQ=DAILY;UNTIL=20269999'],
])('"%s" ends %i days later as "%s"', (rule, days, moved) => {
  expect(movedRule(rule, days)).toBe(moved);
});

it('asks for the same doses, counted from the start, wherever a plan begins', () => {
  const start = '2026-09-28';
  const schedule = fc.record({
    interval: fc.integer({ min: 1, max: 4 }),
    length: fc.nat(20),
    dates: fc.array(fc.nat(30), { maxLength: 3 }),
    days: fc.integer({ min: -400, max: 400 }),
  });
  fc.assert(
    fc.property(schedule, ({ interval, length, dates, days }) => {
      const until = addDays(start, length).replaceAll('-', '');
      const item = {
        rrule_string: `FREQ=DAILY;INTERVAL=${interval};UNTIL=${until}T235959Z`,
        specific_dates: dates.map((day) => addDays(start, day)),
      };
      const dosesOf = ({ rrule_string, specific_dates }: typeof item, first: string) => {
        const due = { rruleString: rrule_string, specificDates: specific_dates };
        return eachDay(first, addDays(first, 40)).map(supplementItemDueTest(due, first));
      };
      expect(dosesOf({ ...item, ...movedSchedule(item, days) }, addDays(start, days))).toEqual(
        dosesOf(item, start),
      );
    }),
  );
});
