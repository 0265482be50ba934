/*
 * Exercises the template checks, the id derivation and the compiler, the last with the real
 * catalog programs rather than made-up ones. The checks run on small tables of accepted and
 * refused values. The compiler's cases fix exact dates, and one sends its snapshot on through the
 * row builder, so a change to a catalog program's schedule can fail here too.
 */
import { derivedId } from '@shared/core/derived-id';
import { describe, expect, it } from 'vitest';
import { ACTIVITY_TYPES } from '../training/activity-types';
import { halfMarathon } from './catalog/half-marathon';
import { PROGRAM_EXERCISE_IDS } from './catalog/program-exercises';
import { strengthFoundation } from './catalog/strength-foundation';
import { type CompileOptions, compileProgramTemplate } from './compile-program-template';
import { materializeProgramRows } from './program-rows';
import { assertJson, date, localized } from './template-checks';
import { prescription } from './template-prescription';

/**
 * Any throw counts as a refusal, whatever its code, so a false case proves that a value is refused
 * but not why. The check must be synchronous: a rejected promise would count as passing.
 */
function passes(check: () => unknown): boolean {
  try {
    check();
    return true;
  } catch {
    return false;
  }
}

describe('checks', () => {
  // Wraps the number 1 in `depth` arrays, so 64 and 65 sit on either side of the accepted limit.
  const nested = (depth: number): unknown => (depth === 0 ? 1 : [nested(depth - 1)]);
  const cycle: unknown[] = [];
  cycle.push(cycle);

  // The refused values are ones that JSON would alter or can't hold: NaN and a hole turn into
  // null, a symbol key vanishes, a date becomes a string. 2^53 is one above the largest safe
  // integer.
  it.each([
    ['64 levels', nested(64), true],
    ['an emoji', { '💪': '💪' }, true],
    ['65 levels', nested(65), false],
    ['a lone surrogate', '\ud83d', false],
    ['2^53', 2 ** 53, false],
    ['NaN', Number.NaN, false],
    ['a getter', Object.defineProperty({}, 'a', { get: () => 1, enumerable: true }), false],
    ['a symbol key', { [Symbol('a')]: 1 }, false],
    ['a hole', new Array(1), false],
    ['a date', new Date(0), false],
    ['a cycle', cycle, false],
  ])('JSON with %s passes: $2', (_name, value, valid) => {
    expect(passes(() => assertJson(value, 'invalid'))).toBe(valid);
  });

  // German is asked for, yet a missing or blank English text is refused as well. An extra regional
  // key such as `de-CH` is accepted, `DE` is not.
  it.each([
    [{ de: 'a', en: 'b', 'de-CH': 'c' }, true],
    [{ de: 'a' }, false],
    [{ de: 'a', en: ' \n' }, false],
    [{ de: 'a', en: 'b', DE: 'c' }, false],
  ])('the text %j passes: %j', (text, valid) => {
    expect(passes(() => localized(text, 'de'))).toBe(valid);
  });

  // In turn: a leap day in a common year, the year zero, a month without its leading zero, and a
  // thirteenth month.
  it.each(['2023-02-29', '0000-01-01', '2024-2-09', '2024-13-01'])('refuses the day %s', (day) => {
    expect(() => date(day)).toThrow('invalid_date');
  });

  // Beside a range of 8 to 12, `reps` passes as 12, its upper end, and fails as 10. The last case
  // goes through JSON.parse because a `__proto__` in an object literal would set the prototype
  // instead of making a key.
  it.each([
    [{ sets: [{ reps: 12, reps_min: 8, reps_max: 12, expected_rpe: 10 }], notes: 'a' }, true],
    [{ sets: [{ weight_kg: null, pace: 300 }] }, true],
    [{ sets: [] }, false],
    [{ sets: [{}], reps: 5 }, false],
    [{ sets: [{ reps: 10, reps_min: 8, reps_max: 12 }] }, false],
    [{ sets: [{ is_amrap: true, is_dropset: true }] }, false],
    [{ sets: [{ expected_rpe: 10.5 }] }, false],
    [{ sets: [{ weight_kg: -1 }] }, false],
    [{ sets: [{ reps: 1.5 }] }, false],
    [{ sets: [{ rpe: 7 }] }, false],
    [{ sets: [{ durationSeconds: 7 }] }, false],
    [JSON.parse('{"sets":[{"__proto__":{}}]}'), false],
  ])('the prescription %j passes: %j', (value, valid) => {
    expect(passes(() => prescription(value))).toBe(valid);
  });
});

