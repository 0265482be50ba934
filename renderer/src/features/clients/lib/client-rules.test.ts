/*
 * Checks the rules behind the client area against small literal inputs: which panels show, how
 * lists are selected and ordered, what the profile and goal forms accept, and what they send.
 * Plans, substitutions and habits are judged on fixed days, so their results don't move with the
 * clock. The goal tests follow a round trip: goalValues turns a row into form text, an edit
 * changes some of it, and goalChanges or goalColumns turns it back into columns. They share one
 * set of form values, which each test spreads into a copy instead of changing.
 */
import { proximityOf } from '@shared/goals/progress';
import {
  computeAdherenceInWindow,
  type HabitSchedule,
  onClientCalendar,
  scheduledDosesInWindow,
} from '@shared/habits/habit-days';
import { describe, expect, it } from 'vitest';
import { orderPlans } from '@/features/plans/lib/plan-list';
import { i18n } from '@/i18n';
import { enabledFlags, getAccessiblePanels } from '@/lib/client-panels';
import type { UnitSystem } from '@/lib/format';
import { substitutionDays, substitutionState } from '@/lib/substitutions';
import {
  type GoalValues,
  goalChanges,
  goalColumns,
  goalErrors,
  goalValues,
  prefillFromMetric,
  shownGoalValues,
  storedGoalValues,
} from './goal-form';
import { hrThresholdSummary } from './hr-thresholds';
import { profileChanges, profileErrors, profileValues } from './profile-form';
import { toggleRosterPageSelection } from './roster';

it('gates panels by assignment, role and flag', () => {
  // Gives the ids in the order of the panels, so the first expectation below checks the order as
  // well.
  const ids = (role: string, assigned: boolean, flags = {}) =>
    getAccessiblePanels([role], assigned, enabledFlags(flags)).map(({ id }) => id);
  expect(ids('trainer', false)).toEqual(['status', 'information', 'contract', 'featureSettings']);
  // Assignment gives a trainer exactly what an owner has without being assigned.
  expect(ids('trainer', true)).toEqual(ids('owner', false));
  // A flag set to false takes the panel away even from an owner.
  expect(ids('owner', false, { files_panel: false })).not.toContain('filesDocuments');
});

it('toggles a page without touching the others', () => {
  // The page is a and b, while x is selected elsewhere. A page that is only partly selected gets
  // completed first, and only a full one is cleared.
  const both = toggleRosterPageSelection(new Set(['a', 'x']), ['a', 'b']);
  expect(both).toEqual(new Set(['a', 'b', 'x']));
  expect(toggleRosterPageSelection(both, ['a', 'b'])).toEqual(new Set(['x']));
});

it('orders plans: current newest first, upcoming soonest first, inactive, past', () => {
  // Written in the expected order, with the index as id. The spread comes last so that a plan can
  // override the default of being active.
  const plans = [
    { startDate: '2026-02-01', endDate: '2026-03-01' },
    { startDate: '2026-01-01' },
    { startDate: '2026-04-01' },
    { startDate: '2026-05-01' },
    { startDate: '2026-06-01', active: false },
    { startDate: '2026-02-01', archived: true },
  ].map((plan, n) => ({ id: `${n}`, name: '', active: true, ...plan }));
  // Reversed, so that returning the input as it came would fail. The first plan ends on the very
  // day asked about and still counts as current.
  expect(orderPlans(plans.toReversed(), '2026-03-01')).toEqual(plans);
});

// The status is active in every row, so the dates decide. A last day equal to today still counts,
// and a missing end is read as ended, not as open.
it.each([
  ['2026-03-01', '2026-03-01', 'active'],
  ['2026-03-02', '2026-03-09', 'upcoming'],
  ['2026-02-01', null, 'ended'],
])('a substitution from %s to %s is %s', (starts_at, ends_at, state) => {
  expect(
    substitutionState({ status: 'active', starts_at, ends_at }, Date.parse('2026-03-01')),
  ).toBe(state);
});

it.each(['Z', '+02:00', '+13:00', '-10:00'])(
  'reads the days of a substitution as they were entered at UTC%s',
  (offset) => {
    // At +13:00 this start becomes 28 February, 11:00 in UTC, and at -10:00 the end below becomes
    // 10 March. Cutting the day out of the UTC text would therefore be wrong for both.
    const starts_at = new Date(`2026-03-01T00:00:00.000${offset}`).toISOString();
    const ends_at = new Date(`2026-03-09T23:59:59.999${offset}`).toISOString();
    const days = { from: '2026-03-01', to: '2026-03-09' };
    expect(substitutionDays({ starts_at, ends_at })).toEqual(days);
  },
);

