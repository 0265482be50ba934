/*
 * Checks finished pages of the feed against rows stored with `given`: order and paging, the limits
 * of days, which rows count as events, their texts, and the figures that a second query adds.
 * `page` takes a new frame at each call, so a test has to store its rows and set its time zone
 * first, while `wholeFeed` follows the cursors to the end. In this frame today is 2026-08-12 and
 * the client's clock is six hours behind UTC, which the expected days and times rest on.
 */
import { testId } from '@main/testing/test-id';
import type { ActivityFeedRow } from '@shared/activity/activity-feed';
import { pastCopyOf } from '@shared/sdk/past-copies';
import type { TableName } from '@shared/sdk/schema/tables';
import { expect, it, onTestFinished, vi } from 'vitest';
import { CLIENT, eachClient } from '../testing/each-client';
import { inFeedOrder } from './cursor';
import { buildFeedPage } from './feed-page';

const { given, frame } = eachClient();

type Args = Parameters<typeof buildFeedPage>[1];
const page = (args: Args = {}) => buildFeedPage(frame(), args, new Map());

/**
 * The other arguments go along unchanged, since a cursor holds a position but no filters. The
 * recursion ends only with a null cursor, so one that didn't advance would show up as endless
 * recursion.
 */
function wholeFeed(args: Args): ActivityFeedRow[] {
  const { rows, nextCursor: cursor } = page(args);
  return [...rows, ...(cursor ? wholeFeed({ ...args, cursor }) : [])];
}

/**
 * For the client, 15:00Z is 09:00 of the same day.
 */
const [AT, DAY] = ['2026-08-10T15:00:00Z', '2026-08-10'];

// With a limit of 1 each row is the edge of a page, and 40 takes in the whole feed at once.
it.each([1, 2, 3, 40])('loses and repeats nothing among ties, with pages of %i', (limit) => {
  // Six times within one second, with and without a fraction and in two spellings of UTC, so that
  // the text in the table can't stand in for the order in time.
  const ofOneSecond = [
    AT,
    AT,
    AT,
    AT,
    '2026-08-10T15:00:00.250Z',
    '2026-08-10T15:00:00.250900+00:00',
  ];
  given(
    'client_notes',
    ...[...ofOneSecond, '2026-07-01T08:00:00Z'].map((created_at) => ({ created_at })),
  );
  // Four of the five logs are of one day, one of them spelled as a midnight. They share a sort
  // time, which leaves only the event id to part them.
  given(
    'cycle_logs',
    ...[DAY, `${DAY}T00:00:00Z`, DAY, DAY, '2026-08-09'].map((log_date) => ({ log_date })),
  );
  given(
    'habit_completions',
    { completed_at: AT },
    { scheduled_date: DAY },
    { completed_at: '2026-08-10T06:00:00Z' },
  );
  // The stride of ten days that ends on 2026-08-10 begins on 2026-08-01. The entries lie on both
  // of its edges, just outside it and, for 2025, beyond a long gap.
  given(
    'nutrition_entries',
    ...[DAY, '2026-08-01', '2026-07-31', '2025-01-01'].map((entry_date) => ({ entry_date })),
  );
  // Covers sessions with a start on the scheduled day, a day after it and ten days before it, and
  // two that have only the day.
  given(
    'workout_sessions',
    ...[AT, '2026-08-11T15:00:00Z', null, null].map((started_at) => ({
      ...{ status: 'completed', scheduled_date: DAY, started_at },
    })),
    { status: 'completed', scheduled_date: '2026-08-20', started_at: AT },
  );
  // 7 notes, 5 cycle logs, 3 habits, 4 meals and 5 sessions make 24 rows.
  const rows = wholeFeed({ limit });
  expect(rows).toHaveLength(24);
  expect(new Set(rows.map((row) => row.event_id)).size).toBe(24);
  expect(rows).toEqual(rows.toSorted(inFeedOrder));
});

