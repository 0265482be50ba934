/*
 * Checks, on small literal payloads, how the insights figures are repaired, written, turned into
 * series, joined and filtered. The cases sit at the borders of the rules: a zero beside a gap, a
 * value that rounds to nothing, the row just past a limit.
 */
import type { CorrelationRow } from '@shared/insights/correlations';
import { describe, expect, it } from 'vitest';
import { joinLoadRecovery } from './belastung';
import { servableRows, waitingState } from './correlation-rows';
import { mins, secs, signed } from './pack-format';
import { buildAcuteSeries, buildRiverezuWeekSeries, buildWeekSeries } from './pillar-series';
import { repairNilSlices } from './repair-nil-slices';

it('repairs null lists by their path, and nothing else', () => {
  const payload = {
    e1rm: [{ points: null }, { points: null }],
    rest: {},
    day_analysis: { days: null },
    muscle_volume: [{ days: null }],
    sleep_performance: null,
    targets: [{ missing_consent: null }],
    today: null,
  };
  // The repair works in place and hands back the same object, so the assertion after this one can
  // read the changed payload.
  expect(repairNilSlices(payload)).toBe(payload);
  // The path e1rm.points reaches into each element of the array. The days of muscle_volume stay
  // null because no listed path names them, and rest gains no by_exercise because an absent field
  // isn't null.
  expect(payload).toStrictEqual({
    e1rm: [{ points: [] }, { points: [] }],
    rest: {},
    day_analysis: { days: [] },
    muscle_volume: [{ days: null }],
    sleep_performance: null,
    targets: [{ missing_consent: [] }],
    today: null,
  });
});

// 119.6 seconds must carry over into 2 min, and -0.04 must lose its minus once it rounds to zero.
it.each([
  [signed(3), '+3,0'],
  [signed(-0.25), '-0,3'],
  [signed(0.04), '0,0'],
  [signed(-0.04), '0,0'],
  [signed(null), '—'],
  [secs(119.6), '2 min'],
  [mins(440), '7 h 20 min'],
  [mins(null), '—'],
])('writes %s as %s', (written, expected) => expect(written).toBe(expected));

it('distinguishes a real zero from a gap in the series', () => {
  const weekStart = '2026-06-01';
  const rest = buildWeekSeries({ weeks: [{ weekStart, strengthAu: 0, cardioAu: 0, totalAu: 0 }] });
  expect(rest?.buckets).toMatchObject([{ value: 0, count: 1 }]);
  const unscored = buildRiverezuWeekSeries({
    weeks: [
      { weekStart, score: 70, dayCount: 7 },
      { weekStart: '2026-06-08', score: null, dayCount: 0 },
    ],
  });
  // The newest week has no score, so the head goes back to the last week that has one.
  expect(unscored).toMatchObject({
    buckets: [{ count: 7 }, { value: null }],
    head: { currentValue: 70, currentDay: weekStart },
  });
  expect(buildAcuteSeries({ acute: [] })).toBeNull();
});

it('joins the last 28 days of load with the scores that there are', () => {
  // The load doubles as the index: 84 - 28 = 56 is the first day kept, and the last seven, 77 to
  // 83, are the recent ones.
  const days = Array.from({ length: 84 }, (_, au) => ({ day: `day ${au}`, au, insideBand: null }));
  const series = [{ day: 'day 57', score: 61, reason: 'ok', nights: 20, contributors: [] }];
  const joined = joinLoadRecovery({ days }, { series });
  expect(joined.slice(0, 2)).toMatchObject([
    { au: 56, score: null },
    { au: 57, score: 61 },
  ]);
  expect(joined.filter(({ isRecent }) => isRecent).map(({ au }) => au)).toEqual([
    77, 78, 79, 80, 81, 82, 83,
  ]);
});

describe('correlations', () => {
  // A row that is served as it stands, so a case names just the fields it is about.
  const row = (fields: Partial<CorrelationRow> = {}): CorrelationRow => ({
    id: 'r',
    metric_a_key: 'health.steps',
    metric_b_key: 'workout.volume',
    rho: 0.6,
    coefficient: 0.72,
    prev_rho: null,
    lag_days: 0,
    sample_size: 37,
    window_days: 90,
    confidence: 'high',
    stability: 'stable',
    ...fields,
  });

  it.each<Partial<CorrelationRow>>([
    { confidence: 'low' },
    { rho: -0.12 },
    { sample_size: 9 },
    { metric_a_key: 'workout.sets' },
  ])('leaves out %o', (fields) => {
    expect(servableRows([row(fields)])).toEqual([]);
  });

  // A negative lag puts the second metric in the lead and is served as its magnitude. Without a
  // rho the coefficient takes its place, here 0.72.
  it.each<[Partial<CorrelationRow>, object]>([
    [{ lag_days: -2 }, { leadingKey: 'workout.volume', lagMagnitude: 2 }],
    [{ lag_days: 5 }, { leadingKey: 'health.steps', lagMagnitude: null }],
    [
      { rho: null, window_days: null, confidence: '' },
      { rho: 0.72, windowDays: null, confidence: null },
    ],
  ])('serves %o as %o', (fields, served) => {
    expect(servableRows([row(fields)])).toMatchObject([served]);
  });

  it('keeps two rows for a pair of areas, and six in all', () => {
    // Spreading the string gives twelve rows, three for each of four areas. The third of each is
    // dropped, and the limit of six is reached before d.
    const rows = [...'aaabbbcccddd'].map((area) => row({ id: area, metric_a_key: `${area}.x` }));
    expect(
      servableRows(rows)
        .map(({ id }) => id)
        .join(''),
    ).toBe('aabbcc');
  });

  // Seen from 1 July, a start three days back is new and one 14 days back is not; a start still to
  // come counts as new as well.
  it.each([
    [[6], null, 'collecting'],
    [[6], '2026-06-28', 'new'],
    [[], '2026-07-06', 'new'],
    [[], '2026-06-17', 'none'],
    [[6, 30], null, 'none'],
  ])('with %j shared days since %s the state is %s', (sizes, start, state) => {
    const rows = sizes.map((sample_size) => row({ sample_size }));
    expect(waitingState(rows, start, Date.parse('2026-07-01'))).toBe(state);
  });
});
