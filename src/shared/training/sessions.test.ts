/*
 * Checks the rules that the training modules share: which status is shown, how pauses reduce
 * active time, which sets count towards volume and records, and how loosely typed rows are read.
 * Most cases are tables whose last columns hold the expected results. Times are built by `at` from
 * one fixed hour, so nothing depends on the real clock.
 */
import { describe, expect, it } from 'vitest';
import { isLiveSetNewPr, liveSetE1RM } from './personal-records';
import { describePlannedMetrics } from './planned-metrics';
import { isSessionPaused, sessionActiveSeconds } from './session-clock';
import { planSetForSetNumber } from './session-sets';
import {
  isSessionFinished,
  resolveItemDisplayStatus,
  resolveSessionDisplayStatus,
  sessionSetProgress,
} from './session-status';
import { toSessionExerciseView, toSessionListItem } from './session-views';
import { calculateTotalVolume } from './session-volume';

/**
 * Minutes after 10:00 UTC. `Date.UTC` carries values outside 0 to 59, so -10 gives 09:50 and 70
 * gives 11:10.
 */
const at = (minute: number) => new Date(Date.UTC(2026, 0, 5, 10, minute)).toISOString();

describe('status', () => {
  it.each([
    [{ status: 'in-progress', completed_at: at(0) }, 'completed', true],
    [{ status: 'cancelled', completed_at: at(0) }, 'cancelled', true],
    [{ status: ' Abandoned ' }, 'abandoned', true],
    [{ status: 'in-progress' }, 'in_progress', false],
    [null, 'planned', false],
  ])('%j shows %s', (session, shown, finished) => {
    expect(resolveSessionDisplayStatus(session)).toBe(shown);
    expect(isSessionFinished(session)).toBe(finished);
  });

  // Each row gives one stored status, then what it shows while the session runs and once it is
  // over.
  it.each([
    [null, 'pending', 'not_done'],
    ['in-progress', 'in_progress', 'not_done'],
    ['skipped', 'skipped', 'skipped'],
  ])('a set on %j shows %s, and %s afterwards', (status, running, finished) => {
    expect(resolveItemDisplayStatus(status, false)).toBe(running);
    expect(resolveItemDisplayStatus(status, true)).toBe(finished);
  });

  it('counts progress in sets', () => {
    // All three sets count towards the total, but only the first as completed, whatever its case:
    // 1 of 3 rounds to 33 percent.
    const sets = [{ status: 'COMPLETED' }, { status: 'skipped' }, {}];
    expect(sessionSetProgress([{ sets }, {}])).toEqual({ completed: 1, total: 3, percent: 33 });
    // Without sets the division would be 0 / 0, so the percentage must be a plain 0 and not NaN.
    expect(sessionSetProgress([]).percent).toBe(0);
  });
});

describe('active time of an hour', () => {
  // Without `to` the pause stays open, as `resumed_at` is null.
  const pause = (from: number, to?: number) => ({
    paused_at: at(from),
    resumed_at: to === undefined ? null : at(to),
  });

  // Overlaps count once: 20–40 and 10–30 cover 10 to 40, which leaves 30 of 60 minutes. Pauses
  // across the ends are clipped to 5 minutes each, leaving 50.
  it.each([
    ['overlapping pauses', [pause(20, 40), pause(10, 30), pause(10, 30), pause(22, 25)], 30, false],
    ['an open pause', [pause(45)], 45, true],
    ['pauses over both ends', [pause(-10, 5), pause(55, 70)], 50, false],
    ['pauses as JSON', JSON.stringify([pause(0, 10)]), 50, false],
    ['broken JSON', '[{', 60, false],
    [
      'unreadable pauses',
      [7, { paused_at: at(1), resumed_at: 'x' }, { paused_at: 'x' }],
      60,
      false,
    ],
  ])('with %s', (_name, pause_periods, minutes, paused) => {
    const clock = { started_at: at(0), pause_periods };
    // Minute 60 is passed as the current time, so the pause open since minute 45 takes 15 minutes
    // off.
    expect(sessionActiveSeconds(clock, Date.parse(at(60)))).toBe(minutes * 60);
    expect(isSessionPaused(clock)).toBe(paused);
  });

  it('is unknown without a start and never negative', () => {
    expect(sessionActiveSeconds({})).toBeNull();
    expect(sessionActiveSeconds({ started_at: at(5) }, Date.parse(at(0)))).toBe(0);
  });
});

