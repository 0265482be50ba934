/*
 * Tests two ways of laying out a client's days: diary entries sorted into meal sections, and
 * scheduled meals spread over dates. Both run on plain rows converted by the same functions as the
 * app's, without rendering anything.
 */
import { expect, it } from 'vitest';
import { toEntryListItem } from './diary-entries';
import { buildDiaryMealSections, diaryDestinations } from './diary-sections';
import { scheduleDays, toListItem } from './meal-schedules';
import { wireMealsToSlots } from './meal-slots';

it('gives only the plan’s own meals a section of the diary', () => {
  // The plan meal decides before the type does: the shake is of type "other" but belongs to "pre".
  // The tea's plan meal no longer exists and its type is unknown.
  const entries = [
    { id: 'shake', meal_type: 'other', plan_meal_id: 'pre' },
    { id: 'soup', meal_type: 'Lunch', plan_meal_id: 'noon' },
    { id: 'tea', meal_type: 'brunch', plan_meal_id: 'removed' },
  ].map(toEntryListItem);
  const meals = wireMealsToSlots([
    { id: 'pre', name: 'Pre-Workout' },
    { id: 'noon', name: 'MITTAGESSEN' },
    { id: 'rest', name: 'Sonstiges' },
    { name: 'No id' },
  ]);
  const destinations = diaryDestinations(meals, (type) => type);
  // "MITTAGESSEN" and "Sonstiges" are recognised as lunch and other, and the meal without an id
  // gets no section, which leaves Pre-Workout.
  expect(destinations.filter(({ isCustom }) => isCustom)).toHaveLength(1);
  expect(
    buildDiaryMealSections(entries, destinations).map((section) => [
      section.title,
      ...section.entries.map(({ id }) => id),
    ]),
  ).toEqual([
    ['lunch', 'soup'],
    ['Pre-Workout', 'shake'],
    ['other', 'tea'],
  ]);
});

// Today is 2026-06-01. Of the 116 days under "all", 45 are past, which leaves 71 from today on. A
// single meal on 2026-04-01 lies 61 days back and falls outside. An unknown rule or a missing date
// shows nothing.
it.each([
  ['2026-01-01T00:00:00Z', 'FREQ=DAILY', 'all', 116],
  ['2026-01-01', 'FREQ=DAILY', 'past', 45],
  ['2026-06-01', null, 'upcoming', 1],
  ['2026-04-01', null, 'all', 0],
  ['2026-06-01', 'FREQ=SOMETIMES', 'all', 0],
  [null, 'FREQ=DAILY', 'all', 0],
] as const)(
  'a meal from %s by the rule %s shows under "%s" on %i days',
  (scheduled_date, recurrence_rule, filter, count) => {
    const item = toListItem({ id: 'meal', scheduled_date, recurrence_rule });
    expect(scheduleDays([item], '2026-06-01', filter)).toHaveLength(count);
  },
);
