/*
 * Pins down two pillars with hand-computed numbers. The first block scores axis samples and then
 * builds the trend from a sampler; the second turns sessions and recordings into load entries,
 * feeds those to the acute-to-chronic ratio and finally builds the whole load pillar. Fixed
 * instants are passed as `now`, except where there are no entries to place in time.
 */
import { describe, expect, it } from 'vitest';
import { DAY_MS } from '../days/civil-day';
import { acwr } from './acwr';
import { buildBelastung } from './belastung';
import { buildUnifiedLoad } from './load-entries';
import { buildRiverezu, riverezuScore } from './riverezu';

describe('consistency', () => {
  // Only the logging axis has a basis here, since its ratio is 0 and not null. That is why its
  // weight of 20 counts even without data.
  const idle = {
    workoutCompletion: null,
    workoutDone: null,
    workoutTotal: null,
    progressTracking: 0,
    loggedDays: 0,
    gradedDays: 30,
    goalAchievement: null,
    goalsDone: null,
    goalsTotal: null,
    planAdherence: null,
    dosesTaken: null,
    dosesScheduled: null,
    windowDays: 30,
  };

  // With logging alone, 0.9 gives 90. A goal ratio of 0 brings in its weight of 25: 0.9 × 20 / 45
  // = 0.4, so 40. One session makes a score of 0 count as data, and a window of 2 days is too
  // short for any score.
  it.each([
    [{}, { hasData: false, weightUsed: 20 }],
    [{ sessionCount: 1 }, { overall: 0, hasData: true }],
    [
      { progressTracking: 0.9, tenureDays: 7 },
      { overall: 90, isNewAccount: true },
    ],
    [
      { progressTracking: 0.9, goalAchievement: 0 },
      { overall: 40, weightUsed: 45, isNewAccount: false },
    ],
    [
      { progressTracking: 1, windowDays: 2 },
      { overall: 0, hasData: false, weightUsed: 0 },
    ],
  ])('scores %j', (axes, score) =>
    expect(riverezuScore({ ...idle, ...axes })).toMatchObject(score),
  );

  it('leaves days without data out of the trend and of its weekly means', () => {
    const now = new Date(2026, 9, 7, 12).getTime();
    const active = { ...idle, progressTracking: 1, loggedDays: 31 };
    // Active from noon on 6 October. The trend samples 4 and 5 October at their closing midnights,
    // both before that, then the 6th at its midnight and the 7th at `now`.
    const sample = (at: number) => (at > now - DAY_MS ? active : idle);
    const pillar = buildRiverezu({ sample, trendDays: 4, now });
    expect(pillar).toMatchObject({ score: 100, previousScore: null, reason: 'ok' });
    // 31 logged days are shown as 30, because a count may not exceed its total.
    expect(pillar.axes[1]).toEqual({
      key: 'erfassung',
      done: 30,
      total: 30,
      ratio: 1,
      weight: 20,
      previousRatio: 0,
    });
    expect(pillar.series.map(({ score }) => score)).toEqual([null, null, 100, 100]);
    expect(pillar.weeks).toEqual([
      { weekStart: '2026-09-28', score: null, dayCount: 0 },
      { weekStart: '2026-10-05', score: 100, dayCount: 2 },
    ]);
  });
});

