/*
 * Pins down which targets a client gets on a given day. The cases build on each other: targets are
 * read from plan data, day templates are checked, a plan is chosen for the day, and an override
 * then changes the result. The arithmetic for foods stands apart at the end. The tests of a
 * client's day share 5 October 2026 and a few small builders, so a changed default there shifts
 * many expected owners and numbers.
 */
import { describe, expect, it } from 'vitest';
import { readDayTemplate, readDayTemplates } from './day-template';
import { rescaleSnapshot, snapshotFromBasis } from './food-snapshot';
import {
  makeNutritionTargetResolver,
  resolveNutritionDay,
  selectNutritionPlanForDay,
  standingPlans,
} from './nutrition-day';
import { inTodaysForm, resolveDailyTargets } from './plan-data';
import type { NutritionPlanRow } from './plan-terms';
import { withWaiting } from './waiting-plan';

const restDay = { id: 't', name: 'Rest day', calories: 1800, protein: 140, carbs: 150, fat: 60 };

describe('the targets in plan data', () => {
  // The list runs from Monday, so Saturday takes the sixth entry and Sunday finds none. 1 July is
  // a Wednesday, which would give 3 if the dated entry didn't win. The null entry and the one with
  // a null date must match nothing, not even a call without a date.
  const weekly = {
    type: 'weekly-pattern',
    days: [1, 2, 3, 4, 5, 6].map((calories) => ({ calories })),
    overrides: [null, { date: '2026-07-01', calories: 99 }, { date: null, calories: 0 }],
  };
  // Out of order on purpose: 3 July is the third day and must find `dayNumber` 3, not the third
  // entry, which is 2.
  const numbered = {
    type: 'custom-daily',
    days: [3, 1, 2].map((dayNumber) => ({ dayNumber, calories: dayNumber })),
  };
  const both = { calories: 0, macros: { calories: 7 } };

  // The last column is the calories, or null where no targets at all are expected. The dated day
  // is 2 July in UTC, yet the date as written counts. A root with 0 calories is an answer, so it
  // doesn't fall through to the 7 in `macros`.
  it.each([
    ['a Saturday', weekly, '2026-07-04', 6],
    ['a Sunday that the list lacks', weekly, '2026-07-05', null],
    ['a dated day', weekly, '2026-07-01T23:00:00-08:00', 99],
    ['a week without a date', weekly, undefined, 1],
    ['a week with an unreadable date', weekly, 'next Tuesday', null],
    ['the third day', numbered, '2026-07-03', 3],
    ['a day before the start', numbered, '2026-06-30', null],
    ['a day after the end', numbered, '2026-08-01', 2],
    ['a single day, root first', { ...both, type: 'single-day' }, undefined, 0],
    ['an older plan, container first', both, undefined, 7],
    ['a root without calories', { type: 'single-day', protein: 150 }, undefined, null],
    ['JSON text', JSON.stringify(numbered), new Date('2026-07-01T12:00Z'), 1],
    ['a list', [both], undefined, null],
    ['days that are no list', { type: 'custom-daily', days: 'abc' }, undefined, null],
  ])('%s', (_, data, date, calories) =>
    expect(resolveDailyTargets(data, date, '2026-07-01')).toEqual(
      calories === null ? null : { calories },
    ),
  );

  // The second case has no calories. A single-day root with nothing but protein gives null above,
  // so the conversion must keep such a plan in a form that still yields its 150 g.
  it.each([{ calories: 2000, protein_g: 150 }, { protein_g: 150 }])(
    'stay the same when an older plan, which asks for %j, is brought into the present form',
    (macros) => expect(resolveDailyTargets(inTodaysForm({ macros }), '2026-10-01')).toEqual(macros),
  );

  it('are renamed, and what is unreadable is left out', () => {
    const micronutrients = [{ name: 'Iron', amount: 14, unit: 'mg', id: 1 }, { name: '' }, null];
    const data = { calories: 2000, water: 2.5, fat: 'lots', salt: null, micronutrients };
    // Strict, because `toEqual` would let `fat` or `salt` through as keys that hold undefined.
    expect(resolveDailyTargets(data)).toStrictEqual({
      calories: 2000,
      water_l: 2.5,
      micronutrients: [{ name: 'Iron', amount: 14, unit: 'mg' }],
    });
  });
});

