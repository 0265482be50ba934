/*
 * Checks the three reads that take a reader, against a test store that beforeEach fills with seven
 * sessions, one of them of another contract. The rows differ in status, in the spelling of their
 * start and in whether they started at all. The cases share them, so a changed row can shift the
 * expected figures of several cases. The progress case adds exercises, entries and sets of its own
 * on top.
 */
import { sum } from '@shared/core/numbers';
import { beforeEach, expect, it, vi } from 'vitest';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import { eachTestStore } from '../../persistence/testing/each-test-store';
import { readComplianceStats, readProgressReport, readSessionsOfContract } from './session-reads';

const test = eachTestStore();
const reader = () => new MirrorReader(test.store);

beforeEach(() => {
  const session = (id: string, status: string, start?: string, end?: string) => ({
    id,
    client_contract_id: 'contract',
    status,
    started_at: start && `2026-03-${start}`,
    completed_at: end && `2026-03-${end}`,
  });
  test.store.storeRows('workout_sessions', [
    session('done', 'completed', '02T10:00:00Z', '02T10:45:00.000Z'),
    session('undated', 'completed'),
    session('lagging', 'in_progress', '03T10:00:00.000Z', '03T09:00:00.000Z'),
    session('given-up', 'abandoned', '04T10:00:00.000Z'),
    session('running', 'in-progress', '05T11:00:00+01:00'),
    session('later', 'planned', '05T10:00:00.001Z'),
    { ...session('foreign', 'completed', '03T10:00:00Z'), client_contract_id: 'other' },
  ]);
});

// running starts at 11:00+01:00, which is 10:00Z and so one millisecond before later. Compared as
// text it would wrongly come first.
it('lists the newest session first, whatever the spelling of its start', () => {
  expect(readSessionsOfContract(reader(), 'contract').map(({ id }) => id)).toEqual([
    'later',
    'running',
    'given-up',
    'lagging',
    'done',
    'undated',
  ]);
});

it('counts compliance between inclusive bounds', () => {
  const until = '2026-03-05T10:00:00.000Z';
  // done starts on the lower bound and running on the upper, while later misses it by a
  // millisecond. The time is the 45 minutes of done alone, 2,700,000 ms, as lagging ends before it
  // starts; the average divides it by both completed sessions.
  expect(readComplianceStats(reader(), 'contract', '2026-03-02T10:00:00.000Z', until)).toEqual({
    totalSessions: 4,
    completedSessions: 2,
    abandonedSessions: 1,
    inProgressSessions: 1,
    completionRate: 50,
    totalWorkoutTimeMs: 2_700_000,
    averageDurationMs: 1_350_000,
  });
  const unreadable = readComplianceStats(reader(), 'contract', 'soon', until);
  expect(new Set(Object.values(unreadable))).toEqual(new Set([0]));
});

it('reports progress in kilograms only, in four statements', async () => {
  const entry = (id: string, workout_session_id: string, total_volume_kg: number | null) => ({
    id,
    workout_session_id,
    exercise_id: id === 'stored' ? 'squat' : 'press',
    total_volume_kg,
  });
  test.store.storeRows('exercises', [{ id: 'press', name: 'Press' }]);
  test.store.storeRows('workout_session_exercises', [
    entry('summed', 'done', null),
    entry('stored', 'undated', 0),
    entry('unfinished', 'running', 100),
  ]);
  test.store.storeRows(
    'workout_session_sets',
    [
      { actual_weight_kg: '82.5', load_display_unit: 'lb' },
      { actual_weight_kg: 40, is_warmup: true },
      { actual_weight_kg: 120, load_display_unit: 'plate' },
      { actual_weight_kg: 50, workout_session_exercise_id: 'stored' },
    ].map((set, id) => ({
      id: String(id),
      workout_session_exercise_id: 'summed',
      status: 'completed',
      actual_reps: 10,
      ...set,
    })),
  );
  const reads = [vi.spyOn(test.store, 'getRowsSql'), vi.spyOn(test.store, 'selectRecords')];
  // In summed, the warm-up and the plate set count as sets and reps but not as volume, which is
  // 82.5 × 10 = 825. The stored 0 is kept although its set would give 500.
  expect(await readProgressReport(reader(), 'contract')).toMatchObject([
    { sessionDate: null, totalVolume: 0, maxWeight: 50 },
    { exerciseName: 'Press', totalSets: 3, totalReps: 30, totalVolume: 825, maxWeight: 82.5 },
  ]);
  // Counted before the filtered read below, whose statements the spies would add.
  expect(sum(reads.map((read) => read.mock.calls.length))).toBe(4);
  expect(await readProgressReport(reader(), 'contract', 'press')).toHaveLength(1);
});
