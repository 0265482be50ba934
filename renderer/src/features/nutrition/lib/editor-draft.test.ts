/*
 * Reads stored plans and templates into a draft, edits a day and checks what would be saved. The
 * cases cover each plan format, the older one with a `macros` container, and the fingerprint that
 * tells a real change from a refetch.
 */
import { resolveDailyTargets } from '@shared/nutrition/plan-data';
import { describe, expect, it } from 'vitest';
import {
  draftColumns,
  draftDayOn,
  draftFingerprint,
  editDraftDay,
  type NutritionDraft,
  readDraft,
} from './editor-draft';

const read = (data: unknown, mode: 'plan' | 'template' = 'plan') =>
  readDraft(mode, { name: 'Plan', description: null, data });

const START = '2026-10-01';
/**
 * A week counts from Monday, so this date is index 2 of a weekly pattern.
 */
const WEDNESDAY = '2026-10-07';

/**
 * Finds the day as the editor does, by date, then changes its calories alone.
 */
const withCalories = (draft: NutritionDraft, date: string, calories: number) =>
  editDraftDay(draft, draftDayOn(draft, date, START)?.key ?? '', ({ macros }) => ({
    macros: { ...macros, calories },
  }));

/**
 * `mood` stands for a key that the editor doesn't know and must keep. The meals have no ids, so
 * reading has to make them up.
 */
const days = (length: number) =>
  Array.from({ length }, (_, index) => ({
    dayNumber: index + 1,
    calories: 2000 + index,
    mood: 'calm',
    meals: [{ name: 'Lunch' }],
  }));
const overrides = [{ date: '2026-12-24', calories: 3000 }];

describe('saving a plan', () => {
  // A custom plan counts from its start: 1 October is day 1, so 5 October is day 5, at index 4.
  it.each([
    ['weekly-pattern', WEDNESDAY, 2],
    ['custom-daily', '2026-10-05', 4],
  ])('changes one day of a %s plan and nothing else', (type, date, index) => {
    const stored = { type, days: days(7), overrides, fromPhone: 1 };
    // Only the edited day stores the id made up for its meal; the other days must stay without
    // ids.
    const changed = {
      ...stored.days[index],
      calories: 1500,
      meals: [{ id: expect.any(String), name: 'Lunch' }],
    };
    expect(draftColumns(withCalories(read(stored), date, 1500)).data).toEqual({
      ...stored,
      days: stored.days.map((day, at) => (at === index ? changed : day)),
    });
  });

  // The first case edits the dated day and expects the root to keep 2000; the second edits the
  // root and expects the dated day to keep 3000.
  it.each([
    ['a dated day', { type: 'single-day', calories: 2000, overrides }, '2026-12-24', 2000],
    ['an older format', { macros: { calories: 2000 }, overrides }, WEDNESDAY, 3000],
  ])('edits %s without touching the other days', (_, stored, date, otherCalories) => {
    const { data } = draftColumns(withCalories(read(stored), date, 1500));
    const other = date === WEDNESDAY ? '2026-12-24' : WEDNESDAY;
    expect([date, other].map((day) => resolveDailyTargets(data, day)?.calories)).toEqual([
      1500,
      otherCalories,
    ]);
  });

  it('keeps targets that have no calories', () => {
    expect(draftColumns(read({ type: 'single-day', protein: 150 })).data).toMatchObject({
      protein: 150,
    });
    // No day is edited here, yet the root is written, so the save itself must not lose the
    // protein.
    const { data } = draftColumns({ ...read({ macros: { protein_g: 150 } }), notes: 'Drink more' });
    expect(resolveDailyTargets(data)).toEqual({ protein_g: 150 });
  });
});

// The meal's nested calories move up to the meal itself, the zero fibre target goes and the zero
// calories stay. `cookingTime` and `daily` are passed through.
it('stores an older template in the current format, and a second save changes nothing', () => {
  const meal = { id: 'vm-1', name: 'Lunch', macros: { calories: 520 }, cookingTime: 5 };
  const { data } = draftColumns(
    read({ daily: {}, macros: { calories: 0, fiber_g: 0 }, meals: [meal] }, 'template'),
  );
  expect(data).toEqual({
    daily: {},
    macros: { calories: 0 },
    meals: [{ id: 'vm-1', name: 'Lunch', calories: 520, cookingTime: 5 }],
  });
  expect(draftColumns(read(data, 'template')).data).toEqual(data);
});

it('takes neither a refetch of meals without ids, nor the echo of a save, nor a zero for a change', () => {
  const stored = { type: 'weekly-pattern', days: days(7) };
  const draft = read(stored);
  expect(draftFingerprint(read(stored))).toBe(draftFingerprint(draft));
  const edited = withCalories(draft, WEDNESDAY, 1500);
  // The edited day was saved with its ids, so reading it back gives the same ones.
  expect(draftFingerprint(read(draftColumns(edited).data))).toBe(draftFingerprint(edited));
  // `toBe` asks for the same object, not just an equal one: a zero for an absent target isn't
  // stored, so nothing has changed.
  expect(editDraftDay(draft, 'day:0', ({ macros }) => ({ macros: { ...macros, salt_g: 0 } }))).toBe(
    draft,
  );
});