it('derives zones only from plausible heart rates', () => {
  const { zones } = hrThresholdSummary({ hr_max: 190, hr_rest_manual: 50 });
  // The reserve is 190 - 50 = 140. Adding 60 % of it to 50 gives 134, so the first zone ends one
  // beat below, at 133. 70, 80 and 90 % give the next three, and the top zone has no upper end.
  expect(zones.zones.map(({ upper }) => upper)).toEqual([133, 147, 161, 175, undefined]);
  // The maximum does lie above the resting rate here, but that alone isn't enough for zones.
  expect(hrThresholdSummary({ hr_max: 40, hr_rest_manual: 30 }).zones.model).toBe('none');
});

it('sends neither an untouched weight nor one without body access', () => {
  // 70.1 kg are about 154.54 lb, so a rounded figure in pounds wouldn't convert back to exactly
  // 70.1. An untouched weight must not count as a change for that reason.
  const initial = profileValues({ weight_kg: 70.1, phone: '1' }, 'imperial');
  expect(profileChanges({ ...initial, phone: '' }, initial, 'imperial', true)).toEqual({
    phone: null,
  });
  // The last argument is the access to body data: without it even a weight that was really edited
  // is dropped.
  expect(profileChanges({ ...initial, weight_kg: '150' }, initial, 'imperial', false)).toEqual({});
});

// Catches a height typed in metres, or as feet and inches with a dot. The imperial range holds the
// whole inches within 50 to 300 cm: 20 in are 50.8 cm and 118 in are 299.72 cm.
it.each([
  ['1.80', 'metric', 'From 50 to 300'],
  ['180', 'metric', false],
  ['5.11', 'imperial', 'From 20 to 118'],
  ['71', 'imperial', false],
] as const)('a height of %s (%s) is refused: %s', (height_cm, units, refusal) => {
  const stored = profileValues({ first_name: 'Ada' }, units);
  const values = { ...stored, height_cm };
  // The language is fixed because the text of the message is compared.
  expect(profileErrors(i18n.getFixedT('en'), values, units, stored).height_cm).toBe(refusal);
  // Once stored, it is no reason to refuse another field.
  expect(profileErrors(i18n.t, values, units, values).height_cm).toBe(false);
});

// Umlauts and an ampersand are fine. What easily comes along when an address is copied is refused:
// angle brackets, a mailto prefix, a closing semicolon or full stop. So is emptying the field.
it.each([
  ['jörg@müller-training.de', true],
  ['a&b@example.de', true],
  ['<info@example.de>', false],
  ['mailto:info@example.de', false],
  ['info@example.de;', false],
  ['info@example.de.', false],
  ['', false],
  // It is stored already, so that it is no reason to refuse another field.
  ['info@example', true],
])('takes "%s" as the address of a client: %s', (email, isTaken) => {
  const stored = profileValues({ first_name: 'Jörg', email: 'info@example' }, 'metric');
  expect(!profileErrors(i18n.t, { ...stored, email }, 'metric', stored).email).toBe(isTaken);
});

// 2 March 2026 is a Monday, so the window holds two full weeks. Two times a day make 28, and a
// pause from the 9th leaves the 2nd to the 8th. Weekdays 1 and 7 are Monday and Sunday: after a
// start on the 3rd, the 8th, 9th and 15th remain. A weekly target counts 3 per week whatever its
// times, and a rule that is missing makes nothing due.
it.each<[HabitSchedule, number]>([
  [{ scheduleKind: 'daily', scheduledTimes: ['08:00', '20:00'] }, 28],
  [{ scheduleKind: 'daily', pausedFrom: '2026-03-09' }, 7],
  [{ scheduleKind: 'weekdays', weekdays: [1, 7], startDate: '2026-03-03' }, 3],
  [{ scheduleKind: 'weekly_target', weeklyTargetCount: 3, scheduledTimes: ['08:00', '20:00'] }, 6],
  [{ scheduleKind: 'rrule', rruleString: 'FREQ=WEEKLY;BYDAY=MO' }, 2],
  [{ scheduleKind: 'rrule' }, 0],
])('%j is due %d times in two weeks', (habit, doses) => {
  expect(scheduledDosesInWindow(habit, '2026-03-02', '2026-03-15')).toBe(doses);
});

