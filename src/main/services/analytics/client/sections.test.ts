/*
 * Tests the workout, progress, streak, nutrition, communication, contract and goal figures by
 * giving small hand-made rows to their compute functions. Most rows are placed relative to one
 * fixed moment, noon on 19 August 2026, through the helpers ago and iso. That noon is local, so
 * the client's time zone is taken from the machine and the calendar days come out the same
 * wherever the tests run. Many cases compare with toMatchObject, which ignores the fields they
 * don't name.
 */
import type { ContractFields } from '@shared/contracts/contract-life';
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { firstInstantOfDay } from '@shared/days/zoned-clock';
import { describe, expect, it } from 'vitest';
import type { ClientData } from './client-data';
import { computeCommunicationAnalytics } from './communication-section';
import { computeContractAnalytics } from './contract-section';
import { computeGoalAnalytics } from './goal-section';
import { computeNutritionAnalytics } from './plan-sections';
import { progressEntriesOf } from './progress-entries';
import { classifyMetricCategory, computeProgressAnalytics } from './progress-section';
import type { SessionSet } from './session-detail';
import { calculateStreaks } from './streaks';
import { computeWorkoutAnalytics } from './workout-section';

/** Noon of a Wednesday on this machine. */
const now = new Date(2026, 7, 19, 12).getTime();
/**
 * Has to be the calendar day of `now`; the functions take both and don't derive one from the other
 * here.
 */
const today = '2026-08-19';
/**
 * The zone must be the machine's, because `now` is built from local parts. With a fixed zone, noon
 * here could fall on another day there.
 */
const client = { now, today, timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone };
/**
 * Takes fractions, too: 0.1 is 2.4 hours before noon and so still today.
 */
const ago = (days: number) => now - days * DAY_MS;
const iso = (days: number) => new Date(ago(days)).toISOString();

