/*
 * Checks the rules behind the analytics panels: response figures, chips, adherence, longevity
 * trends, the week recap, weekly volume and the sidebar's links. Most cases start from the sample
 * analytics and change just the fields they are about, so a case reads as its difference from the
 * sample. The values sit at the edges of the rules, such as a limit and the day next to it, or an
 * instant whose day differs between UTC and the client's zone.
 */
import type { RiskIndicator } from '@shared/analytics/client-analytics';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { type AnalyticsChanges, sampleAnalytics } from '@/test/sample-analytics';
import { computeAdherence } from './adherence';
import { responseFigures, responseTime, streakDays } from './figures';
import { computeLongevityMetrics } from './longevity';
import { deriveNextActions } from './next-actions';
import { finishedWeeks } from './portfolio-rollups';
import { sectionsFor } from './sidebar-sections';
import { foldWeekRecap, getWeekDayKeys } from './week-recap';

// An average of 0 hours with no answer behind it shows a dash. 20 seconds are about 0.006 hours,
// which would round to zero, yet 0,1 h is shown. A run of 89 days or more gets a plus, since it
// may have begun before the days that are counted.
it('claims no response time without an answer and some for the quickest one, and no end of a run that fills the counted days', () => {
  const { communication } = sampleAnalytics({
    communication: { messages: { total: 3, avgResponseTime: 0 } },
  });
  expect(responseFigures(communication).time).toBe('—');
  expect(responseTime(20 / 3600)).toBe('0,1 h');
  expect([12, 89, 90].map(streakDays)).toEqual(['12', '89+', '89+']);
});

describe('next-action chips', () => {
  // Fills the fields that the chips don't look at, so a case names just the type and severity.
  const risk = (type: RiskIndicator['type'], severity: RiskIndicator['severity']) => ({
    ...{ type, severity, title: '', description: '', indicators: [] },
    ...{ value: 0, threshold: 0, affectedMetrics: [], detectedDate: '' },
  });
  const workout = (daysSinceLastWorkout: number) => ({
    workout: { summary: { daysSinceLastWorkout } },
  });
  const contract = (daysRemaining: number, status: 'active' | 'paused' = 'active') => ({
    contract: { status, daysRemaining },
  });

  it.each<[AnalyticsChanges, string[]]>([
    [workout(3), []],
    [workout(6), ['lastWorkoutAgo']],
    [workout(7), ['noWorkoutDays']],
    [contract(0), ['contractEnds']],
    [contract(21), ['contractEnds']],
    [contract(22), []],
    [contract(3, 'paused'), []],
    [{ risks: [risk('habit_gap', 'medium')] }, []],
    [
      {
        ...workout(7),
        ...contract(7),
        progress: { summary: { daysSinceLastEntry: 14 } },
        communication: { notes: { daysSinceLastNote: 14 }, messages: { daysSinceLastMessage: 7 } },
        risks: [
          risk('habit_gap', 'high'),
          risk('logging_gap', 'critical'),
          risk('weight_drift', 'critical'),
        ],
      },
      ['logging_gap', 'contractEnds', 'noWorkoutDays', 'noCheckInDays', 'noChatDays'],
    ],
  ])('%j gives %j', (changes, expected) => {
    // In the last case seven facts compete. The critical risk (100) leads, then contract (95),
    // workout (90), check-in (85) and chat (70); the notes chip (25) falls off as the sixth. Of
    // the two critical risks the first listed is taken, and the high one is passed over.
    const chips = deriveNextActions(sampleAnalytics(changes));
    expect(chips.map((chip) => ('risk' in chip ? chip.risk.type : chip.text))).toEqual(expected);
  });
});

/**
 * The broken-off sessions are there so that a rate of 0 stands for real training and is told apart
 * from no sessions, which give null.
 */
const trains = (adherenceRate: number) => ({
  hasWorkoutPlan: true,
  workout: { summary: { adherenceRate }, patterns: { incompleteWorkouts: 4 } },
});

// With training at 100 and the other two at 0, the weights 1, 1 and 0.5 give 100 / 2.5 = 40; equal
// weights would give 33. A nutrition plan without a rate is left out of the average, as counting
// it as 0 would turn 60 into 30.
it.each<[string, AnalyticsChanges, number | null]>([
  ['is absent for a plan without sessions', { hasWorkoutPlan: true }, null],
  ['is none for somebody who broke off every session', trains(0), 0],
  ['leaves out a plan without a rate', { ...trains(60), nutrition: { activePlans: 1 } }, 60],
  [
    'counts supplements half',
    {
      ...trains(100),
      nutrition: { activePlans: 1, adherence: { rate: 0 } },
      supplements: { activeSupplements: 1, adherence: { rate: 0 } },
    },
    40,
  ],
])('the overall adherence %s', (_, changes, weighted) => {
  expect(computeAdherence(sampleAnalytics(changes)).weighted).toBe(weighted);
});

