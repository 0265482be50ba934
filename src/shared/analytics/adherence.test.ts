/*
 * Checks which days a training plan covers and how training, nutrition and supplements are graded
 * against a window of days. Fixed dates in October 2026 go through the real day expansion and
 * window builder, so the expected numbers follow from the weekday, the time zone and the running
 * day together. The last table checks the calorie summary against daily targets.
 */
import { describe, expect, it } from 'vitest';
import { buildPlannedDayIndex, expandPlannedDays } from '../training/planned-days';
import {
  computeNutritionAdherence,
  computeSupplementAdherence,
  computeTrainingAdherence,
} from './adherence';
import { windowFromRange } from './adherence-window';
import { nutritionTargetSummary } from './nutrition-target-summary';

// 5 October 2026 is a Monday.
const october = (day: number) => `2026-10-${String(day).padStart(2, '0')}`;
/**
 * Belongs to plan p, so a test's plan needs that id. A null rule leaves only the specific dates to
 * plan from.
 */
const workout = (rrule: string | null) => ({ workout_plan_id: 'p', rrule });

describe('planned days', () => {
  // The window runs from the 6th to the 11th, so a rhythm from the 5th gives 7, 9 and 11. The
  // drafted plan keeps the rhythm of its creation on the 5th but begins on the 8th, which leaves 9
  // and 11. Without a start, the rhythm must not shift with the window.
  it.each([
    ['with a start', { start_date: october(5) }, [7, 9, 11]],
    ['without a start, from its publication', { published_at: `${october(8)}T09:00:00Z` }, [8, 10]],
    ['published after the client’s midnight', { published_at: `${october(7)}T22:30:00Z` }, [8, 10]],
    [
      'that was drafted days before its publication',
      { created_at: `${october(5)}T09:00:00Z`, published_at: `${october(8)}T09:00:00Z` },
      [9, 11],
    ],
    ['without a start, whatever the window', { created_at: `${october(1)}T09:00:00Z` }, [7, 9, 11]],
    ['that has ended', { start_date: october(5), end_date: october(9) }, [7, 9]],
    [
      'that was archived',
      { start_date: october(5), is_active: false, archived_at: october(8) },
      [7],
    ],
    [
      'that was archived and ends later, as phones read it,',
      { start_date: october(5), end_date: october(30), archived_at: october(8) },
      [7, 9, 11],
    ],
    ['that is switched off', { start_date: october(5), is_active: false }, []],
  ])('of an every-other-day plan %s', (_, plan, days) => {
    // Berlin is two hours ahead of UTC on these dates, so a publication at 22:30 UTC on the 7th
    // falls on the 8th for the client.
    const input = {
      plans: [{ id: 'p', ...plan }],
      workouts: [workout('FREQ=DAILY;INTERVAL=2')],
      timeZone: 'Europe/Berlin',
    };
    // Spreading keeps the iteration order, so this also checks that the days come out ascending.
    expect([...expandPlannedDays(input, october(6), october(11))]).toEqual(days.map(october));
  });

  it('includes one-off dates, which are all that an adopted program has', () => {
    // The window keeps the 7th and 9th of these; the plan's end on the 8th then removes the 9th.
    const dates = [2, 7, 9, 12].map(october);
    const workouts = [{ ...workout(null), specific_dates: dates }];
    const input = {
      workouts,
      timeZone: null,
      plans: [{ id: 'p', start_date: october(1), end_date: october(8) }],
    };
    expect([...expandPlannedDays(input, october(6), october(11))]).toEqual([october(7)]);
  });

  // A missing, blank, unreadable or unsupported rule must give an empty set and not throw.
  it.each([null, ' ', 'whenever', 'FREQ=HOURLY'])('the rule %j plans nothing', (rule) => {
    const input = { plans: [{ id: 'p' }], workouts: [workout(rule)], timeZone: null };
    expect(expandPlannedDays(input, october(6), october(11)).size).toBe(0);
  });
});