describe('workouts', () => {
  const set = (actual_weight_kg: number, actual_reps: number, more = {}): SessionSet => ({
    id: '',
    status: 'completed',
    actual_weight_kg,
    actual_reps,
    ...more,
  });

  // Without a machine the exercise gets null as its variant.
  type Trained = [daysAgo: number, sets: SessionSet[], machine?: string];
  const analyse = (...sessions: Trained[]) => analyseAfter([], ...sessions);

  // Builds both views of the same training: the session rows and the exercises performed in them,
  // joined by an id made from the days ago. Two sessions in one test therefore need different
  // offsets.
  function analyseAfter(earlierRecords: ClientData['earlierRecords'], ...sessions: Trained[]) {
    const rows = sessions.map(([days]) => ({ id: `s${days}`, status: 'completed', at: ago(days) }));
    const performed = sessions.map(([days, sets, machine = null]) => ({
      sessionId: `s${days}`,
      at: ago(days),
      exerciseId: 'press',
      equipmentVariantId: machine,
      name: 'Press',
      engagements: [
        { group: 'Chest', percent: 60 },
        { group: 'Arms', percent: 40 },
      ],
      sets,
    }));
    // These two are only among all sessions, not among the completed ones. The one from today may
    // still be finished, so the tests expect a single incomplete workout.
    const unfinished = [2, 0].map((days) => ({ id: '', status: 'in_progress', at: ago(days) }));
    return computeWorkoutAnalytics({
      workoutSessions: [...rows, ...unfinished],
      completedSessions: rows,
      performed,
      earlierRecords,
      contracts: [],
      ...client,
    });
  }

  it('divides the lifted weight by the sessions in which weight was lifted', () => {
    // Two of the four sessions lifted weight, so 9000 is divided by 2. Dividing by all four would
    // give 2250.
    const sessions = [4000, null, 5000, 0].map((total_volume_kg, index) => ({
      ...{ id: '', status: 'completed', at: ago(index) },
      total_volume_kg,
    }));
    expect(
      computeWorkoutAnalytics({
        workoutSessions: sessions,
        completedSessions: sessions,
        performed: [],
        earlierRecords: [],
        contracts: [],
        ...client,
      }).volume.avgVolumePerSession.current,
    ).toBe(4500);
  });

  // The figures are sessions times 7 over the days that count. A start on 10 August makes ten days
  // with today, hence 14 / 10, and one on the 17th is still counted as a full week. A start on 25
  // June covers the thirty days before the last thirty only in part, and 0 is expected for them. A
  // start in the future is disregarded, so it gives the same as one long ago.
  it.each([
    // A first week isn't over yet.
    ['2026-08-17', 2, 0],
    ['2026-08-10', 14 / 10, 0],
    ['2026-06-25', 14 / 30, 0],
    // It is only being prepared.
    ['2026-09-01', 14 / 30, 7 / 30],
    ['2026-06-01', 14 / 30, 7 / 30],
  ])('of a client since %s are %d a week after %d', (start_date, ...is) => {
    // Two sessions fall in the last thirty days and one, 35 days ago, in the thirty before.
    const sessions = [35, 2, 0].map((days) => ({ id: '', status: 'completed', at: ago(days) }));
    const { summary } = computeWorkoutAnalytics({
      workoutSessions: sessions,
      completedSessions: sessions,
      performed: [],
      earlierRecords: [],
      contracts: [{ id: 'c', status: 'active', start_date }],
      ...client,
    });
    const { current, previous } = summary.avgSessionsPerWeek;
    // The figures are fractions such as 14 / 30, which needn't be equal to the last digit.
    expect([current, previous]).toEqual(is.map((figure) => expect.closeTo(figure)));
  });

  it('are no more a week because the contract was only made today', () => {
    // All three lie before the contract's start. Counted from that start they would be 3 in one
    // week; the expected 1 fits the 21 days since the first session.
    const sessions = [20, 13, 6].map((days) => ({ id: '', status: 'completed', at: ago(days) }));
    const { summary } = computeWorkoutAnalytics({
      workoutSessions: sessions,
      completedSessions: sessions,
      performed: [],
      earlierRecords: [],
      contracts: [{ id: 'c', status: 'active', start_date: today }],
      ...client,
    });
    expect(summary.avgSessionsPerWeek.current).toBe(1);
  });

  it('have a day of rest between Monday and Wednesday evening, however early the second begins', () => {
    // Each session starts half an hour earlier than the one before, so they are 47.5 hours apart.
    // In whole 24-hour days that is one and leaves no rest day; on the calendar Monday and
    // Wednesday have one between them.
    const sessions = ['2026-08-10T18:00:00Z', '2026-08-12T17:30:00Z', '2026-08-14T17:00:00Z'].map(
      (start) => ({ id: start, status: 'completed', started_at: start, at: Date.parse(start) }),
    );
    const { patterns } = computeWorkoutAnalytics({
      workoutSessions: sessions,
      completedSessions: sessions,
      performed: [],
      earlierRecords: [],
      contracts: [],
      ...client,
    });
    expect(patterns.restDayPattern).toBe(1);
  });

  it('keeps one record for each machine, dated by the session that first set it', () => {
    // The heavier 90 is the record, although 60 for 30 moves more in total. Lifting 90 again five
    // days ago doesn't change its date, and the 200 of a drop set or in plates is no record. The
    // other machine keeps its own, lighter one.
    const { intensity } = analyse(
      [40, [set(60, 30), set(90, 10)]],
      [
        5,
        [
          set(90, 10),
          set(200, 1, { is_dropset: true }),
          set(200, 1, { load_display_unit: 'plate' }),
        ],
      ],
      [3, [set(50, 5)], 'machine'],
    );
    expect(intensity.personalRecords).toMatchObject([
      { weight: 90, date: iso(40) },
      { weight: 50 },
    ]);
    // The 90 was first set 40 days ago, so only the machine's record is recent.
    expect(intensity.recentPRs).toMatchObject([{ weight: 50 }]);
  });

  it('calls nothing a record that is lighter than what the client once lifted', () => {
    // The earlier record is 200 days old. At 120 it stands against the 90 lifted now and nothing
    // is recent; at 80 it is beaten and the 90 is.
    const recordsAfter = (max_weight_kg: number) => {
      const lifted = { exercise_id: 'press', max_weight_kg, reps_at_max: 5, achieved_at: iso(200) };
      return analyseAfter([{ id: '', ...lifted }], [5, [set(90, 10)]]).intensity;
    };
    expect(recordsAfter(120)).toMatchObject({
      personalRecords: [{ weight: 120, date: iso(200) }],
      recentPRs: [],
    });
    expect(recordsAfter(80)).toMatchObject({ recentPRs: [{ weight: 90 }] });
  });

  it("include tomorrow's that was done today", () => {
    // Planned for tomorrow but done 2.4 hours ago. Going by the planned day would put it in the
    // future and outside the last thirty days.
    const ahead = { id: '', status: 'completed', scheduled_date: addDays(today, 1), at: ago(0.1) };
    const { summary } = computeWorkoutAnalytics({
      workoutSessions: [ahead],
      completedSessions: [ahead],
      performed: [],
      earlierRecords: [],
      contracts: [],
      ...client,
    });
    expect(summary).toMatchObject({ daysSinceLastWorkout: 0, totalSessions30d: 1 });
  });

  it("counts days and months on the client's calendar, not in hours", () => {
    // Fifteen hours before noon is nine in the evening of the day before, so that session is one
    // day ago though less than 24 hours have passed. Of the two from 29 days back, the one ten
    // hours before noon falls on the thirtieth day and counts; the one fifteen hours before falls
    // on the day before that and doesn't.
    const night = 15 / 24;
    const { summary } = analyse([29 + 10 / 24, []], [29 + night, []], [night, []]);
    expect(summary).toMatchObject({ daysSinceLastWorkout: 1, totalSessions30d: 2 });
  });

  it('spreads working volume over muscle groups, and counts rest days and unfinished sessions', () => {
    // The working set gives 1000, split 60 to 40; the 400 of the warm-up is left out. The sessions
    // were on Monday, Wednesday and Friday, with one day of rest between each two. Three completed
    // and one unfinished session make 75 %.
    expect(
      analyse([9, [set(100, 10), set(40, 10, { is_warmup: true })]], [7, []], [5, []]),
    ).toMatchObject({
      summary: { adherenceRate: 75, daysSinceLastWorkout: 5 },
      volume: {
        volumeByMuscleGroup: [
          { group: 'Chest', volume: 600, sessions: 1 },
          { group: 'Arms', volume: 400 },
        ],
      },
      patterns: {
        restDayPattern: 1,
        incompleteWorkouts: 1,
        preferredDays: ['Monday', 'Wednesday', 'Friday'],
      },
    });
  });
});