it('has a habit that was done on its first day, after its hour, make up for no later one', () => {
  const first = '2026-03-01';
  const row = { startDate: first, createdAt: `${first}T11:00:00Z`, updatedAt: null, endDate: null };
  const habit = { ...row, isActive: true, archivedAt: null, scheduleKind: 'daily' };
  const doses = ['01', '02', '03'].map((day) => ({
    status: 'completed',
    scheduledDate: `2026-03-${day}`,
  }));
  // In UTC the habit was created at 11:00 on the client's clock, four hours after its first dose
  // was due.
  const calendar = { isOff: () => false, timeZone: 'UTC' };
  const bound = onClientCalendar({ ...habit, scheduledTimes: ['07:00'] }, calendar, doses);
  // Four days are due and three were done, hence 75. If the first day weren't due but its dose
  // still counted, 3 of 3 would give 100 and hide the miss on 4 March.
  expect(computeAdherenceInWindow(bound, doses, first, '2026-03-04')).toBe(75);
});

it('counts a frozen dose as met', () => {
  const doses = ['frozen', 'skipped', 'missed'].map((status) => ({
    status,
    scheduledDate: '2026-03-02',
  }));
  // Three days are due and only the frozen dose is met, so 1 of 3 is rounded to 33. Skipped and
  // missed doses don't count.
  expect(
    computeAdherenceInWindow({ scheduleKind: 'daily' }, doses, '2026-03-02', '2026-03-04'),
  ).toBe(33);
});

