/*
 * Checks what the survey rules add to a change before it is stored: the day from which a
 * recurrence counts, and the specific dates that a new survey takes over. The rule is called
 * directly with a fixed clock and a UTC calendar, so neither store nor server takes part.
 */
import { expect, it } from 'vitest';
import type { Moment } from './edit-rules';
import { surveys } from './surveys';

const OLD = { id: 's', client_contract_id: 'c', created_at: '2026-01-05T12:00:00Z' };

/**
 * A null `before` stands for a new survey, whose contract has to be in the change itself. Without
 * a contract the rule would return the change as it came, and nothing would be tested.
 */
function stored(today: string, before: Record<string, unknown> | null, columns: object) {
  const moment: Pick<Moment, 'now' | 'calendarOf'> = {
    now: `${today}T12:00:00.000Z`,
    calendarOf: () => ({ today, zone: 'UTC' }),
  };
  const change = before ? columns : { client_contract_id: 'c', ...columns };
  return surveys.completed?.({ before, change }, moment as Moment);
}

it.each([
  ['every month, on the 31st', '2026-03-31', null, { rrule_string: 'FREQ=MONTHLY' }, '2026-03-31'],
  ['five times', '2026-03-10', OLD, { rrule_string: 'FREQ=DAILY;COUNT=5' }, '2026-03-10'],
  ['every two weeks', '2026-03-10', OLD, { rrule_string: 'FREQ=WEEKLY;INTERVAL=2' }, '2026-01-05'],
  [
    'another time of day',
    '2026-03-10',
    { ...OLD, rrule_string: 'FREQ=DAILY;COUNT=5' },
    { scheduled_times: ['08:00'] },
    undefined,
  ],
])(
  'counts from the day that its editor names: %s, set on %s',
  (_, today, before, columns, start) => {
    // Counted from 2026-01-05, five daily times would be over long before 2026-03-10, so COUNT=
    // moves the start to today. The two-week rhythm keeps its old anchor, and a change without a
    // rule writes no start.
    expect(stored(today, before, columns)?.start_date).toBe(start);
  },
);

it('takes over none of the days on which another client was asked', () => {
  const coming = ['2026-03-10', { date: '2026-03-11', time: '08:00' }];
  const specific_dates = JSON.stringify(['2026-03-09', { date: '2026-01-02' }, ...coming]);
  expect(stored('2026-03-10', null, { specific_dates })?.specific_dates).toEqual(coming);
});