describe('progress', () => {
  // The first two values are typed by hand and any third comes from a sensor. With the default
  // days the gaps are 7 and 12 days.
  const entries = (values: readonly (number | null)[], daysAgo = [20, 13, 1]) =>
    progressEntriesOf(
      values.map((value_number, index) => ({
        id: String(index),
        metric_key: 'k',
        measured_at: iso(daysAgo[index] ?? 0),
        source_type: index < 2 ? 'manual' : 'apple_health',
        value_number,
      })),
    );

  // A change of 5 % is still stable, one of 6.25 % isn't. The null is skipped, so 85 stays the
  // last value. From -10 to -5 the value rises, and the percentage has no sign. From 0 there is a
  // direction but no ratio.
  it.each([
    [[80, 84], 'stable', 5],
    [[80, 75], 'declining', 6.25],
    [[80, 85, null], 'improving', 6.25],
    [[-10, -5], 'improving', 50],
    [[0, 9], 'improving', 0],
  ])('%j is %s', (values, trend, changePercent) =>
    expect(computeProgressAnalytics(entries(values), client).trends).toMatchObject([
      { trend, changePercent },
    ]),
  );

  it('forgets a mistyped value once the right one is typed for the same day', () => {
    // The 638 was entered 2.4 hours before the 63.8, both today. The day keeps the later value,
    // and the trend never sees the mistake.
    const [trend] = computeProgressAnalytics(entries([64, 638, 63.8], [9, 0.1, 0]), client).trends;
    expect(trend?.history.map(({ value }) => value)).toEqual([64, 63.8]);
  });

  it('compares whole days of steps, which two devices count and which today still grow', () => {
    // On each day the two devices count the same steps, so 8000 and 6000 mustn't add up to 14000.
    // Today's 300 would look like a collapse if it were compared with full days.
    const steps = [
      [2, 'watch', 8000],
      [2, 'phone', 6000],
      [1, 'watch', 8100],
      [1, 'phone', 2000],
      [0, 'watch', 300],
    ] as const;
    const rows = steps.map(([daysAgo, source_id, value_number], index) => ({
      id: String(index),
      metric_key: 'steps',
      measured_at: iso(daysAgo),
      source_type: 'apple_health',
      source_id,
      value_number,
    }));
    // All five rows count as entries, but only two whole days make the trend: from 8000 to 8100 is
    // 1.25 %, so stable.
    expect(computeProgressAnalytics(progressEntriesOf(rows), client)).toMatchObject({
      summary: { totalEntries: 5 },
      trends: [{ startValue: 8000, currentValue: 8100, trend: 'stable', dataPoints: 2 }],
    });
  });

  it('ends a run after more than a week, and dates the last entry by hand', () => {
    // A gap of exactly 7 days keeps the run going and one of 12 ends it, which gives 2 and then 1.
    // Yesterday's entry came from a sensor, so the last one by hand is 13 days old.
    expect(computeProgressAnalytics(entries([1, 1, 1]), client).summary).toMatchObject({
      longestStreak: 2,
      currentStreak: 1,
      daysSinceLastEntry: 13,
    });
  });

  // 'sleep time' would suit wellness too, but performance is tested earlier and matches 'time'. In
  // 'lean body mass kg' the words of 'lean mass' aren't next to each other, so nothing matches.
  it.each([
    ['body weight kg', 'bodyWeight'],
    ['deadlift weight', 'performance'],
    ['sleep time', 'performance'],
    ['lean body mass kg', 'other'],
  ])('%s belongs to %s', (name, category) => expect(classifyMetricCategory(name)).toBe(category));
});