describe('a goal', () => {
  // A standard goal, since that is the default kind, with race fields filled in all the same. They
  // show that leftover race text isn't stored.
  const values = {
    ...goalValues(),
    current_value: '86',
    race_distance_km: '21.0975',
    race_target_time: '3:30',
  };

  it('starts at its current value, and gets no values while locked', () => {
    // The start is blank and takes the current 86. The blank phase becomes null.
    expect(goalColumns(values)).toMatchObject({
      start_value: 86,
      race_distance_m: null,
      phase_id: null,
    });
    // The column has to be absent: null or 0 would overwrite the stored figure.
    expect(goalColumns(values, { consent_state: 'consent_missing' })).not.toHaveProperty(
      'start_value',
    );
    // A single colon separates hours and minutes, so 3:30 is 3.5 * 3600 = 12,600 seconds.
    expect(goalColumns({ ...values, goal_kind: 'race' })).toMatchObject({
      race_distance_m: 21_097.5,
      race_target_seconds: 12_600,
    });
  });

  // Because 45:00 means 45 hours, it is odd for 10 km, while 0:45 and 45:00:00 say clearly what is
  // meant. Without a distance, 45:00 is still odd but 3:30 isn't. A dot can't be read, and no time
  // at all is allowed.
  it.each([
    ['running', '10', '45:00', true],
    ['running', '10', '0:45', false],
    ['running', '1.5', '5:30', true],
    ['running', '21.0975', '1:55:30', false],
    ['running', '160', '24:00', false],
    ['cycling', '40', '58:30', true],
    ['cycling', '180', '5:30', false],
    ['swimming', '1.5', '25:00', true],
    ['swimming', '3.8', '1:10', false],
    ['running', '', '45:00', true],
    ['running', '', '3:30', false],
    ['running', '', '45:00:00', false],
    ['running', '10', '48.30', true],
    ['running', '10', '', false],
  ])('%s %s km in "%s" has an odd time: %s', (race_sport, race_distance_km, text, isOdd) => {
    const race = { ...values, goal_kind: 'race', race_sport, race_distance_km };
    const errors = goalErrors(i18n.t, { ...race, race_target_time: text }, false);
    expect(Boolean(errors.race_target_time)).toBe(isOdd);
  });

  it('can be saved again with the time that it was saved with', () => {
    const stored = {
      goal_kind: 'race' as const,
      race_sport: 'running',
      race_target_seconds: 162_000,
    };
    // 162,000 seconds are 45 hours. Shown as 45:00 they would be refused, as above, so the form
    // has to write them in a way that its own check accepts.
    const opened = { ...goalValues(stored), deadline: '2031-05-01', title: 'Ultra' };
    expect(goalErrors(i18n.t, opened, false).race_target_time).toBe(false);
    expect(goalColumns(opened)).toMatchObject({ race_target_seconds: 162_000 });
  });

  it('keeps the reading that arrived while its title was edited', () => {
    const opened = { title: 'Lighter', start_value: 90, current_value: 86, target_value: 80 };
    const initial = goalValues(opened);
    const edit = { ...initial, title: 'Race weight', start_value: '' };
    // The saved row already holds 85 while the form still shows 86. The cleared start takes the 86
    // of the form, and the kind is sent along although it wasn't edited.
    const changes = goalChanges(edit, initial, { ...opened, current_value: 85 });
    expect(changes).toMatchObject({ title: 'Race weight', start_value: 86, goal_kind: 'standard' });
    // Untouched in the form, so it is left out and the newer 85 survives.
    expect(changes).not.toHaveProperty('current_value');
  });

  it.each<[GoalValues['status'], GoalValues['status'], unknown]>([
    ['active', 'completed', expect.stringMatching(/^\d{4}-.*Z$/)],
    ['completed', 'active', null],
    ['completed', 'completed', undefined],
  ])('that turns from %s to %s is dated accordingly', (before, status, completed_at) => {
    const saved = { title: 'Lighter', status: before };
    const initial = goalValues(saved);
    // The title changes in each case, so the last row shows that another edit leaves the date
    // alone.
    const changes = goalChanges({ ...initial, title: 'Light', status }, initial, saved);
    expect(changes.completed_at).toEqual(completed_at);
  });

  it('is read and typed in pounds, and stored in kilograms', () => {
    const saved = { unit: 'kg', start_value: 90, current_value: 82, target_value: 76 };
    const initial = shownGoalValues(goalValues(saved), 'imperial');
    // 82 kg are 180.78 lb and 76 kg are 167.55 lb, both shown with one decimal.
    expect(initial).toMatchObject({ unit: 'lb', current_value: '180.8', target_value: '167.6' });
    const edit = { ...initial, target_value: '165' };
    const stored = (shown: GoalValues) => storedGoalValues(shown, saved.unit, 'imperial');
    // Both sides take the same way back. 180.8 lb become about 82.01 kg in each, so the rounding
    // doesn't pass for an edit of the current value.
    const changes = goalChanges(stored(edit), stored(initial), saved);
    expect(changes).toMatchObject({ target_value: expect.closeTo(74.84) });
    expect(changes).not.toHaveProperty('current_value');
  });

  // Spellings of pounds are converted only where the viewer reads a goal in kilograms as pounds:
  // 165 * 0.45359237 = 74.84274105. In the other rows the text stays as typed. The last two
  // columns are the expected unit and value.
  it.each<[UnitSystem, string, string | undefined, string, string]>([
    ['imperial', 'lbs', 'kg', 'kg', '74.84274105'],
    ['imperial', 'Pounds', 'kg', 'kg', '74.84274105'],
    ['metric', 'lbs', 'kg', 'lbs', '165'],
    // As another application may have stored it.
    ['imperial', 'lb', 'lb', 'lb', '165'],
    ['imperial', 'lb', undefined, 'lb', '165'],
  ])(
    'typed by a %s coach in "%s", of a goal in %s, is stored in %s',
    (system, unit, own, ...is) => {
      const typed = { ...goalValues(), unit, target_value: '165' };
      const stored = storedGoalValues(typed, own, system);
      expect([stored.unit, stored.target_value]).toEqual(is);
    },
  );

  it('keeps the target time that a colleague set while its title was edited', () => {
    const opened = { title: 'Marathon', goal_kind: 'race', race_target_seconds: 12_600 };
    const initial = goalValues(opened);
    const edit = { ...initial, title: 'Marathon in Bonn', race_distance_km: '42.195' };
    // The edited distance is joined with the time as it is saved now, 3:25, and not with the 3:30
    // that the form was opened with.
    expect(goalChanges(edit, initial, { ...opened, race_target_seconds: 12_300 })).toMatchObject({
      title: 'Marathon in Bonn',
      race_distance_m: 42_195,
      race_target_seconds: 12_300,
    });
  });

  it('has figures in one kind only: a race stores none, and leaves none when it becomes another goal', () => {
    const weight = { title: 'Fit', start_value: 90, current_value: 82, target_value: 76 };
    const saved = { ...weight, unit: 'kg', linked_metric_keys: '["body_weight"]' };
    const initial = goalValues(saved);
    const blank = { start_value: 0, current_value: 0, target_value: 0, unit: '' };
    // The figures of a race are an explicit 0. A blank would fall back to the saved 90, 82 and 76.
    expect(goalChanges({ ...initial, goal_kind: 'race' }, initial, saved)).toMatchObject({
      ...blank,
      linked_metric_keys: null,
    });
    // The row still holds the old figures, but a race opens with blank ones, so turning it into a
    // standard goal asks for them again.
    const race = { ...saved, goal_kind: 'race' };
    const standard = { ...goalValues(race), goal_kind: 'standard' };
    expect(goalErrors(i18n.t, standard, false)).toMatchObject({
      current_value: expect.any(String),
      target_value: expect.any(String),
    });
    const typed = { ...standard, current_value: '0', target_value: '10' };
    // Compared with the race, a current value of 0 and an empty unit look unchanged. They are sent
    // because the kind changed; otherwise 82 and kg would stay in the row.
    expect(goalChanges(typed, goalValues(race), race)).toMatchObject({
      ...blank,
      target_value: 10,
    });
  });

  it('on what adds up is one for the total of a day, until another metric is linked', () => {
    const blank = goalValues();
    const water = { metric_key: 'daily_water_ml', latest: 2000 };
    const derived = prefillFromMetric(blank, {}, water, false);
    expect(derived).toMatchObject({ reducer: 'sum', reducer_window_days: '1' });
    const weight = { metric_key: 'body_weight', latest: 82 };
    const linked = { ...blank, ...derived };
    // The reducer still holds what the water had filled in, so it may be replaced. The average
    // below was chosen by hand and is kept.
    expect(prefillFromMetric(linked, derived, weight, false)).toMatchObject({ reducer: 'latest' });
    const chosen = { ...linked, reducer: 'average' };
    expect(prefillFromMetric(chosen, derived, weight, false)).not.toHaveProperty('reducer');

    const saved = goalValues(goalColumns({ ...linked, linked_metric_keys: ['daily_water_ml'] }));
    // After reopening nothing is known to be derived, so a sum over one day is recognised as one
    // of the two defaults.
    expect(prefillFromMetric(saved, {}, weight, false)).toMatchObject({ reducer: 'latest' });
    expect(goalColumns({ ...saved, linked_metric_keys: [] })).toMatchObject({ reducer: 'latest' });
  });

  it('for steps is reached by walking, not by resting, also after a day above its target', () => {
    const steps = { metric_key: 'steps', category: 'activity', latest: 11_050 };
    // The start is 0 and not the latest 11,050. From there, a target of 10,000 would lie below the
    // start and turn the goal into one for fewer steps.
    const goal = { ...goalValues(), ...prefillFromMetric(goalValues(), {}, steps, false) };
    const after = (current: number) =>
      proximityOf({ ...goalColumns({ ...goal, target_value: '10000' }), current_value: current });
    expect([3000, 9000, 12_000].map(after)).toMatchObject([
      { fraction: 0.3, reached: false },
      { fraction: 0.9, reached: false },
      { fraction: 1, reached: true },
    ]);
  });

  it('takes a reading into blank and derived fields, never under another unit', () => {
    // A reading of 0 is a value and must not be taken for a blank.
    const waist = { unit: 'cm', latest: 0 };
    const derived = { unit: 'kg', category: 'progress', start_value: '90' };
    expect(prefillFromMetric({ ...values, ...derived }, derived, waist, false)).toMatchObject({
      unit: 'cm',
      start_value: '0',
    });
    // This metric has no unit and its category has no counterpart among goals. Both fields are
    // emptied, as the kg and progress of the metric before would be wrong here.
    const mood = { unit: '', category: 'wellness', latest: 8 };
    expect(prefillFromMetric({ ...values, ...derived }, derived, mood, false)).toMatchObject({
      unit: '',
      category: '',
    });
    // The unit was typed and differs from that of the metric, so the blank start stays blank:
    // centimetres would be read as inches.
    const filled = Object.keys(prefillFromMetric({ ...values, unit: 'in' }, {}, waist, false));
    expect(filled).not.toContain('start_value');
  });
});
