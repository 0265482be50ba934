import { expect, it } from 'vitest';
import { pastRowId } from '../days/past-rows';
import { clientSurveyRates } from './client-surveys';

const ID = '40000000-0000-4000-a000-000000000001';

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
      surveys: [survey, ...(offUntil ? [{ ...off, id: pastRowId(ID, offUntil) }] : [])],
      completions: [{ survey_id: ID, status: 'COMPLETED', scheduled_date: '2025-12-19' }],
      overrides: [],
    },
    '2026-12-01',
    '2026-12-30',
  );
  expect(rate?.silentSince).toBe(silentSince);
});
