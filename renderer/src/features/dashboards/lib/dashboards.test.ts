/*
 * Checks the pure helpers behind the dashboards at the values where their result changes: rounding
 * limits, missing scores, ties between calendar rules, and wording in both languages. The helpers
 * take the clock and the translator as arguments, so the cases pass fixed ones and render nothing.
 */
import { packClientRollup, unpackClientRollup } from '@shared/analytics/goal-rollups';
import { describe, expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { formatHours } from '@/lib/figures';
import { INITIAL_SORT, nextSort, rollupTotals, sortRollup } from './goal-rollup';
import { groupByDate, relativeCompletion } from './goal-timeline';
import {
  formatOpportunity,
  formatPortfolioAlert,
  lowestScoreFirst,
  sparkHeights,
} from './portfolio';

const t = i18n.getFixedT('en');

// One second decides each neighbouring pair: 36,000 drops the decimal that 35,999 still has, and
// 3,599 rounds up to 60 minutes without turning into an hour.
it.each([
  [36_000, '10h'],
  [35_999, '10,0h'],
  [3600, '1,0h'],
  [3599, '60m'],
  [0, '0m'],
])('writes %d seconds as %s', (seconds, text) => expect(formatHours(seconds)).toBe(text));

it('scales a strip from zero, and keeps a bar of zero visible', () => {
  // The largest value fills the strip, so 50 of 80 gives 62.5.
  expect(sparkHeights([50, 60, 80])).toEqual([62.5, 75, 100]);
  expect(sparkHeights([0, 0])).toEqual([5, 5]);
});

it('puts the lowest scores first, then those without any, and last those who have left', () => {
  const scored = [22, 3].map((engagementScore) => ({ engagementScore, hasScore: true }));
  // Has the lowest score of all, so only the ended contract can put this client last.
  const left = { engagementScore: 1, hasScore: true, contractDaysRemaining: -90 };
  const ranked = lowestScoreFirst([left, { engagementScore: 0, hasScore: false }, ...scored]);
  expect(ranked.map(({ engagementScore }) => engagementScore)).toEqual([3, 22, 0, 1]);
});

it.each(['en', 'de'])('words every alert fully in %s', (language) => {
  for (const key of ['healthSyncStale', 'contractsEnding', 'lowEngagement'] as const) {
    // Every alert gets all the params, though its texts need only some of them.
    const alert = { key, params: { count: 2, hours: 48, days: 48, score: 48 } };
    const texts = Object.values(formatPortfolioAlert(alert, i18n.getFixedT(language))).join('|');
    // The title has to start with the count and the description to contain 48. Excluding braces
    // and dots catches both an unfilled placeholder and a raw key path.
    expect(texts).toMatch(/^2 [^{.]+\|[^{.]*48[^{.]*\|[^{.]+$/);
  }
});

it('shows the texts that a finding of the older form brings', () => {
  const texts = { title: 'T', description: 'D', action: 'A' };
  expect(formatPortfolioAlert(texts, t)).toEqual(texts);
  expect(formatOpportunity({ ...texts, suggestedAction: 'S' }, t).action).toBe('S');
});

describe('a goal rollup', () => {
  const row = (name: string, total_goals: number, completed_goals: number) => ({
    id: name,
    name,
    total_goals,
    completed_goals,
    completion_rate: completed_goals / total_goals,
    active_goals: 0,
    period_completed: 0,
    at_risk_goals: 0,
  });
  // Four of ten goals are completed, hence 0.4 below, where the mean of the two rates would be
  // about 0.67. A comparison by character code would put Ömer after Zoe.
  const rows = [row('Zoe', 9, 3), row('Ömer', 1, 1)];

  it('crosses the bridge with every figure in its place', () => {
    // Each figure of the row differs from the others, so two swapped columns can't go unnoticed.
    const figures = { active_goals: 2, period_completed: 1, at_risk_goals: 4 };
    const { id: client_id, name: client_name, ...rest } = { ...row('Zoe', 9, 3), id: 'z' };
    const response = { rows: [{ client_id, client_name, ...rest, ...figures }] };
    expect(unpackClientRollup(packClientRollup(response))).toEqual(response);
  });

  it('weights its rate by goals', () => expect(rollupTotals(rows).rate).toBe(0.4));

  it('sorts names upwards first, and turns around on a second click', () => {
    const byName = nextSort(INITIAL_SORT, 'name');
    expect(sortRollup(rows, byName)[0]?.name).toBe('Ömer');
    expect(sortRollup(rows, nextSort(byName, 'name'))[0]?.name).toBe('Zoe');
    expect(sortRollup(rows, nextSort(byName, 'total_goals'))[0]?.name).toBe('Zoe');
  });
});

describe('the goal timeline', () => {
  // Where the clocks change that night, 23:50 on Saturday is less than 24 hours before 00:30 on
  // Monday, and still two calendar days back.
  it.each([
    // The Monday after the clocks went forward.
    ['2026-03-30T00:30', '2026-03-29T00:10', 'yesterday'],
    ['2026-03-30T00:30', '2026-03-28T23:50', 'm:2026-03'],
    ['2026-04-01T09:00', '2026-03-30T00:00', 'week'],
    ['2026-04-01T09:00', '2026-04-01T00:00', 'today'],
  ])('on %s files %s under %s', (now, at, id) => {
    const names = { event_id: '', client_id: '', client_name: '', goal_title: '' };
    // A date and time without a zone is read as local time, so the expected groups hold in
    // whatever zone the tests run.
    const event = { ...names, completed_at: new Date(at).toISOString() };
    expect(groupByDate([event], new Date(now), t)).toMatchObject([{ id }]);
  });

  // A negative age is a completion slightly ahead of this clock. From seven full days on, a date
  // takes over, which is worded without `t`.
  it.each([
    [-5, 'just now'],
    [61, '1 minute ago'],
    [4 * 3600 - 60, '3 hours ago'],
    [7 * 86_400 - 3600, '6 days ago'],
    [7 * 86_400, 'Mai'],
  ])('writes an age of %d seconds as "%s"', (seconds, text) => {
    const now = new Date('2026-05-20T12:00:00Z');
    const at = new Date(now.getTime() - seconds * 1000).toISOString();
    expect(relativeCompletion(at, now, t)).toContain(text);
  });
});
