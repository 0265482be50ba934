import { expect, it } from 'vitest';
import type { Moment } from './edit-rules';
import { surveys } from './surveys';

it.each([
  ['2026-03-31', { rrule_string: 'FREQ=MONTHLY' }, '2026-04-01'],
  ['2026-01-29', { rrule_string: 'FREQ=MONTHLY;INTERVAL=3' }, '2026-02-01'],
  ['2026-03-28', { rrule_string: 'FREQ=MONTHLY' }, undefined],
  ['2026-03-31', { rrule_string: 'FREQ=MONTHLY;BYMONTHDAY=31' }, undefined],
  ['2026-03-31', { rrule_string: 'FREQ=MONTHLY', client_contract_id: null }, undefined],
])(
  'a questionnaire given on %s with %j begins on a day that every month has',
  (today, columns, start) => {
    const moment: Pick<Moment, 'now' | 'calendarOf'> = {
      now: `${today}T12:00:00.000Z`,
      calendarOf: () => ({ today, zone: 'UTC' }),
    };
    const change = { client_contract_id: 'contract', ...columns };
    const stored = surveys.completed?.({ before: null, change }, moment as Moment);
    expect(stored?.start_date).toBe(start);
  },
);
