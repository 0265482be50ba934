/*
 * Checks the habit code from row to payload: reading wire forms, showing names and schedules,
 * editing metrics, validating, and building what is written back. Most cases start from the habit
 * helper, which runs a small row through the real mapper, so they cover the mapping as well. Tests
 * that need a certain day or instant fake the clock, and one replaces the global api; both are
 * undone after each test.
 */
import { pauseColumns } from '@shared/habits/habit-pause';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import {
  buildHabitInstanceUpdates,
  habitEditability,
  toHabitInstanceForm,
  validateHabitInstanceForm,
  withMetric,
  withMetricTarget,
} from './habit-form';
import { habitDisplayName, habitScheduleSummary } from './habit-labels';
import { buildHabitPayload } from './habit-payloads';
import { type HabitRow, toHabitCardVM } from './habit-records';
import { withNewTemplateName } from './template-names';

/**
 * A daily, active habit without a streak. Its start is an instant at UTC midnight, so the form
 * cases also show that the time is cut off before dates are compared.
 */
const habit = (row: Partial<HabitRow> = {}) =>
  toHabitCardVM({ id: 'h', name: 'Walk', start_date: '2026-06-01T00:00:00Z', ...row }, null);

// Without this, a frozen clock or the stubbed api would carry over into the tests that follow.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// Lists come as JSON text, as array literals or as real arrays. The unreadable weekday "x" is
// dropped, the text "false" doesn't count as true, and a target of "0" stays apart from an empty
// one.
it.each([
  [
    { weekdays: '[1,3,5]', scheduled_times: '{"08:00","20:00"}' },
    { weekdays: [1, 3, 5], scheduledTimes: ['08:00', '20:00'] },
  ],
  [
    { weekdays: [1, '3', 'x'], measurable: 'false' },
    { weekdays: [1, 3], measurable: false },
  ],
  [
    { measurable: 'true', metric_target_value: '0' },
    { measurable: true, metricTargetValue: 0 },
  ],
  [
    { is_active: null, metric_target_value: '' },
    { isActive: true, metricTargetValue: null, streak: null },
  ],
])('reads the wire form %j', (row, expected) => expect(habit(row)).toMatchObject(expected));

// "habits.kind" is a real key that names a group of texts, so it must fall back to its last part.
// The capital in "Habits.water" makes it a typed name, which stays untouched.
it.each([
  [{ name: 'habits.templates.drink_water' }, 'Drink Water'],
  [{ name: 'habits.kind' }, 'Kind'],
  [{ name: 'Habits.water' }, 'Habits.water'],
  [{ name: 'Stored', systemSlug: 'system_unknown' }, 'Stored'],
  [
    { name: 'Stored', systemSlug: 'system_take_supplements' },
    i18n.t('clients.habits.systemNames.system_take_supplements'),
  ],
])('shows %j as "%s"', (source, name) => expect(habitDisplayName(i18n.t, source)).toBe(name));

it('lists weekdays from Monday, each once', () => {
  // The duplicate 1 and the impossible 9 disappear, and 7 moves behind 1.
  const schedule = habit({ schedule_kind: 'weekdays', weekdays: '{7,1,1,9}' });
  expect(habitScheduleSummary(schedule, i18n.getFixedT('en'))).toBe('Mo, Su');
});

it.each([
  [{ schedule_kind: 'daily' }, 'Every day · 2 × a day'],
  [{ schedule_kind: 'weekly_target', weekly_target_count: 3 }, '3 times a week'],
])('says how often %j with two times is to be ticked off', (row, summary) => {
  const twice = habit({ ...row, scheduled_times: '{"08:00","20:00"}' });
  expect(habitScheduleSummary(twice, i18n.getFixedT('en'))).toBe(summary);
});

it('begins a target with its direction, and keeps none of another metric', () => {
  // The row has no kind, so it is read as build; that is why a target on it begins with at_least.
  const water = habit({ metric_key: 'daily_water_ml', metric_target_value: 2000 });
  expect(withMetricTarget(water, 2500).metricTargetDirection).toBe('at_least');
  expect(withMetricTarget({ ...water, kind: 'quit' }, 0).metricTargetDirection).toBe('at_most');
  // A direction that is already chosen survives a new target value.
  const exact = { ...water, metricTargetDirection: 'exact' } as const;
  expect(withMetricTarget(exact, 2500).metricTargetDirection).toBe('exact');
  expect(withMetric(water, 'daily_water_ml').metricTargetValue).toBe(2000);
  expect(withMetric(water, 'daily_steps').metricTargetValue).toBeNull();
});

