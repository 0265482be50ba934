/*
 * Checks the day from which a survey's recurrence counts, for a client's survey, a template and a
 * survey with a start of its own. The cases share one creation time, one stubbed contract and one
 * client profile, and differ in the columns laid over them.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toSurveyDetail } from '../lib/survey-records';
import { useScheduleStart } from './use-schedule-start';

signedIn();

it.each([
  [
    "a client's survey from the client's day of its assignment",
    { client_contract_id: 'c' },
    '2026-03-02',
  ],
  ['a template from no day of its own', {}, null],
  ['either from its start', { start_date: '2026-04-01' }, '2026-04-01'],
])('counts %s', async (_case, columns, expected) => {
  const profiles = new Map([['ida', { id: 'ida', timezone: 'Pacific/Auckland' }]]);
  useLookupStore.setState({ profiles: profiles as never });
  vi.stubGlobal('api', {
    entity: () => ({ get: async () => ({ success: true, data: { id: 'c', client_id: 'ida' } }) }),
  });
  // 18:00 UTC on 1 March is already 07:00 on 2 March in Auckland (UTC+13), hence '2026-03-02' in
  // the first case.
  const survey = toSurveyDetail({ id: 's', created_at: '2026-03-01T18:00:00Z', ...columns });
  const { result } = renderHook(() => useScheduleStart(survey), withCache());
  await waitFor(() => expect(result.current).toBe(expected));
});