describe('10 × 100 kg', () => {
  const set = { actualReps: 10, actualWeightKg: 100 };

  // A stored volume of 0 still wins over 10 × 100, whereas a 'plate' load counts nothing even with
  // a stored volume. Pounds are only a display unit, so the result stays 1000.
  it.each([
    [{}, 1000],
    [{ status: 'completed', loadDisplayUnit: 'lb' }, 1000],
    [{ volumeKg: 825 }, 825],
    [{ volumeKg: 0 }, 0],
    [{ status: 'pending' }, 0],
    [{ isWarmup: true }, 0],
    [{ loadDisplayUnit: 'plate', volumeKg: 120 }, 0],
    [{ actualReps: null }, 0],
  ])('with %j moves %i kg', (change, volume) => {
    expect(calculateTotalVolume([{ ...set, ...change }])).toBe(volume);
  });

  // The second row uses the set's own estimate as the record: a tie doesn't beat it. A baseline of
  // 0 or null never yields a record, and the rows with baseline 1 fail because of the set itself.
  it.each([
    [{}, 133, true],
    [{}, liveSetE1RM(set), false],
    [{}, 0, false],
    [{}, null, false],
    [{ isDropset: true }, 1, false],
    [{ loadDisplayUnit: 'level' }, 1, false],
    [{ actualReps: 0 }, 1, false],
  ])('with %j beats the record %j: %j', (change, baseline, beats) => {
    expect(isLiveSetNewPr({ ...set, ...change }, baseline)).toBe(beats);
  });
});

it('finds the planned set by its number', () => {
  const plan = { sets: [{ reps: 8 }, { reps: 6 }] };
  // Number 2 reads index 1. The others, 1.5 included, lead to an index that the array doesn't
  // have, and so to null.
  const found = [2, 0, -1, 1.5, 3].map((number) => planSetForSetNumber(plan, number));
  expect(found).toEqual([{ reps: 6 }, null, null, null, null]);
});

it('describes the targets that have no column', () => {
  // `reps` is left out because it has a column, and `distance` because 'far' is no number.
  const bag = JSON.stringify({ reps: 5, duration: 30, distance: 'far', my_metric: 2 });
  expect(describePlannedMetrics(bag)).toEqual(['Duration 30 s', 'My Metric 2']);
  expect(describePlannedMetrics('nope')).toEqual([]);
});

it('reads rows whose numbers and objects arrive as text', () => {
  const entry = toSessionExerciseView(
    { id: 'e', exercise_snapshot: { kind: 'activity', activity_type: 'RUNNING' } },
    [{ id: 's', actual_weight_kg: '82.5', actual_reps: 'x', actual_metrics: '{"pace":300}' }],
  );
  // A row without `set_number` gets 0, and unreadable repetitions become null while the rest of
  // the set survives.
  expect(entry).toMatchObject({
    exerciseName: '',
    activityType: 'running',
    sets: [{ setNumber: 0, actualWeightKg: 82.5, actualReps: null, actualMetrics: { pace: 300 } }],
  });
  // The calendar stores a moved session's day with a time.
  const session = { id: 's', name: '  ', scheduled_date: '2026-08-03T00:00:00.000Z' };
  expect(toSessionListItem(session, ' Push A ')).toMatchObject({
    displayName: 'Push A',
    scheduledDate: '2026-08-03',
  });
});
