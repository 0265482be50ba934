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
 * A field left out here stays out of the stored row, except `status`, which falls back to
 * 'completed' when the session is added.
 */
interface Workout {
  readonly scheduled_date?: string;
  readonly started_at?: string;
  readonly status?: string;
}

/** How a workout may come to be stored; each is done once, on its day. */
const WAYS: Readonly<Record<string, (day: string, at: (day: string) => string) => Workout[]>> = {
  'as planned': (day, at) => [{ scheduled_date: day, started_at: at(day) }],
  'without a plan': (day, at) => [{ started_at: at(day) }],
  'entered later': (day) => [{ scheduled_date: day }],
  'a day late': (day, at) => [{ scheduled_date: day, started_at: at(addDays(day, 1)) }],
  'broken off, then done': (day, at) => [
    { scheduled_date: day, started_at: at(day), status: 'abandoned' },
    { scheduled_date: day, started_at: at(day) },
  ],
  'recorded by a watch': () => [],
};

/**
 * Offsets run from 0 to 19, so even a workout done a day late starts by day 20, before the day
 * that is today once 21 have passed. Several may share a day.
 */
const someWorkouts = fc.array(
  fc.record({
    way: fc.constantFrom(...Object.keys(WAYS)),
    day: fc.nat(DAYS - 2),
    time: fc.constantFrom('00:20', '06:00', '18:00', '23:40'),
  }),
  { minLength: 1, maxLength: 8 },
);

it('counts each workout once, on the same day of every screen', async () => {
  await fc.assert(
    fc.asyncProperty(someWorkouts, async (workouts) => {
      const life = await ClientLife.begin();
      try {
        const first = life.today;
        await beginLife(life);
        const [workout] = life.rows('workouts');
        const [contract] = life.rows('client_contracts');
        // The watch's row names no workout or contract, only this entry, which ties it to the
        // planned workout.
        const matched_entry_id = life.add('workout_exercises', {
          workout_id: workout?.id,
          kind: 'activity',
        });
        // The days pass before any workout is stored, so all of them lie in the past when the
        // screens are read.
        life.letDaysPass(DAYS);
        const done = new Map<string, number>();
        for (const { way, day: offset, time } of workouts) {
          const day = addDays(first, offset);
          // Times are local to `ZONE`; 00:20 and 23:40 lie so close to midnight that the UTC date
          // may be another one. A time without an instant becomes NaN, and `toISOString` then
          // throws instead of storing a wrong day.
          const at = (on: string) =>
            new Date(localTimeToInstant(on, time, ZONE) ?? Number.NaN).toISOString();
          // One is added per workout, not per row: the broken-off way stores two sessions but
          // counts 1. The day is the planned one, so a workout for offset 3 done on day 4 still
          // counts on 3.
          done.set(day, (done.get(day) ?? 0) + 1);
          for (const session of WAYS[way]?.(day, at) ?? [])
            life.add('workout_sessions', {
              ...{ user_id: CLIENT, client_contract_id: contract?.id, workout_id: workout?.id },
              ...{ status: 'completed', ...session },
            });
          if (way === 'recorded by a watch')
            life.add('external_workouts', {
              ...{ user_id: CLIENT, matched_entry_id, started_at: at(day), duration_s: 1800 },
            });
        }
        const seen = await look(life, ['workouts done', 'days trained']);
        expect(faultsNow(life, seen).flatMap(([, faults]) => faults)).toEqual([]);
        // Days with a count of 0 are dropped, since `done` holds only days with a workout. Its
        // entries are sorted by day because `toEqual` also compares order.
        const counted = [...(seen.answers.get('workouts done') ?? [])].flatMap(([day, answers]) =>
          answers.calendar ? [[day, answers.calendar]] : [],
        );
        expect(counted).toEqual([...done].sort());
      } finally {
        // Runs after a failed expectation too, so a life is ended before fast-check tries the next
        // sample or shrinks this one.
        life.end();
      }
    }),
    { numRuns: 30, seed: 1 },
  );
}, 60_000);