// The meal was on the 17th and the dose is due on the 18th, with the 19th as today. A taken dose
// makes a run of 2 that is still active. A skipped one ends it even though it has a completion
// time, so the status decides. A dose whose item isn't among the client's items fills no day,
// which leaves yesterday empty.
it.each([
  ['taken', { status: 'TAKEN' }, { current: 2, isActive: true }],
  [
    'skipped',
    { status: 'SKIPPED', completed_at: iso(1) },
    { current: 0, longest: 1, isActive: false },
  ],
  ['of a deleted plan', { status: 'TAKEN', plan_item_id: 'gone' }, { current: 0 }],
])("yesterday's dose, %s, after a logged meal", (_, dose, streak) => {
  // The third streak is the one that joins diary entries and doses.
  const [, , adherence] = calculateStreaks({
    completedSessions: [],
    progressEntries: [],
    nutritionEntries: [{ id: '', entry_date: '2026-08-17T00:00:00Z' }],
    supplementItems: [{ id: 'item' }],
    supplementCompletions: [
      { id: '', plan_item_id: 'item', scheduled_date: '2026-08-18', ...dose },
    ],
    ...client,
  });
  expect(adherence).toMatchObject(streak);
});

// In Auckland the three days end with today, in Honolulu with yesterday. Both runs are expected to
// be 3, so a day that is still going on doesn't end a run by being empty.
it.each([
  ['Pacific/Auckland', '2026-08-20', ['2026-08-18', '2026-08-19', '2026-08-20']],
  ['Pacific/Honolulu', '2026-08-18', ['2026-08-15', '2026-08-16', '2026-08-17']],
])('the runs of a client in %s are those of the days there', (timeZone, today, days) => {
  // Each session lies in the last millisecond of its day in the client's zone. In Honolulu that is
  // already the next day in UTC, so a reading by UTC date would shift the run.
  const streaks = calculateStreaks({
    completedSessions: days.map((day) => ({
      id: '',
      at: firstInstantOfDay(addDays(day, 1), timeZone).getTime() - 1,
    })),
    // Days that a device has added up, dated as the mirror keeps them.
    progressEntries: days.map((civilDay) => {
      // Noon in UTC is midnight of the next day in Auckland in August. The stored civil day has to
      // win over the timestamp, or the run would move by a day.
      const timestamp = `${civilDay}T12:00:00Z`;
      const sample = { civilDay, timestamp, value: 1, sourceId: null, sourceType: null };
      return { at: Date.parse(timestamp), sample };
    }),
    // Tomorrow's breakfast is logged already.
    nutritionEntries: [...days, addDays(today, 1)].map((entry_date) => ({ id: '', entry_date })),
    supplementItems: [],
    supplementCompletions: [],
    timeZone,
    today,
  });
  // One figure each for training, measurements and the diary. Tomorrow's breakfast must not make
  // the last one 4.
  expect(streaks.map(({ current }) => current)).toEqual([3, 3, 3]);
});