it("cuts days and ranges on the client's calendar", () => {
  // On the client's clock these are 20:00 on the 10th, 11th and 12th, each a day earlier than the
  // date in UTC.
  const evenings = ['2026-08-11T02:00:00Z', '2026-08-12T02:00:00Z', '2026-08-13T02:00:00Z'];
  given('workout_sessions', ...evenings.map((started_at) => ({ status: 'completed', started_at })));
  given('nutrition_entries', { entry_date: '2026-08-11T00:00:00Z' }, { entry_date: '2026-08-13' });
  const moments = (args: Args) => page(args).rows.map(({ day, time }) => `${day} ${time}`);
  // The meal has no time and sorts at the start of its day, so it stands below the session of
  // 20:00.
  expect(moments({ from: '2026-08-11', to: '2026-08-11' })).toEqual([
    '2026-08-11 20:00',
    '2026-08-11 null',
  ]);
  // The last day of the calendar has to work as an open end. The meal of the 13th stays out
  // because an event with only a day can't be later than today.
  expect(moments({ from: '2026-08-12', to: '9999-12-31' })).toEqual(['2026-08-12 20:00']);
  expect(moments({ from: '2026-08-12', to: '2026-08-10' })).toEqual([]);
  // A cursor that can't be decoded counts as none and gives the first page.
  expect(page({ cursor: 'bm9uc2Vuc2U' })).toEqual(page());
});

it('reads the clock of this machine for a client without a time zone', () => {
  vi.stubEnv('TZ', 'Asia/Tokyo');
  // Undone also when the test fails, so that the tests after it keep their own time zone.
  onTestFinished(() => void vi.unstubAllEnvs());
  given('profiles', { id: CLIENT, timezone: null });
  const minuteBefore = new Date(Date.parse(AT) - 60_000).toISOString();
  given('client_notes', { created_at: AT }, { created_at: minuteBefore });
  // In Tokyo the first is from the next day, under which no figure of this client counts it.
  expect(page().rows).toMatchObject([
    { day: DAY, time: null },
    { day: DAY, time: '23:59' },
  ]);
});

// Both entries have the same instant, so only the source can make the difference.
it('gives no time to what a trainer typed for a day', () => {
  const weight = { metric_key: 'body_weight', measured_at: AT, value_number: 80 };
  const sources = ['trainer', 'manual'];
  given('metric_entries', ...sources.map((source_type) => ({ ...weight, source_type })));
  expect(page().rows).toMatchObject([{ time: null }, { time: expect.any(String) }]);
});

// One field keeps each of these out: a status, a prediction, a match with a session, a deletion, a
// missing completion time, a template or the kind of metric and source.
it("leaves out rows that aren't events", () => {
  given('workout_sessions', { status: 'planned', started_at: AT });
  given('cycle_periods', { start_date: DAY, is_predicted: true });
  given('external_workouts', { started_at: AT, matched_session_id: testId(1) });
  given('survey_completions', { completed_at: AT, deleted_at: AT }, { scheduled_date: DAY });
  given('phases', { start_date: DAY, is_template: true });
  given(
    'metric_entries',
    { metric_key: 'steps', source_type: 'health_connect', measured_at: AT },
    { metric_key: 'cardiovascular_day_input', source_type: 'formula', measured_at: AT },
  );
  expect(page()).toEqual({ rows: [], nextCursor: null });
});

// The recordings start a minute apart and overlap. Once the watch's one is matched with a session,
// the phone's one must go as well, although it has no match of its own.
it.each([
  [{}, 1],
  [{ matched_session_id: testId(1) }, 0],
])('shows a run once that watch and phone have recorded, the watch with %j', (match, count) => {
  const phone = { started_at: '2026-08-11T15:00:00Z', duration_s: 1800 };
  const watch = { started_at: '2026-08-11T15:01:00Z', duration_s: 1860, ...match };
  given('external_workouts', phone, watch);
  expect(page().rows).toHaveLength(count);
});