describe('load', () => {
  const now = Date.parse('2026-10-07T12:00:00Z');
  const ago = (days: number) => new Date(now - days * DAY_MS).toISOString();
  // Without an RPE an hour comes to 300, that is 5 a minute; an RPE of 8 makes it 480.
  const session = (days: number, minutes = 60) => ({
    started_at: ago(days),
    completed_at: ago(days),
    duration_minutes: minutes,
  });
  const run = { started_at: ago(1), duration_s: 1800, activity_type: 'running' };
  // Starts one minute after `run` and lasts a minute longer, as a second device would record the
  // same run. Alone it would come to 31 × 6 = 186.
  const phone = { ...run, started_at: ago(1 - 1 / 1440), duration_s: 1860 };
  // Minutes times zone number: 10 × 2 + 10 × 2 + 5 × 4 = 60. Both spellings of zone 2 add up, and
  // the unknown key is ignored.
  const zones = { zone_seconds: { z2: 600, 2: '600', 4: 300, x: 9 } };

  it.each([
    ['a session', [{ ...session(1), overall_rpe: '8' }], [], [480]],
    [
      'an unfinished, cancelled or empty session',
      [
        { ...session(1), completed_at: null },
        { ...session(1), status: 'cancelled' },
        session(1, 0),
      ],
      [],
      [],
    ],
    ['zones', [], [{ ...run, hr_summary: zones }], [60]],
    ['empty zones', [], [{ ...run, hr_summary: { zone_seconds: { z1: 0 } } }], [180]],
    ['a recording of a session', [], [{ ...run, matched_session_id: 's' }], []],
    ['a run with watch and phone', [], [phone, { ...run, hr_summary: zones }], [60]],
    [
      'a run whose watch soon stopped',
      [],
      [run, { ...run, duration_s: 120, hr_summary: zones }],
      [180],
    ],
    ['a session with watch and phone', [], [phone, { ...run, matched_session_id: 's' }], []],
    [
      'a run and a walk after it',
      [],
      [run, { ...phone, started_at: ago(1 - 29 / 1440) }],
      [180, 186],
    ],
  ])('of %s', (_, sessions, recordings, loads) =>
    expect(buildUnifiedLoad(sessions, recordings).entries.map(({ au }) => au)).toEqual(loads),
  );

  // Each session is worth 300. Those 7 and 0 days old are both acute, the one in the future is
  // left out, and 900 over two weeks of history gives 450. With the long history only the recent
  // session is in the window, so 300 / 4 = 75.
  it.each([
    ['no entries', [], { ratio: null, insufficientData: true }],
    ['the edges of the acute window', [14, 7, 0, -0.0001], { acuteAu: 600, chronicWeeklyAu: 450 }],
    ['a short history', [1], { ratio: 1, chronicWeeklyAu: 300 }],
    ['a long history', [60, 1], { ratio: null, chronicWeeklyAu: 75 }],
  ])('ratio with %s', (_, days, result) => {
    const { entries } = buildUnifiedLoad(
      days.map((day) => session(day)),
      [],
    );
    expect(acwr(entries, { now })).toMatchObject(result);
  });

  it("places each of the client's days against the band that it held", () => {
    const sessions = [...[37, 30, 23, 16, 9].map((days) => session(days, 100)), session(2, 400)];
    // At `now` it is already 8 October in Auckland, so the session of two days ago falls on the
    // 6th there. The chronic figure is (3 × 500 + 2000) / 4 = 875; the sessions 30 and 37 days
    // back are too old for it.
    const pillar = buildBelastung({ sessions, recordings: [], now, timeZone: 'Pacific/Auckland' });
    expect(pillar).toMatchObject({
      reason: 'ok',
      acuteAu: 2000,
      chronicWeeklyAu: 875,
      insideBand: false,
    });
    expect(pillar.days).toHaveLength(84);
    expect(pillar.days[0]).toMatchObject({ au: 0, insideBand: null });
    expect(pillar.days.slice(-5, -2)).toEqual([
      { day: '2026-10-04', au: 0, insideBand: true },
      { day: '2026-10-05', au: 0, insideBand: true },
      { day: '2026-10-06', au: 2000, insideBand: false },
    ]);
    expect(pillar.weeks.at(-1)).toEqual({
      weekStart: '2026-10-05',
      strengthAu: 2000,
      cardioAu: 0,
      totalAu: 2000,
    });
  });

  it('distinguishes no data from no basis', () => {
    expect(buildBelastung({ sessions: [], recordings: [] })).toMatchObject({
      reason: 'no_data',
      rows: [],
    });
    // Ten minutes are an entry of 50, so there is data, but too little for a band.
    expect(buildBelastung({ sessions: [session(1, 10)], recordings: [], now })).toMatchObject({
      reason: 'no_basis',
      chronicWeeklyAu: null,
      bandUpper: null,
    });
  });
});