it('covers a day once, however many nutrition plans overlap on it', () => {
  // The first plan is open-ended and covers the five days of the second, which therefore add
  // nothing. The third starts tomorrow: it counts as a plan and has a type, but covers no day yet.
  // Its data is JSON text, which has to be read like an object.
  const nutritionPlans = [
    { id: '', start_date: '2026-05-11', data: { days: Array(7).fill({}) } },
    { id: '', start_date: '2026-08-01', end_date: '2026-08-05' },
    { id: '', start_date: '2026-08-20', data: '{"days":[{}]}' },
  ];
  // The first entry is too old for the adherence window, the two of the 18th make one tracked day,
  // and today isn't expected yet even though it is logged.
  const nutritionEntries = ['2026-05-11', '2026-08-18', '2026-08-18', today].map((entry_date) => ({
    id: '',
    entry_date,
  }));
  // From 11 May to 19 August are 101 days, both ends included. Three plans over 101 / 30 months
  // give about 0.89, and 1 day of 89 is a rate of 1 %.
  expect(
    computeNutritionAnalytics({
      nutritionPlans,
      nutritionEntries,
      nutritionOverrides: [],
      today,
    }),
  ).toMatchObject({
    planTypes: { singleDay: 1, weekly: 1, custom: 1 },
    daysWithActivePlan: 101,
    planChangeFrequency: expect.closeTo(0.9, 1),
    adherence: { rate: 1, trackedDays: 1, expectedDays: 89 },
  });
});

it('expects a diary until the plan was switched off, but not on a day off', () => {
  // There is no end date; when the plan was switched off is known only from updated_at.
  const plan = { start_date: '2026-08-01', is_active: false, updated_at: '2026-08-12T08:00:00Z' };
  // Ten days in force less the skipped 5 August leave nine expected. None was logged, so the rate
  // is a real 0 and not left out.
  expect(
    computeNutritionAnalytics({
      nutritionPlans: [{ id: '', ...plan }],
      nutritionOverrides: [
        { id: '', feature: 'nutrition', override_date: '2026-08-05', mode: 'skip' },
      ],
      nutritionEntries: [],
      today,
    }),
  ).toMatchObject({ daysWithActivePlan: 10, adherence: { rate: 0, expectedDays: 9 } });
});

it('times each message to the next reply, which has a day to come', () => {
  // The numbers are hours before now. The client's first three messages wait 2, 1.5 and 1 hours
  // for the coach, which makes 1.5 on average. The stranger's message counts in the total but
  // isn't a reply. The client's last message is an hour old and can still be answered, so it
  // doesn't lower the trainer's rate. The client answers the coach once after 24.5 hours, which is
  // too late, and once after 11.5, hence 50.
  const hours = [
    ['client', 40],
    ['client', 39.5],
    ['stranger', 39],
    ['coach', 38],
    ['client', 13.5],
    ['coach', 12.5],
    ['client', 1],
  ] as const;
  const chatMessages = hours.map(([sender_id, before]) => ({
    id: '',
    sender_id,
    conversation_id: 'c',
    created_at: iso(before / 24),
  }));
  // Two notes about a minute and a half apart. They are two a month, not a rate worked out from
  // that short span.
  const notes = [0, 0.001].map((days) => ({ id: '', created_at: iso(days) }));
  expect(
    computeCommunicationAnalytics({
      clientId: 'client',
      staffIds: new Set(['coach']),
      chatMessages,
      notes,
      ...client,
    }),
  ).toMatchObject({
    notes: { avgNotesPerMonth: 2, daysSinceLastNote: 0 },
    messages: { total: 7, avgResponseTime: 1.5, daysSinceStaffMessage: 1 },
    engagement: { trainerResponseRate: 100, clientResponsiveness: 50 },
  });
});

// The last day still belongs to the contract: ending today leaves 0 days and the state active.
// Three days past its end it is expired with -3, yet still open, as nobody has terminated it.
// Automatic renewal adds no days, so 2 stay 2. A following contract does: up to 21 August 2027
// there are 2 + 365 days. One that starts the day after counts even without a link to the first,
// giving 2 + 21. If all are over, the card shows the one that started last.
it.each<[Partial<ContractFields>, object, ContractFields?]>([
  [
    { start_date: '2026-08-09', end_date: today },
    { status: 'active', daysActive: 10, daysRemaining: 0 },
  ],
  [
    { end_date: '2026-08-16' },
    { status: 'expired', daysRemaining: -3, startDate: null, isOpen: true },
  ],
  [{ start_date: '2026-08-20' }, { status: 'pending', daysActive: 0 }],
  [{ status: 'terminated' }, { status: 'expired', isOpen: false }],
  [
    { end_date: '2026-08-21', auto_renew: true },
    { status: 'active', daysRemaining: 2 },
  ],
  [
    { status: 'archived', end_date: '2026-08-21', ended_at: today },
    { status: 'active', daysRemaining: 367 },
    {
      ...{ id: 'next', status: 'active', renewed_from_id: 'it' },
      ...{ start_date: '2026-08-22', end_date: '2027-08-21' },
    },
  ],
  [
    { end_date: '2026-08-21' },
    { status: 'active', daysRemaining: 23 },
    { id: 'apart', status: 'active', start_date: '2026-08-22', end_date: '2026-09-11' },
  ],
  [
    { status: 'terminated', start_date: '2024-01-01', end_date: '2024-06-30' },
    { state: 'inactive', startDate: '2025-01-01T00:00:00.000Z' },
    { id: 'latest', status: 'inactive', start_date: '2025-01-01', end_date: '2025-06-30' },
  ],
])('the active contract %j', (columns, card, ...renewals) => {
  // The case's columns come after the defaults and replace them. A case without a renewal must not
  // put undefined among the contracts, which flatMap takes care of.
  const contracts: ContractFields[] = [
    { id: 'it', status: 'active', ...columns },
    ...renewals.flatMap((r) => r ?? []),
  ];
  expect(computeContractAnalytics(contracts, today)).toMatchObject(card);
});

