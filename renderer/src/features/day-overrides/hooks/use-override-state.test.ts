/*
 * Runs `useOverrideState` over stubbed rows and checks on which days a replacement still stands.
 * Most cases go through one helper, which renders the hook for 10 and 11 January 2031 and expects
 * "replace" for the first and "gone" for the second. The last case stubs its own reads, because it
 * turns on the plan of a workout.
 */
import { pastRowId } from '@shared/days/past-rows';
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { toDayOverrideView } from '../lib/day-override-view';
import { useOverrideState } from './use-override-state';

/**
 * Serves the same rows for every entity and ignores the query, so filters aren't tested here.
 */
const stubRows = (items: readonly object[]) =>
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items, total: items.length }) }),
  });

async function expectLastOnTenth(feature: string, payload: object): Promise<void> {
  const override = (override_date: string) =>
    toDayOverrideView({ id: override_date, feature, mode: 'replace', override_date, payload });
  const { result } = renderHook(
    () => ['2031-01-10', '2031-01-11'].map((day) => useOverrideState(override(day))),
    withCache(),
  );
  // Has to wait: until the rows arrive, both days say "replace".
  await waitFor(() => expect(result.current).toEqual(['replace', 'gone']));
}

it('calls a replacement deleted from the day on which it was, and not on those before', async () => {
  const id = '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8';
  // The only row is the form kept for the 10th. It answers for that day, and nothing is left for
  // the 11th.
  stubRows([{ id: pastRowId(id, '2031-01-10'), deleted_at: '2031-01-11T09:00:00Z' }]);
  await expectLastOnTenth('survey', { survey_id: id });
});

// The last day itself still counts: an end on the 10th covers the 10th but not the 11th. The third
// plan has no end date; being completed, with its last update on the 10th, ends it.
it.each([
  ['nutrition', { nutrition_plan_id: 'plan' }, { end_date: '2031-01-10' }],
  ['supplement', { supplement_plan_id: 'plan' }, { end_date: '2031-01-10' }],
  ['supplement', { supplement_plan_id: 'plan' }, { status: 'completed', updated_at: '2031-01-10' }],
] as const)('misses a %s plan on days after its end', async (feature, payload, end) => {
  const plan = { id: 'plan', start_date: '2031-01-01', ...end };
  stubRows([plan]);
  await expectLastOnTenth(feature, payload);
});

it.each(['nutrition', 'supplement'])(
  'judges a past day by the %s plan of then',
  async (feature) => {
    const id = '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8';
    const was = { id: pastRowId(id, '2031-01-10'), start_date: '2031-01-01' };
    // The current row starts on 1 February and covers neither day. The 10th passes only through
    // the past form, which starts on 1 January.
    stubRows([{ id, start_date: '2031-02-01' }, was]);
    const payload = { [`${feature}_plan_id`]: id };
    await expectLastOnTenth(feature, payload);
  },
);

it('calls a workout deleted that went with its plan', async () => {
  const payload = { workout_id: 'legs', workout_plan_id: 'strength' };
  // The workout is still found, while its plan reads as null. That null alone makes the day
  // "gone".
  vi.stubGlobal('api', {
    entity: () => ({
      get: async () => ok(null),
      getPageAdvanced: async () => ok({ items: [{ id: 'legs' }], total: 1 }),
    }),
  });
  const override = toDayOverrideView({ id: 'day', feature: 'workout', mode: 'replace', payload });
  const { result } = renderHook(() => useOverrideState(override), withCache());
  // A plan that hasn't loaded is undefined, not null, so the mode shows at first.
  expect(result.current).toBe('replace');
  await waitFor(() => expect(result.current).toBe('gone'));
});