// The last column is title and subtitle around a bar, where a missing subtitle reads "null".
// Figures are worked out from the row: 3930 s over 5 km are 786 s for each, hence 13:06 /km, and
// 12.3 km in half an hour are 24.6 km/h.
it.each<[TableName, object, string, string]>([
  [
    'workout_sessions',
    { status: 'in-progress', workout_id: testId(1), started_at: AT },
    'de',
    'Push (läuft) | 0 Übungen · 0/0 Sätze',
  ],
  [
    'workout_sessions',
    {
      status: 'in_progress',
      started_at: AT,
      completed_at: AT,
      total_volume_kg: '1200.4',
      overall_rpe: 7.5,
    },
    'en',
    'Workout | 0 exercises · 0/0 sets · 1,200 kg · RPE 7.5',
  ],
  [
    'habit_completions',
    { habit_id: testId(1), status: 'completed', scheduled_date: DAY, value_number: 1800 },
    'en',
    'Drink completed | 1,800',
  ],
  [
    'habit_completions',
    { habit_id: testId(1), status: 'FROZEN', scheduled_date: DAY, note: ' ill ' },
    'de',
    'Drink pausiert | ill',
  ],
  [
    'client_goals',
    { title: 'Cut', created_at: AT, target_value: '75', unit: 'kg' },
    'en',
    'New goal: Cut | — → 75 kg',
  ],
  [
    'client_goals',
    {
      ...{ title: 'Cut', created_at: AT, start_value: 0, target_value: 72, unit: 'kg' },
      consent_state: 'consent_missing',
    },
    'de',
    'Neues Ziel: Cut | — → 72 kg',
  ],
  [
    'client_goals',
    {
      ...{ title: 'Waist', created_at: AT, start_value: 0, current_value: 0, target_value: 95 },
      ...{ unit: 'cm', linked_metric_keys: '["waist"]' },
    },
    'en',
    'New goal: Waist | — → 95 cm',
  ],
  [
    'client_goals',
    { title: 'Marathon', goal_kind: 'race', completed_at: AT, current_value: 0, target_value: 0 },
    'en',
    'Goal reached: Marathon | null',
  ],
  ['survey_completions', { status: 'SKIPPED', completed_at: AT }, 'de', 'Check-in | ausgelassen'],
  [
    'nutrition_entries',
    { entry_date: DAY, meal_type: '1', calories: '639.6', protein_g: 42, fat_g: 0 },
    'en',
    'Lunch | 1 item · 640 kcal · P42 F0',
  ],
  ['nutrition_entries', { entry_date: DAY, meal_type: 'snack' }, 'de', 'Snack | 1 Eintrag'],
  [
    'metric_entries',
    { metric_key: 'sauna', source_type: 'manual', measured_at: AT, value_boolean: false },
    'de',
    'Sauna | Nein',
  ],
  [
    'client_notes',
    { content: 'Call  back', category: 'Follow-up', created_at: AT },
    'de',
    'Notiz hinzugefügt | Call back · Wiedervorlage',
  ],
  [
    'phases',
    { name: 'Winter', intent: 'bulk', start_date: DAY, is_template: false },
    'de',
    'Phase gestartet: Winter | Masseaufbau',
  ],
  [
    'cycle_logs',
    { log_date: DAY, mood: 'calm', symptoms: '["cramps"," acne"]' },
    'de',
    'Zyklus-Eintrag | Ruhig · Krämpfe, Akne',
  ],
  // As older apps stored them.
  [
    'cycle_logs',
    { log_date: DAY, symptoms: 'cramps, acne' },
    'de',
    'Zyklus-Eintrag | Krämpfe, Akne',
  ],
  // Its last day is still running.
  [
    'phases',
    { name: 'Winter', start_date: DAY, end_date: '2026-08-12', is_template: false },
    'de',
    'Phase gestartet: Winter | bis 12.08.2026',
  ],
  [
    'external_workouts',
    {
      started_at: AT,
      activity_type: 'night-hike',
      distance_m: 5000,
      duration_s: 3930,
      avg_hr: 120.6,
    },
    'en',
    'Night Hike | 1:05:30 · 5 km · 13:06 /km · Ø 121 bpm',
  ],
  [
    'external_workouts',
    { started_at: AT, activity_type: 'GPX', distance_m: 12_300, duration_s: 1800 },
    'de',
    'GPX | 30:00 · 12,3 km · 24,6 km/h',
  ],
])('describes a row of %s: %j', (table, row, language, expected) => {
  // Both are deleted, yet older events still need their names. The blanks around "Push" must not
  // reach the title.
  given('workouts', { id: testId(1), name: ' Push ', deleted_at: AT });
  given('habits', { id: testId(1), name: 'Drink', metric_key: 'daily_water_ml', deleted_at: AT });
  given(table, row);
  // Comparing the whole list also proves that the row gives no second event, such as an end for
  // the phase that runs until today.
  expect(page({ language }).rows.map(({ title, subtitle }) => `${title} | ${subtitle}`)).toEqual([
    expected,
  ]);
});