// Time is at 50 % in these cases unless the deadline is changed. From 90 to 80, a value of 85 is
// 50 % and on track, 88 is 20 % and at risk. Without a deadline a goal has progress but is
// neither. Missing consent and a race have no standing, so the average is null. Steps with a sum
// or an average over a window aren't daily goals and are measured against time: 20 of 80 is 25 %,
// and 53 on the way from 50 to 80 is 10 %.
it.each([
  [{ current_value: 85 }, { goalsOnTrack: 1, goalsAtRisk: 0, avgProgressPercent: 50 }],
  [{ current_value: 88 }, { goalsOnTrack: 0, goalsAtRisk: 1, avgProgressPercent: 20 }],
  [
    { current_value: 85, deadline: null },
    { goalsOnTrack: 0, goalsAtRisk: 0, avgProgressPercent: 50 },
  ],
  [
    { current_value: 0, consent_state: 'consent_missing' },
    { goalsOnTrack: 0, goalsAtRisk: 0, avgProgressPercent: null },
  ],
  [
    { current_value: 82, target_value: 0, goal_kind: 'race' },
    { goalsOnTrack: 0, goalsAtRisk: 0, avgProgressPercent: null },
  ],
  [
    // By the morning nobody has walked much.
    { linked_metric_keys: 'steps', start_value: 0, current_value: 8 },
    { goalsOnTrack: 0, goalsAtRisk: 0, avgProgressPercent: 10 },
  ],
  [
    // Over since yesterday, however far the client walks today.
    { linked_metric_keys: 'steps', start_value: 0, current_value: 80, deadline: '2026-08-18' },
    { goalsOnTrack: 0, goalsAtRisk: 1, avgProgressPercent: 100 },
  ],
  [
    { linked_metric_keys: 'steps', reducer: 'sum', start_value: 0, current_value: 20 },
    { goalsOnTrack: 0, goalsAtRisk: 1, avgProgressPercent: 25 },
  ],
  [
    // From 50 a day, on average.
    {
      ...{ linked_metric_keys: 'steps', reducer: 'average', reducer_window_days: 30 },
      ...{ start_value: 50, current_value: 53 },
    },
    { goalsOnTrack: 0, goalsAtRisk: 1, avgProgressPercent: 10 },
  ],
])('half-way in time from 90 to 80, the goal %j', (goal, progress) => {
  // The case is spread last, so it can replace the values, the dates and the kind of the goal.
  const goals = [
    {
      id: '',
      start_value: 90,
      target_value: 80,
      entry_date: '2026-08-09',
      deadline: '2026-08-29',
      ...goal,
    },
  ];
  expect(computeGoalAnalytics({ goals, milestones: [], today }).progress).toMatchObject(progress);
});

it('calls no milestone overdue whose value is reached', () => {
  // The goal has no status and still has to count as running, or its late milestone would not be
  // open.
  const goal = { id: 'g', start_value: 90, current_value: 85, target_value: 80 };
  // Both dates are past. The value of 85 reaches the first target exactly, which is enough to be
  // done; 83 is still ahead and so overdue.
  const milestones = [85, 83].map((target_value) => ({
    ...{ id: '', goal_id: 'g', target_value, target_date: '2026-08-01' },
  }));
  expect(computeGoalAnalytics({ goals: [goal], milestones, today }).milestones).toMatchObject({
    completed: 1,
    overdue: 1,
  });
});
