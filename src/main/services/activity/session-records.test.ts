/*
 * Runs SessionRecordsService on logged rows and checks which sessions earn a record, and of which
 * kind. logSession writes a session with one exercise and one set, and service() turns the records
 * found into short strings such as "1 Squat e1rm", led by the session's number. The last test
 * writes its own rows, because it needs several entries of one exercise in a session.
 */
import { testId } from '@main/testing/test-id';
import { expect, it } from 'vitest';
import { SessionRecordsService } from './session-records-service';
import { CLIENT, eachClient } from './testing/each-client';

const { given, frame } = eachClient();

/**
 * The third member is spread last into the set's row, so it can add or override columns there.
 */
type LoggedSet = readonly [kg: number, reps: number, more?: object, machine?: string];

function logSession(n: number, [actual_weight_kg, actual_reps, more, machine]: LoggedSet): void {
  const id = testId(n);
  // The status of a finished session may arrive later than its end.
  const lagging = { status: 'in_progress', completed_at: '2026-08-10T16:00:00Z' };
  // The number sets the day as well as the ids: 0 is 2026-08-10 and 2 is 2026-08-12, so higher
  // numbers took place later.
  const scheduled_date = `2026-08-${10 + n}`;
  // Session 0 is the lagging one, so a record expected at session 1 also proves that session 0 was
  // counted: without it, session 1 would be a first session and earn none.
  given('workout_sessions', {
    ...{ id, scheduled_date },
    ...(n === 0 ? lagging : { status: 'completed' }),
  });
  given('workout_session_exercises', {
    id,
    workout_session_id: id,
    exercise_id: testId(99),
    equipment_variant_id: machine ?? null,
    exercise_snapshot: { name: 'Squat' },
  });
  given('workout_session_sets', {
    workout_session_exercise_id: id,
    status: 'completed',
    actual_weight_kg,
    actual_reps,
    ...more,
  });
}

/**
 * The default revision stays the same and isn't null, so a service built with it remembers its
 * first result.
 */
const recordsService = (inputRevision = () => 'same') =>
  new SessionRecordsService(frame().reader, {
    identity: () => '',
    scopeRevision: () => '',
    inputRevision,
  });

/**
 * The returned function keeps using one service, which lets a test read twice and meet what was
 * remembered.
 */
function service(inputRevision?: () => string) {
  const records = recordsService(inputRevision);
  return async () =>
    [...(await records.sessionPersonalRecords(CLIENT))].flatMap(([id, found]) =>
      found.map(({ exercise_name, kind }) => `${Number(id.slice(-4))} ${exercise_name} ${kind}`),
    );
}

// By Epley's formula 100 × 10 comes to about 133 kg and 105 × 1 to at most 108.5, so only the
// weight is a record. In the rest-pause case both estimate and weight rise, yet the estimate alone
// is reported.
it.each<[string, LoggedSet[], string[]]>([
  ['a first session', [[100, 5]], []],
  [
    'equal sessions',
    [
      [100, 5],
      [100, 5],
    ],
    [],
  ],
  [
    'a heavier set with a lower estimate',
    [
      [100, 10],
      [105, 1],
    ],
    ['1 Squat weight'],
  ],
  [
    'repetitions without weight',
    [
      [0, 10],
      [0, 12],
    ],
    ['1 Squat reps'],
  ],
  [
    'a warm-up',
    [
      [100, 5],
      [200, 5, { is_warmup: true }],
    ],
    [],
  ],
  [
    'a machine level',
    [
      [100, 5],
      [200, 5, { load_display_unit: 'level' }],
    ],
    [],
  ],
  [
    'more weight on another machine',
    [
      [100, 5],
      [110, 5, {}, testId(98)],
    ],
    [],
  ],
  [
    'a rest-pause set',
    [
      [100, 5],
      [110, 5, { is_rest_pause: true }],
    ],
    ['1 Squat e1rm'],
  ],
])('judges %s', async (_, sessions, expected) => {
  // A first synchronisation brings them in any order.
  for (const [n, set] of [...sessions.entries()].reverse()) logSession(n, set);
  expect(await service()()).toEqual(expected);
});

it('leaves a record to its session when a later one beats it', async () => {
  let revision = 'first';
  const records = service(() => revision);
  logSession(0, [100, 5]);
  logSession(1, [110, 5]);
  expect(await records()).toEqual(['1 Squat e1rm']);
  logSession(2, [120, 5]);
  // Without a new revision the second read would return the remembered records, which lack session
  // 2.
  revision = 'second';
  expect(await records()).toEqual(['1 Squat e1rm', '2 Squat e1rm']);
});

it('judges a workout that was made up for late by what was lifted before it', async () => {
  for (const [n, kg] of [100, 120, 110].entries()) logSession(n, [kg, 5]);
  const late = { scheduled_date: '2026-08-10', started_at: '2026-08-12T17:00:00Z' };
  // Session 2 was planned for the 10th but started on the 12th, after the 120 kg of session 1, so
  // its 110 kg earns nothing. Ordered by the planned day, it would come before the 120 and count
  // as a record.
  given('workout_sessions', { id: testId(2), status: 'completed', ...late });
  expect(await service()()).toEqual(['1 Squat e1rm']);
});

it('gives a record to the exercise of the session in which it was set', async () => {
  // Entry 0 makes up the first session, while 60, 110 and 70 kg are three entries of the second.
  // The best one is in the middle, so neither the first nor the last entry would pass for it.
  for (const [n, kg] of [100, 60, 110, 70].entries()) {
    const [id, session] = [testId(n), testId(n === 0 ? 0 : 1)];
    given('workout_sessions', {
      id: session,
      status: 'completed',
      scheduled_date: `2026-08-1${n && 1}`,
    });
    given('workout_session_exercises', {
      id,
      workout_session_id: session,
      exercise_id: testId(99),
    });
    const set = { workout_session_exercise_id: id, status: 'completed', actual_reps: 3 };
    given('workout_session_sets', { ...set, actual_weight_kg: kg });
  }
  const records = await recordsService().sessionPersonalRecords(CLIENT);
  // Comparing the whole map also checks that the first session has no key and that the second
  // holds a single record.
  expect(records).toEqual(
    new Map([[testId(1), [expect.objectContaining({ session_exercise_id: testId(2) })]]]),
  );
});