// The first day counts, so 7 days from the 20th end on the 26th. Fractions are cut, 2.9 giving two
// days, and a negative number still gives one day. Null leaves the end open.
it.each([
  [7, '2026-03-26'],
  [14, '2026-04-02'],
  [-3, '2026-03-20'],
  [2.9, '2026-03-21'],
  [null, null],
])('ends a pause of %s days on %s', (days, end) =>
  expect(pauseColumns('2026-03-20', days).paused_until).toBe(end),
);

it("prescribes from the client's day on, without empty columns", () => {
  // At 21:30 UTC it is already 07:30 on the 11th in Sydney, so the start date shows whose day was
  // used.
  vi.useFakeTimers({ now: new Date('2026-06-10T21:30:00Z') });
  const payload = (zone: string) => buildHabitPayload(habit(), 'company', 'client', null, zone);
  expect(payload('Australia/Sydney').start_date).toBe('2026-06-11');
  expect(payload(' ').start_date).toBe('2026-06-10');
  expect(Object.values(payload(' '))).not.toContain(null);
  expect(payload(' ')).not.toHaveProperty('timezone');
  // The client is asked for a value wherever there is a metric, whatever the switch beside it says.
  const switchedOff = habit({ measurable: false, metric_key: 'steps' });
  // tidyHabit sets the key to null because the switch is off, and withoutEmpty then removes the
  // column.
  expect(buildHabitPayload(switchedOff, 'company', 'client', null)).not.toHaveProperty(
    'metric_key',
  );
});

describe("a client's habit", () => {
  // Valid as it stands, so each case below fails through its own change alone. The weekly target
  // and the metric key are leftovers that its daily, unmeasured habit doesn't use.
  const form = toHabitInstanceForm(habit({ weekly_target_count: 3, metric_key: 'steps' }));

  // An end on the start day is allowed, and a seeded habit passes without a name or metric because
  // neither can be edited.
  it.each([
    [{ name: ' ' }, 'nameRequired'],
    [{ scheduleKind: 'weekdays', weekdays: [] }, 'pickWeekday'],
    [{ scheduleKind: 'weekly_target', weeklyTargetCount: 3.5 }, 'setWeeklyTarget'],
    [{ measurable: true, metricKey: ' ' }, 'chooseMetric'],
    [{ streakFreezesPerWeek: Number.NaN }, 'freezesRange'],
    [{ endDate: '2026-05-31' }, 'endBeforeStart'],
    [{ endDate: '2026-06-01' }, null],
    [{ isSystem: true, name: '', measurable: true, metricKey: null }, null],
  ])('with %j has the problem %s', (change, problem) =>
    expect(validateHabitInstanceForm({ ...form, ...change })).toBe(
      problem && `clients.habits.${problem}`,
    ),
  );

  it('clears what is switched off, and leaves locked sections out', () => {
    const updates = (isSystem: boolean) =>
      buildHabitInstanceUpdates(form, habitEditability({ isSystem }));
    // An update needs explicit nulls here: a column left out would keep its old value on the
    // server.
    expect(updates(false)).toMatchObject({
      weekly_target_count: null,
      weekdays: null,
      metric_key: null,
      end_date: null,
    });
    // The keys are joined into one text, so a single pattern covers every column of the two locked
    // sections that it names.
    expect(Object.keys(updates(true)).join()).not.toMatch(/name|metric|measurable|cue|description/);
  });
});

it('gives two templates of the same second different names', async () => {
  vi.stubGlobal('api', {
    // The page is empty, so no existing template can be the reason why the names differ.
    entity: () => ({
      getPageAdvanced: async () => ({ success: true, data: { items: [], total: 0 } }),
    }),
  });
  vi.useFakeTimers();
  // With the clock standing still, both calls begin at the same instant and before either has
  // finished.
  const [first, second] = await Promise.all(
    [1, 2].map(() => withNewTemplateName(async (name) => name)),
  );
  expect(first).not.toBe(second);
});