// One id stands for two habits in turn: Drink up to and including DAY, Walk from the day after.
// The unit must change along with the name, or 2000 steps would read as millilitres.
it('names a habit and its unit as they were on the day, also after it became another', () => {
  const drink = { id: testId(1), user_id: CLIENT, name: 'Drink', metric_key: 'daily_water_ml' };
  const walk = { ...drink, name: 'Walk', metric_key: 'steps' };
  const past = pastCopyOf('habits', drink, walk, { until: DAY, now: AT });
  given('habits', walk, past ?? {});
  const done = { habit_id: drink.id, status: 'completed', value_number: 2000 };
  given('habit_completions', { ...done, scheduled_date: DAY });
  given('habit_completions', { ...done, scheduled_date: '2026-08-11' });
  const units = page().rows.map(({ title, payload }) => [title, 'unit' in payload && payload.unit]);
  expect(units).toEqual([
    ['Walk completed', ''],
    ['Drink completed', 'mL'],
  ]);
});

it('counts the missed doses of a day without any log, but none of today', () => {
  const [plan_id, plan_item_id] = [testId(1), testId(2)];
  given('supplement_plans', { id: plan_id, status: 'active', start_date: DAY });
  given('supplement_plan_items', {
    id: plan_item_id,
    plan_id,
    scheduled_times: ['08:00', '12:00', '18:00'],
  });
  const dose = (scheduled_date: string, scheduled_time: string) => ({
    plan_item_id,
    scheduled_date,
    scheduled_time,
    status: 'COMPLETED',
  });
  given(
    'supplement_completions',
    { ...dose(DAY, '08:00'), status: 'SKIPPED', updated_at: '2026-08-11T08:00:00Z' },
    // Corrects the one before, in the other word for it.
    { ...dose(DAY, '08:00'), status: 'TAKEN', updated_at: '2026-08-11T09:00:00Z' },
    dose(DAY, '09:00'),
    dose('2026-01-05', '08:00'),
  );
  // Newest first: today has nothing missed yet, and the 11th lacks all three doses. On the 10th
  // the later word makes 08:00 taken, 09:00 isn't in the plan and counts as additional, and 12:00
  // and 18:00 are missed. The day in January is before the plan began, so there is no total to set
  // it against.
  expect(page().rows.map((row) => row.subtitle)).toEqual([
    '0/3 taken',
    '0/3 taken · 3 missed',
    '1/3 taken · 1 taken additionally · 2 missed',
    '1 taken',
  ]);
});

const typed =
  (metric_key: string) =>
  ([measured_at, value_number]: readonly [string, number]) => ({
    metric_key,
    source_type: 'manual',
    measured_at,
    value_number,
  });

// 03:00Z on the 4th is still the 3rd for the client. The week up to the 10th therefore holds 76
// and 75.8, with a mean of 75.9, and 75 alone falls into the week before.
it('sets a measurement against the week before, also beyond the page', () => {
  const weights = [
    [AT, 76],
    ['2026-08-04T15:00:00Z', 75.8],
    ['2026-08-04T03:00:00Z', 75],
  ] as const;
  given('metric_entries', ...weights.map(typed('body_weight')));
  expect(page({ limit: 1 }).rows).toMatchObject([
    { subtitle: '76 · Ø7d 75.9', payload: { prev_avg_7d: 75, trend: 'up' } },
  ]);
});

// Water adds up within a day: 1800 and 700 give a mean of 1250. Of the weights of a day the latest
// counts, so 700 and 700 give 700 and the 1100 of the morning has no effect.
it.each([
  ['daily_water_ml', 1250],
  ['body_weight', 700],
])('averages the days of %s, as the cards beside the feed do', (key, rolling_avg_7d) => {
  const readings = [
    [AT, 700],
    ['2026-08-09T12:00:00Z', 700],
    ['2026-08-09T08:00:00Z', 1100],
  ] as const;
  given('metric_entries', ...readings.map(typed(key)));
  expect(page({ limit: 1 }).rows).toMatchObject([{ payload: { rolling_avg_7d } }]);
});
