/*
 * Checks that the sampler's running sums give the same figures as grading every window on its own.
 * One set of rows feeds both the sampler and the shared adherence functions, and a loop steps back
 * from a fixed noon in Denver through 84 days, comparing training, doses and logged days at each
 * instant. The plans begin inside that span, so the earliest windows hold nothing planned.
 */
import { computeSupplementAdherence, computeTrainingAdherence } from '@shared/analytics/adherence';
import { windowFromRange } from '@shared/analytics/adherence-window';
import { addDays, eachDay } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { expect, it } from 'vitest';
import type { ConsistencyRows } from './consistency-rows';
import { ConsistencySampler } from './consistency-sampler';
import { between, daysBefore } from './time-spans';

const [today, timeZone] = ['2026-10-14', 'America/Denver'];
const now = Date.parse('2026-10-14T18:00:00Z');
const everyNth = (nth: number) =>
  eachDay('2026-07-20', today).filter((_, index) => index % nth === 0);

/**
 * The 20th of July is a Monday, so sessions on every second day meet all three planned weekdays in
 * one week and none in the next.
 */
const rows: ConsistencyRows = {
  clientId: 'anna',
  companyId: null,
  profile: null,
  now,
  timeZone,
  today,
  calendarDay: today,
  contracts: [],
  goals: [],
  workoutPlans: [{ id: 'plan', start_date: '2026-08-03', published_at: '2026-08-03' }],
  planWorkouts: [{ id: 'day', workout_plan_id: 'plan', rrule: 'FREQ=WEEKLY;BYDAY=MO,WE,FR' }],
  workoutOverrides: [{ id: 'off', feature: 'workout', mode: 'skip', override_date: '2026-09-09' }],
  workoutSessions: everyNth(2).map((day) => ({
    id: day,
    status: 'completed',
    scheduled_date: day,
    at: Date.parse(day),
  })),
  ownEntries: everyNth(3).flatMap((day) =>
    ['T14:00Z', 'T23:00Z'].map((time) => ({ at: Date.parse(day + time) })),
  ),
  supplementPlans: [{ id: 'plan', start_date: '2026-08-10' }],
  supplementItems: [{ id: 'zinc', plan_id: 'plan' }],
  supplementCompletions: everyNth(2).map((day) => ({
    id: day,
    plan_item_id: 'zinc',
    scheduled_date: day,
    status: 'TAKEN',
  })),
  nutritionOverrides: [],
  supplementOverrides: [],
};

it('gives at every instant of the trend what grading that window by itself gives', () => {
  const sampler = new ConsistencySampler(rows);
  // Steps of 18 hours move the samples through noon, 18:00, midnight and 06:00 in Denver, so some
  // windows begin and end between a day's entries at 08:00 and 17:00.
  for (let days = 0; days < 84; days += 0.75) {
    const at = daysBefore(now, days);
    const last = todayInZone(timeZone, at);
    const training = computeTrainingAdherence(
      {
        plans: rows.workoutPlans,
        workouts: rows.planWorkouts,
        skipDates: ['2026-09-09'],
        sessions: rows.workoutSessions,
        timeZone,
      },
      windowFromRange(addDays(last, -29), last, today),
    );
    // Here the window's own last day stands in for today, since doses of the running day are left
    // out at every instant, while training above leaves out the real today alone.
    const { scheduled, taken } = computeSupplementAdherence(
      {
        plans: rows.supplementPlans,
        items: rows.supplementItems,
        completions: rows.supplementCompletions,
        timeZone,
      },
      windowFromRange(addDays(last, -29), last, last),
    );
    const logged = between(rows.ownEntries, daysBefore(at, 30), at + 1);
    expect(sampler.trainingAdherenceAt(at, 30)).toEqual(training);
    expect(sampler.supplementDoses(at, 30)).toMatchObject({ scheduled, taken });
    expect(sampler.riverezuAxesAt(at).loggedDays).toBe(
      new Set(logged.map((entry) => todayInZone(timeZone, entry.at))).size,
    );
  }
});