describe('a day template', () => {
  it.each([
    { protein: 12.5 },
    { calories: -1 },
    { fat: '60' },
    { id: '' },
    { name: '  ' },
    { name: `${'x'.repeat(120)} ` },
  ])('is invalid with %j', (fault) => expect(readDayTemplate({ ...restDay, ...fault })).toBeNull());

  it('is measured in code points, trimmed, and keeps unknown keys', () => {
    // Each of these characters takes two UTF-16 units, so `length` would give 238 and refuse the
    // name, although 119 code points are allowed.
    const name = '🥦'.repeat(119);
    const day_templates = [[], { ...restDay, name: ` ${name}`, colour: 'green' }];
    expect(readDayTemplates({ day_templates })).toEqual([{ ...restDay, name, colour: 'green' }]);
  });
});

describe("a client's day", () => {
  const day = '2026-10-05';
  const plan = (id: string, calories: number, row: Partial<NutritionPlanRow> = {}) => ({
    id,
    start_date: '2026-10-01',
    data: { type: 'single-day', calories, protein: 150 },
    ...row,
  });
  // Switched off but marked, which sets it apart from a plan that is merely off. Spread into a
  // row, its `data` replaces the default one.
  const waiting = { is_active: false, data: withWaiting({ calories: 1 }, true) };
  // All three start on 1 October. The change time puts `a` before `b`, and `ended` stops a day too
  // early, so `a` owns the day.
  const plans = [
    plan('b', 2600),
    plan('a', 2000, { updated_at: '2026-10-02' }),
    plan('ended', 3000, { end_date: '2026-10-04' }),
  ];
  const replace = (payload: unknown, updated_at?: string) => ({
    override_date: `${day}T00:00:00Z`,
    mode: 'replace',
    payload,
    updated_at,
  });

  // The later start wins, then the later change; both the first and the last day count. A waiting
  // plan takes over from its start although its switch is off. Once it has ended, the day belongs
  // to nobody: `b`, which it replaced on 2 October, doesn't come back.
  it.each([
    [{ start_date: '2026-10-05T00:00:00Z', end_date: day }, 'z'],
    [{ start_date: '2026-10-06' }, 'b'],
    [{ start_date: null, updated_at: day }, 'b'],
    [{ updated_at: day }, 'z'],
    [{ is_active: true, start_date: '2026-09-30' }, 'b'],
    [{ is_active: false, created_at: day }, 'b'],
    [{ is_active: null, created_at: day }, 'b'],
    [{ ...waiting, start_date: '2026-10-02' }, 'z'],
    [{ ...waiting, start_date: '2026-10-02', end_date: '2026-10-04' }, undefined],
    [{ updated_at: day, deleted_at: day }, 'b'],
    [{ updated_at: day, is_template: true }, 'b'],
    [{}, 'b'],
  ])('against a plan with %j belongs to %s', (row, id) =>
    expect(selectNutritionPlanForDay([plan('z', 1, row), plan('b', 1)], day)?.id).toBe(id),
  );

  it('leaves a plan out that another will replace on its first day', () => {
    const ahead = { ...waiting, start_date: '2026-10-09' };
    const later = { ...waiting, start_date: '2026-10-20' };
    // `first` and `second` share a start, so the later change decides. `later` stays, since
    // nothing else takes its first day, while `draft` lacks the mark and is simply off.
    const prepared = [
      plan('first', 1, { ...ahead, updated_at: '2026-10-02' }),
      plan('second', 1, { ...ahead, updated_at: '2026-10-03' }),
      plan('later', 1, later),
      plan('draft', 1, { is_active: false, start_date: '2026-10-20' }),
    ];
    const standing = standingPlans([...plans, ...prepared], [], day);
    expect(standing.map(({ id }) => id)).toEqual(['a', 'second', 'later']);
  });

  it('belongs to a plan that was switched off since, where no other plan covers it', () => {
    // In New York, that was still the evening before.
    const off = { start_date: '2026-09-01', is_active: false, updated_at: `${day}T00:30:00Z` };
    // Gives the owner without and with a rival that starts on 1 October. The change counts by its
    // local day, the 4th, so the 3rd is the last day that `off` can own.
    const ownersOn = (each: string) =>
      [[], [plan('b', 1)]].map(
        (others) => selectNutritionPlanForDay([plan('off', 1, off), ...others], each)?.id,
      );
    expect(['2026-09-30', '2026-10-03', '2026-10-04'].map(ownersOn)).toEqual([
      ['off', 'off'],
      ['off', 'b'],
      [undefined, 'b'],
    ]);
  });

  // The sums are rounded and stop at 0: 2600 - 100 is 2500, and 150 + 9.5 becomes 160. A plan that
  // is unknown or has ended leaves `a` in place, but the adjustment still applies. Fat that the
  // plan doesn't set isn't created by adjusting it.
  it.each([
    [{ nutrition_plan_id: 'b', adjust: { calories: -100, protein_g: 9.5 } }, 'b', 2500, 160],
    [{ nutrition_plan_id: 'gone', adjust: { calories: 50, fat_g: 5 } }, 'a', 2050, 150],
    [{ nutrition_plan_id: 'ended' }, 'a', 2000, 150],
    [{ day_template: { ...restDay, name: '' }, adjust: { calories: -9999 } }, 'a', 0, 150],
    [{ adjust: { calories: '100' } }, 'a', 2000, 150],
    [null, 'a', 2000, 150],
  ])('is replaced by %j', (payload, id, calories, protein_g) => {
    const resolved = resolveNutritionDay(plans, day, [replace(payload)]);
    expect([resolved.plan?.id, resolved.targets]).toEqual([id, { calories, protein_g }]);
  });

  it('gets targets from a day template or a swap when no plan covers it', () => {
    const template = replace({ day_template: restDay, adjust: { fat_g: 5 } });
    const targets = { calories: 1800, protein_g: 140, carbs_g: 150, fat_g: 65 };
    expect(resolveNutritionDay([], day, [template]).targets).toEqual(targets);
    const swap = replace({ nutrition_plan_id: 'b' });
    expect(resolveNutritionDay([], day, [swap], plans).targets?.calories).toBe(2600);
  });

  it('follows its newest override only', () => {
    const skip = { ...replace(null, '2026-10-05T09:00:00Z'), mode: 'skip' };
    const more = replace({ adjust: { calories: 100 } }, '2026-10-05T11:00:00Z');
    const skipped = { targets: null, plan: { id: 'a' }, skipped: true };
    expect(resolveNutritionDay(plans, day, [skip])).toMatchObject(skipped);
    // The later change wins whole: 2000 + 100, with the skip ignored. The days around it show that
    // an override stays on its own date and that no plan reaches back before its start.
    const calories = makeNutritionTargetResolver(plans, 'calories', [skip, more]);
    expect(['2026-09-30', day, '2026-10-06'].map(calories)).toEqual([null, 2100, 2000]);
  });
});

