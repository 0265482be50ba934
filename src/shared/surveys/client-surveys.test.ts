/*
 * Checks the rates that clientSurveyRates works out for a client's check-ins: since when the
 * client is silent, how many days in a row were answered, and how many check-ins were due.
 * Surveys, completions and overrides are passed in as plain rows, followed by the first and last
 * day of the window. An earlier version of a survey is a row of its own, whose id pastRowId makes
 * from the survey's id and a day.
 */
import { expect, it } from 'vitest';
import { pastRowId } from '../days/past-rows';
import { clientSurveyRates } from './client-surveys';

const ID = '40000000-0000-4000-a000-000000000001';

// The last answer is a year older than the window and still counts. If the survey was off until 21
// December, the silence starts on the 22nd instead.
it.each([
  ['its last answer', undefined, '2025-12-19'],
  ['the first day that was missed since it is asked again', '2026-12-21', '2026-12-22'],
])('counts the silence of a client from %s', (_, offUntil, silentSince) => {
  const created_at = '2025-01-01T12:00:00Z';
  const survey = { id: ID, name: 'Week', is_active: true, rrule_string: 'FREQ=DAILY', created_at };
  const off = { ...survey, is_active: false, deleted_at: created_at };
  const [rate] = clientSurveyRates(
    {
      companyId: 'c',
      timezone: 'UTC',
      today: '2026-12-30',
      surveys: [survey, ...(offUntil ? [{ ...off, id: pastRowId(ID, offUntil) }] : [])],
      completions: [{ survey_id: ID, status: 'COMPLETED', scheduled_date: '2025-12-19' }],
      overrides: [],
    },
    '2026-12-01',
    '2026-12-30',
  );
  expect(rate?.silentSince).toBe(silentSince);
});

// The 27th has no answer, so the streak is the 28th and 29th. The 30th is today and does not break
// it while still open.
it.each([
  ['was rescheduled', [pastRowId(ID, '2026-12-26')], []],
  ['replaced another one', [], ['2026-12-26']],
])(
  'counts the days answered in a row up to the last one, though the check-in %s before',
  (_, pasts, replaced) => {
    const created_at = '2026-12-01T12:00:00Z';
    const survey = { id: ID, is_active: true, rrule_string: 'FREQ=DAILY', created_at };
    const [rate] = clientSurveyRates(
      {
        ...{ companyId: 'c', timezone: 'UTC', today: '2026-12-30' },
        surveys: [survey, ...pasts.map((id) => ({ ...survey, id, deleted_at: created_at }))],
        completions: ['2026-12-26', '2026-12-28', '2026-12-29'].map((scheduled_date) => ({
          ...{ survey_id: ID, status: 'completed', scheduled_date },
        })),
        overrides: replaced.map((override_date) => ({
          ...{ feature: 'survey', mode: 'replace', override_date, payload: { survey_id: ID } },
        })),
      },
      '2026-12-24',
      '2026-12-30',
    );
    expect(rate?.streakDays).toBe(2);
  },
);

// The window holds two Sundays, the 20th and the 27th. While the 27th is today and unanswered, it
// is not yet due: one of one makes 100. Once skipped or past, it counts: one of two makes 50.
it.each([
  ['2026-12-27', undefined, 1, 100],
  ['2026-12-27', 'skipped', 2, 50],
  ['2026-12-28', undefined, 2, 50],
])('on %s, the check-in of the 27th that is %s makes it %i due, %i %%', (today, status, ...is) => {
  const survey = { id: ID, is_active: true, rrule_string: 'FREQ=WEEKLY;BYDAY=SU' };
  const answer = (status: string, scheduled_date: string) => ({
    ...{ id: scheduled_date, survey_id: ID },
    ...{ status, scheduled_date },
  });
  const [rate] = clientSurveyRates(
    {
      ...{ companyId: 'c', timezone: 'UTC', today, overrides: [] },
      surveys: [{ ...survey, created_at: '2026-12-01T12:00:00Z' }],
      completions: [
        answer('completed', '2026-12-20'),
        ...(status ? [answer(status, '2026-12-27')] : []),
      ],
    },
    '2026-12-14',
    '2026-12-27',
  );
  expect([rate?.expected, rate?.rate]).toEqual(is);
});

it('asks for nothing that was over when it was assigned, though the client has opened it', () => {
  const survey = {
    id: ID,
    is_active: true,
    rrule_string: 'FREQ=DAILY',
    scheduled_times: ['08:00'],
  };
  // The check-in was for 08:00 and the survey was created at 10:00 that day. A pending row shows
  // that it was opened, which does not make it due.
  const opened = { survey_id: ID, status: 'pending', scheduled_date: '2026-12-27' };
  const rates = clientSurveyRates(
    {
      ...{ companyId: 'c', timezone: 'UTC', today: '2026-12-28', overrides: [] },
      surveys: [{ ...survey, created_at: '2026-12-27T10:00:00Z' }],
      completions: [opened],
    },
    '2026-12-27',
    '2026-12-27',
  );
  // The survey is left out altogether, rather than listed with nothing expected.
  expect(rates).toEqual([]);
});