it("derives the standard's own example id", async () => {
  expect(await derivedId('6ba7b810-9dad-11d1-80b4-00c04fd430c8', 'www.example.com')).toBe(
    '2ed6657d-e927-568b-95e1-2665a8aea6a2',
  );
});

describe('the compiler', () => {
  // Names no date by default, so each case brings its own. Options come last and can replace a
  // default, as the empty lists below do.
  const compile = (template: unknown, options: Partial<CompileOptions>) =>
    compileProgramTemplate(template, {
      operation_id: '6ba7b810-9dad-11d1-80b4-00c04fd430c8',
      locale: 'de',
      exercise_ids: Object.values(PROGRAM_EXERCISE_IDS),
      activity_types: ACTIVITY_TYPES.map(({ key }) => key),
      ...options,
    });

  it('schedules twelve weeks from the start date, each row with a unique id', async () => {
    const snapshot = await compile(strengthFoundation, { start_date: '2026-03-02' });
    expect(
      snapshot.phases.map(({ name, start_date, end_date }) => [name, start_date, end_date]),
    ).toEqual([
      ['Grundlage', '2026-03-02', '2026-03-29'],
      ['Aufbau', '2026-03-30', '2026-04-26'],
      ['Maximalkraft', '2026-04-27', '2026-05-24'],
    ]);
    const owners = { id: '', user_id: '', company_id: '', client_contract_id: '', created_by: '' };
    const rows = materializeProgramRows({ ...owners, created_at: '', snapshot });
    // One workout row covers its whole phase: four weeks give four dates, seven days apart.
    expect(rows.workouts[1]?.specific_dates).toEqual([
      '2026-03-04',
      '2026-03-11',
      '2026-03-18',
      '2026-03-25',
    ]);
    // Collected over all four tables, so an id shared by a phase and its plan would fail too.
    const ids = Object.values(rows).flatMap((table) => table.map(({ id }) => id));
    expect(new Set(ids).size).toBe(ids.length);
  });

  it('counts back from the race, and leaves out what is too early', async () => {
    const { start_date, phases } = await compile(halfMarathon, {
      race_date: '2026-05-10',
      not_before: '2026-04-22',
    });
    const workouts = phases.flatMap(({ plans }) => plans).flatMap((plan) => plan.workouts);
    expect([start_date, phases.length]).toEqual(['2026-04-22', 2]);
    // ISO dates sort as text in calendar order, so the first one is the earliest workout.
    expect(workouts.flatMap((workout) => workout.specific_dates).sort()[0]).toBe('2026-04-23');
    expect(workouts.at(-1)).toMatchObject({ name: 'Wettkampf', specific_dates: ['2026-05-10'] });
  });

  // The quotes in the search confine the swap to strings that are exactly "running".
  const asYoga = JSON.parse(JSON.stringify(halfMarathon).replaceAll('"running"', '"yoga"'));
  const twice = { ...halfMarathon, phases: [halfMarathon.phases[0], halfMarathon.phases[0]] };

  // The first case gives no date at all; the third allows nothing before the day after the race,
  // which leaves no day to train.
  it.each([
    [strengthFoundation, {}, 'invalid_date'],
    [strengthFoundation, { start_date: '2026-03-02', exercise_ids: [] }, 'exercise_unavailable'],
    [halfMarathon, { race_date: '2026-05-10', not_before: '2026-05-11' }, 'invalid_date'],
    [halfMarathon, { race_date: '2026-05-10', activity_types: [] }, 'activity_unavailable'],
    [asYoga, { race_date: '2026-05-10' }, 'invalid_template'],
    [twice, { race_date: '2026-05-10' }, 'invalid_template'],
  ])('refuses case %#: $2', async (template, options, code) => {
    await expect(compile(template, options)).rejects.toMatchObject({ code });
  });
});