describe("a food's nutrients", () => {
  // The basis is 100 g or ml: 150 g gives 64 × 1.5 = 96, and two servings of 125 ml give 64 × 2.5
  // = 160. Servings of unknown size count as nothing.
  it.each([
    [{}, 150, 'g', 96, 16.5],
    [{ serving_size_g: null, serving_size_ml: 125 }, 2, 'serving', 160, 27.5],
    [{}, 2, 'serving', 0, 0],
    [{}, Number.NaN, 'g', 0, 0],
  ])('with %j, %s %s', (serving, quantity, unit, calories, protein_g) =>
    expect(snapshotFromBasis({ calories: 64, protein_g: 11, ...serving }, quantity, unit)).toEqual({
      ...{ calories, protein_g },
      ...{ carbs_g: 0, fat_g: 0, fiber_g: 0 },
    }),
  );

  // A third of 100 and 10 becomes 33 and 3.3: whole calories, one decimal for fat. Without a
  // usable ratio the snapshot stays as it was.
  it.each([
    [3, 1, { calories: 33, fat_g: 3.3 }],
    [0, 1, { calories: 100, fat_g: 10 }],
    [1, Number.NaN, { calories: 100, fat_g: 10 }],
  ])('are rescaled from %s to %s', (from, to, snapshot) =>
    expect(rescaleSnapshot({ calories: 100, fat_g: 10 }, from, to)).toStrictEqual(snapshot),
  );
});