describe('adherence', () => {
  // From the 5th to the 9th the two rules cover 5, 7, 8 and 9, with Monday shared by both but
  // counted once. Skipping the 8th leaves three planned days. Auckland is 13 hours ahead of UTC
  // here, so a session at 19:00 UTC on the 4th counts for the 5th.
  const training = {
    plans: [{ id: 'p', start_date: october(1) }],
    workouts: [workout('FREQ=WEEKLY;BYDAY=MO,WE,FR'), workout('FREQ=WEEKLY;BYDAY=MO,TH')],
    skipDates: [`${october(8)}T00:00:00Z`],
    timeZone: 'Pacific/Auckland',
  };
  // Each starts on the evening before in UTC.
  const sessions = (...days: number[]) =>
    days.map((day) => ({ status: 'completed', started_at: `${october(day - 1)}T19:00:00Z` }));

  // With the 9th running, only 5 and 7 are planned and the two sessions on the 5th make one day: 1
  // of 2. Five trained days against three planned stay at 100 percent, although the completed
  // count remains 5.
  it.each([
    ['the running day is no miss', october(9), [5, 5, 9], { planned: 2, completed: 1, pct: 50 }],
    ['a past window counts in full', october(20), [5, 9], { planned: 3, completed: 2, pct: 67 }],
    ['extra sessions stop at 100', null, [5, 6, 7, 8, 9], { planned: 3, completed: 5, pct: 100 }],
    ['nothing to grade is null', october(5), [5], { planned: 0, completed: 0, pct: null }],
  ])('%s, with and without an index', (_, today, days, adherence) => {
    const input = { ...training, sessions: sessions(...days) };
    const window = windowFromRange(october(5), october(9), today);
    // An index from the 1st covers the window and is used; one from the 7th starts too late, so
    // the days are expanded anew. Both paths must agree.
    for (const firstIndexed of [1, 7]) {
      const index = buildPlannedDayIndex(training, october(firstIndexed), october(30));
      expect(computeTrainingAdherence(input, window, index)).toEqual(adherence);
    }
  });

  // The window leaves 5, 6 and 7 to grade: the 4th lies outside, the 8th is running, and the
  // double entry on the 5th counts once. That is 1 of 3, or 33 percent.
  it('counts each logged day once', () => {
    const entries = [4, 5, 5, 8].map((day) => ({ entry_date: october(day) }));
    expect(
      computeNutritionAdherence(entries, windowFromRange(october(5), october(8), october(8))),
    ).toEqual({
      daysLogged: 1,
      windowDays: 3,
      pct: 33,
    });
  });

  // A plan from the 6th has doses on 6 and 7, of which only the 7th is confirmed in a graded day.
  // One from the 8th has nothing to grade yet but is active, because that check also looks at the
  // running day.
  it.each([
    [6, { scheduled: 2, taken: 1, pct: 50, activeInWindow: true }],
    [8, { scheduled: 0, taken: 0, pct: null, activeInWindow: true }],
    [9, { scheduled: 0, taken: 0, pct: null, activeInWindow: false }],
  ])('grades the doses of a plan from the %ith on the 8th', (start, adherence) => {
    const input = {
      plans: [{ id: 'p', start_date: october(start) }],
      items: [{ id: 'i', plan_id: 'p' }],
      timeZone: 'UTC',
      completions: [7, 8].map((day) => ({
        plan_item_id: 'i',
        scheduled_date: october(day),
        status: 'TAKEN',
      })),
    };
    const window = windowFromRange(october(5), october(8), october(8));
    expect(computeSupplementAdherence(input, window)).toEqual(adherence);
  });
});

// The average eaten covers all three days, 5121 / 3 = 1707, while the comparison uses only a and
// b: 2060.5 of 2000 is 103 percent. One hit among two nearly equal days pins the edge of the
// tolerance between 2060 and 2061.
it.each([
  [
    { a: 2060, b: 2061, c: 1000 },
    { avgActual: 1707, avgVsTargetPct: 103, basisDays: 2, hitDays: 1, hitRatePct: 50 },
  ],
  [{ c: 1000 }, { avgCompared: 1000, hitDays: null, hitRatePct: null, targetBasis: 'unresolved' }],
  [{}, { avgActual: null, targetBasis: 'no-logs' }],
])('sums up the calories %j, of which the last day has no target', (eaten, summary) => {
  const actual = new Map<string, number>(Object.entries(eaten));
  for (const none of [null, 0]) {
    // Day c gets null and then 0 as its target, and both must count as no target.
    const targetOf = (day: string) => (day === 'c' ? none : 2000);
    expect(nutritionTargetSummary(actual, targetOf, ['a', 'b', 'c'])).toMatchObject(summary);
  }
});
