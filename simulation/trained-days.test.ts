// @vitest-environment jsdom
import { captureLog } from '@main/testing/captured-log';
import { addDays } from '@shared/days/civil-day';
import { localTimeToInstant } from '@shared/days/zoned-clock';
import fc from 'fast-check';
import { afterAll, expect, it } from 'vitest';
import { CLIENT, ClientLife, ZONE } from './client-life';
import { faultsNow, look } from './life-rules';
import { beginLife } from './trainer-actions';

const log = captureLog();
afterAll(() => log.release());

const DAYS = 21;

/**
 * What gets stored for one trained day. Both lists may be left out, and they may stand for the
 * same workout.
 */
interface Trained {
  readonly sessions?: readonly object[];
  /** When a watch recorded a part of it. */
  readonly recordings?: readonly string[];
  /**
   * How many workouts the screens should count that day; 1 where it is left out.
   */
  readonly count?: number;
}

/** How a day's training may come to be stored: mostly it is one workout. */
const WAYS: Readonly<Record<string, (day: string, at: (day: string) => string) => Trained>> = {
  'as planned': (day, at) => ({ sessions: [{ scheduled_date: day, started_at: at(day) }] }),
  'without a plan': (day, at) => ({ sessions: [{ started_at: at(day) }] }),
  'entered later': (day) => ({ sessions: [{ scheduled_date: day }] }),
  'a day late': (day, at) => ({
    sessions: [{ scheduled_date: day, started_at: at(addDays(day, 1)) }],
  }),
  'broken off, then done': (day, at) => ({
    sessions: [
      { scheduled_date: day, started_at: at(day), status: 'abandoned' },
      { scheduled_date: day, started_at: at(day) },
    ],
  }),
  'two sessions': (day, at) => ({
    sessions: [{ scheduled_date: day }, { started_at: at(day) }],
    count: 2,
  }),
  'recorded by a watch': (day, at) => ({ recordings: [at(day)] }),
  'recorded in two parts': (day, at) => ({ recordings: [at(day), at(day)] }),
  'logged, and partly recorded': (day, at) => ({
    sessions: [{ scheduled_date: day }],
    recordings: [at(day)],
  }),
};

/**
 * The offset is unique, so a day is trained in one way at most and its expected count stands
 * alone. Offsets end at 19, so training that is a day late starts on day 20 at the latest, before
 * the day of the look. Two of the times lie close to midnight, where the local day and the UTC day
 * can differ.
 */
const someDays = fc.uniqueArray(
  fc.record({
    way: fc.constantFrom(...Object.keys(WAYS)),
    offset: fc.nat(DAYS - 2),
    time: fc.constantFrom('00:20', '06:00', '18:00', '23:40'),
  }),
  { minLength: 1, maxLength: 8, selector: ({ offset }) => offset },
);

/**
 * Drawn independently of the trained days, so a day off may also be one on which the client
 * trained.
 */
const daysOff = fc.uniqueArray(fc.nat(DAYS - 2), { maxLength: 6 });

it('counts each workout once, on the same day of every screen, and for the same planned day', async () => {
  // The fixed seed makes the 30 runs the same each time, so a failure can be repeated.
  await fc.assert(
    fc.asyncProperty(someDays, daysOff, async (trainedDays, excused) => {
      const life = await ClientLife.begin();
      try {
        const first = life.today;
        await beginLife(life);
        const [workout] = life.rows('workouts');
        const [contract] = life.rows('client_contracts');
        // Recordings below are tied to this exercise of the first workout, which is how they count
        // for a planned one.
        const matched_entry_id = life.add('workout_exercises', {
          workout_id: workout?.id,
          kind: 'activity',
        });
        // The days pass first and the training is entered afterwards, so that all of it lies in
        // the past.
        await life.letDaysPass(DAYS);
        for (const offset of excused)
          life.add('day_overrides', {
            ...{ user_id: CLIENT, feature: 'workout', mode: 'skip' },
            override_date: addDays(first, offset),
          });
        const done = trainedDays.map(({ way, offset, time }) => {
          const day = addDays(first, offset);
          // If the clock time can't be turned into an instant, the NaN makes toISOString throw,
          // and the test fails instead of storing a wrong time.
          const at = (on: string) =>
            new Date(localTimeToInstant(on, time, ZONE) ?? Number.NaN).toISOString();
          const { sessions = [], recordings = [], count = 1 } = WAYS[way]?.(day, at) ?? {};
          // What a session says itself comes last and wins: 'abandoned' replaces 'completed'.
          for (const session of sessions)
            life.add('workout_sessions', {
              ...{ user_id: CLIENT, client_contract_id: contract?.id, workout_id: workout?.id },
              ...{ status: 'completed', ...session },
            });
          for (const started_at of recordings)
            life.add('external_workouts', {
              ...{ user_id: CLIENT, matched_entry_id, started_at, duration_s: 1800 },
            });
          return [day, count];
        });
        const seen = await look(life, ['workouts done', 'trainings due', 'trainings missed']);
        expect(faultsNow(life, seen).flatMap(([, faults]) => faults)).toEqual([]);
        // Reading the calendar is enough, since faultsNow has already found that the screens
        // agree. Days with a count of 0 or without an answer drop out.
        const counted = [...(seen.answers.get('workouts done') ?? [])].flatMap(([day, answers]) =>
          answers.calendar ? [[day, answers.calendar]] : [],
        );
        // Without a comparator the pairs sort as text, such as '2026-03-05,1'. The day comes first
        // and is unique, so the order is by date, as in the look.
        expect(counted).toEqual(done.sort());
      } finally {
        life.end();
      }
    }),
    { numRuns: 30, seed: 1 },
  );
}, 60_000);