it.each([
  ['steps', 100, 103, { key: 'steps_daily', trend: 'improving', percentChange: 3 }],
  ['steps', 100, 102, { trend: 'stable' }],
  ['resting_hr_bpm', 50, 55, { trend: 'declining' }],
  ['respiratory_rate', 100, 99, { trend: 'decreasing' }],
  ['steps', 0, 10, { trend: null, percentChange: null }],
])('longevity: %s from %d to %d', (metricKey, previous, current, expected) => {
  // 8 July lies one day before the earlier window, so its 9999 would spoil the previous mean if
  // the bound were off by one. 7 and 8 August are the last day of one window and the first of the
  // other.
  const daily = [
    { day: '2026-07-08', value: 9999 },
    { day: '2026-08-07', value: previous },
    { day: '2026-08-08', value: current },
  ];
  const tiles = computeLongevityMetrics([{ metricKey, daily }], '2026-09-06');
  // Every listed metric gets a tile, and the one with the three days is the one under test. The
  // day outside both windows still counts as a data point.
  expect(tiles.filter(({ dataPoints }) => dataPoints === 3)).toMatchObject([
    { ...expected, previous, current },
  ]);
});

it("the week recap files what was trained and measured under the client's day", () => {
  // It is 23:50 on 6 September in Los Angeles, while UTC already has the 7th. Just `Date` is
  // faked, so real timers keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-09-07T06:50:00Z') });
  onTestFinished(() => void vi.useRealTimers());
  const reading = (metric_key: string, measured_at: string, value_number: number | null) => ({
    metric_key,
    measured_at,
    value_number,
  });
  // The late session began at 23:40 on the 6th in the client's zone. It is filed there, not under
  // its planned 8th nor under the 7th, on which it ended. Planned and abandoned sessions leave no
  // entry.
  const cells = foldWeekRecap(
    getWeekDayKeys('2026-09-06'),
    [
      { name: 'planned', status: 'planned', scheduled_date: '2026-09-02' },
      { name: 'done', status: 'completed', scheduled_date: '2026-09-03' },
      { name: 'given up', status: 'abandoned', started_at: '2026-09-04T15:00:00Z' },
      {
        name: 'late, and ahead of its day',
        status: 'in_progress',
        scheduled_date: '2026-09-08',
        started_at: '2026-09-07T06:40:00Z',
        completed_at: '2026-09-07T07:40:00Z',
      },
    ],
    [
      reading('body_weight_kg', '2026-09-07T05:00:00Z', 71),
      reading('body_weight', '2026-09-06T15:00:00Z', 70),
      reading('mood', '2026-09-06T15:00:00Z', 4),
      reading('health.mood', '2026-09-07T05:00:00Z', 6),
      reading('mood', '2026-09-06T16:00:00Z', null),
    ],
    'America/Los_Angeles',
  );
  expect(
    [...cells].flatMap(([day, { session }]) => (session ? `${day} ${session.name}` : [])),
  ).toEqual(['2026-09-03 done', '2026-09-06 late, and ahead of its day']);
  // The weight of 71 was taken at 22:00 and beats the 70 from 08:00, although it is listed first
  // and spelled differently. Both spellings of mood add up to 4 + 6 = 10. The mood without a value
  // is missing from the mood count but is one of the five metrics.
  expect(cells.get('2026-09-06')).toMatchObject({
    weight: 71,
    moodSum: 10,
    moodCount: 2,
    metricCount: 5,
  });
});

it('the weekly volume ends before the running week, and drops to zero in one without training', () => {
  // All three dates are Mondays, and the week of 14 December has no row, which is where the 0 in
  // the results comes from.
  const trend = [
    { at: '2026-12-07', value: 900 },
    { at: '2026-12-21', value: 800 },
    { at: '2026-12-28', value: 0 },
  ];
  const volumes = (today: string) => finishedWeeks(trend, today).map(({ volume }) => volume);
  // The 27th is a Sunday, so the week of the 21st is still running and its 800 is held back. One
  // day later it is over and appears.
  expect(volumes('2026-12-27')).toEqual([900, 0]);
  expect(volumes('2026-12-28')).toEqual([900, 0, 800]);
});

it("the sidebar leaves out links and whole sections that are not a role's", () => {
  const ids = (role: 'owner' | 'manager') =>
    sectionsFor(role).flatMap(({ links }) => links.map(({ id }) => id));
  // Compares one way: what an owner sees and a manager doesn't.
  expect(ids('owner').filter((id) => !ids('manager').includes(id))).toEqual([
    'analytics-churn',
    'goals-rollup-manager',
  ]);
  expect(sectionsFor('trainer').map(({ title }) => title)).toEqual([
    'Dashboard',
    'Portfolio',
    'Training',
    'Engagement',
  ]);
});
