/*
 * Checks the portfolio's overview, trends, alerts, opportunities and turnover against a fixed day.
 * A small builder turns a few facts into members, filling in whatever a case doesn't mention, so
 * each test states only what matters to it. The members then go through portfolioFigures as a
 * whole or straight into the function for one part. Many cases sit right beside a limit, or put
 * clients who have left or not yet begun next to current ones.
 */
import type { DayTerm } from '@shared/days/day-term';
import { describe, expect, it } from 'vitest';
import { findOpportunities, generatePortfolioAlerts } from './alerts';
import { portfolioFigures } from './portfolio-figures';
import type { PortfolioMember } from './portfolio-member';
import { computePortfolioTrends } from './trends';
import { hadBegun, turnover } from './turnover';

/**
 * Both must name the same day: hadBegun and turnover take the date, the other functions take the
 * instant.
 */
const TODAY = '2026-10-14';
const NOW = Date.parse('2026-10-14T12:00:00Z');
const hoursAgo = (hours: number) => new Date(NOW - hours * 3_600_000).toISOString();

/**
 * The week of NOW comes last, after the three before it. A position in a member's weekly list
 * refers to the same position here.
 */
const MONDAYS = ['2026-09-21', '2026-09-28', '2026-10-05', '2026-10-12'];

interface Facts {
  /**
   * Left out, it makes a member without a score, which differs from a score of 0.
   */
  readonly score?: number;
  /**
   * Oldest week first, at most four. A null stands for a week without a score.
   */
  readonly weekly?: readonly (number | null)[];
  readonly adherence?: number;
  readonly prs?: number;
  readonly atRisk?: number;
  /**
   * Negative once the end date has passed.
   */
  readonly daysRemaining?: number;
  readonly synced?: string;
  readonly contract?: PortfolioMember['contractStatus'];
  readonly isOpen?: boolean;
  readonly isGraded?: boolean;
  readonly isNewAccount?: boolean;
  /**
   * Left out, the client has one term that is open at both ends, and so belongs to every week.
   */
  readonly terms?: readonly DayTerm[];
}

/** Only the fields that the portfolio's rules read; the ids are the positions. */
const members = (...all: Facts[]) =>
  all.map(({ score, weekly = [], adherence = 0, prs = 0, daysRemaining, ...facts }, id) => ({
    summary: {
      id: String(id),
      hasScore: score !== undefined,
      engagementScore: score ?? 0,
      metrics: { workoutAdherence: adherence },
      quickStats: { prs30d: prs, workouts30d: 0 },
    },
    weeklyScores: Object.fromEntries(weekly.map((value, week) => [MONDAYS[week], value])),
    engagementScore: score ?? 0,
    isGraded: facts.isGraded ?? true,
    isNewAccount: facts.isNewAccount ?? false,
    contractStatus: facts.contract ?? 'active',
    hasOpenContract: facts.isOpen ?? true,
    contractDaysRemaining: daysRemaining,
    lastHealthSyncAt: facts.synced ?? null,
    goals: { total: 0, completed: 0, atRisk: facts.atRisk ?? 0 },
    notes30d: 0,
    daysSinceContact: null,
    responseTime: 0,
    totalSessions: 0,
    terms: facts.terms ?? [{ from: null, to: null }],
    hasBegun: hadBegun(facts.terms ?? [{ from: null, to: null }], TODAY),
  })) as unknown as PortfolioMember[];

/** Of whom the contract begins tomorrow. */
const prepared = { weekly: [null, null, null, null], terms: [{ from: '2026-10-15', to: null }] };

it('has no trends, alerts or NaN without clients', async () => {
  const figures = await portfolioFigures([], NOW);
  expect(figures).toMatchObject({
    trends: { engagementTrend: [], adherenceTrend: [], retentionRate: [] },
    alerts: [],
    opportunities: [],
  });
  // JSON.stringify writes NaN as null, so this finds a NaN anywhere in the figures.
  expect(JSON.stringify(figures)).not.toContain('null');
});

it('puts each client in one band, and leaves those without data or contract out of the mean', async () => {
  const left = { score: 11, contract: 'expired' } as const;
  const clients = members(...[100, 80, 79, 21].map((score) => ({ score })), left, {}, prepared);
  const { overview, clientSegments, communication } = await portfolioFigures(clients, NOW);
  // 100 and 80 share the first band, 79 falls into the second and 21 into the fourth. The last
  // holds the two without a score, and the expired contract is in none, so the counts add up to
  // the 6 clients. The mean is (100 + 80 + 79 + 21) / 4 = 70.
  expect(clientSegments.bands.map(({ count }) => count)).toEqual([2, 1, 0, 1, 2]);
  expect(overview).toMatchObject({ totalClients: 6, scoredClients: 4, avgEngagementScore: 70 });
  // The four with scores and the one without. The contract that begins tomorrow can't have been
  // neglected yet.
  expect(communication.clientsNotContacted14d).toBe(5);
});

it("compares the score of those who weren't new four weeks ago, and leaves out whoever is new now", async () => {
  // The four weeks of the builder don't reach back far enough for the comparison, so the week of
  // 14 September is added below.
  const since = (from: string) => ({ terms: [{ from, to: null }], weekly: [50, 50, 50, 50] });
  const clients = members(
    { ...since('2026-01-05'), score: 50 },
    { ...since('2026-09-07'), score: 20 },
    { ...since('2026-10-13'), score: 100, isNewAccount: true, prs: 9 },
  ).map((member, id) => ({
    ...member,
    weeklyScores: { '2026-09-14': [40, 90][id] ?? null, ...member.weeklyScores },
  }));
  const figures = await portfolioFigures(clients, NOW);
  expect(figures).toMatchObject({ opportunities: [] });
  // The mean now is (50 + 20) / 2 = 35, without the new account. Only the first client was
  // established four weeks ago and rose from 40 to 50, so the earlier mean is 35 × 40 / 50 = 28.
  // The second client's 90 doesn't count, as they had only just begun then.
  expect(figures.overview).toMatchObject({ avgEngagementScore: 35, prevAvgEngagementScore: 28 });
  // Without the first client nobody is left to compare, and the field is absent rather than 0.
  const grown = await portfolioFigures(clients.slice(1), NOW);
  expect(grown.overview).not.toHaveProperty('prevAvgEngagementScore');
});

it('counts in the completion rate who broke off every session, but not who is only being prepared', async () => {
  const clients = members({ adherence: 80 }, { adherence: 0 }, { ...prepared, adherence: 20 });
  const { performance } = await portfolioFigures(clients, NOW);
  // (80 + 0) / 2 = 40. Counting the prepared client's 20 as well would give 33.
  expect(performance.workouts.avgAdherenceRate).toBe(40);
  const { workouts } = (await portfolioFigures([], NOW)).performance;
  expect(workouts.avgAdherenceRate).toBeUndefined();
});

it('counts the goals of whoever is being prepared, as the rollup beside them does', async () => {
  const clients = members({}, prepared).map((member) => ({
    ...member,
    goals: { total: 2, completed: 1, atRisk: 0 },
  }));
  const { goals } = await portfolioFigures(clients, NOW);
  expect(goals).toMatchObject({ totalGoals: 4, completionRate: 50 });
});

it('takes nobody for overlooked who has not been a client for so long', async () => {
  // Nine days before TODAY: long enough for the limit of 7 days, too short for that of 14.
  const clients = members({ terms: [{ from: '2026-10-05', to: null }] });
  const { communication } = await portfolioFigures(clients, NOW);
  expect(communication).toMatchObject({ clientsNotContacted7d: 1, clientsNotContacted14d: 0 });
});

it('warns of no goals that a former client has left behind', async () => {
  const clients = members({ atRisk: 1 }, { atRisk: 2, contract: 'expired' });
  expect((await portfolioFigures(clients, NOW)).goals.goalsAtRisk).toBe(1);
});

it('averages the weeks that have a score, and counts everybody for retention', () => {
  const trends = computePortfolioTrends(
    members({ weekly: [40, null, 0, null], adherence: 80 }, { weekly: [61, 30, 0, null] }, {}, {}),
    NOW,
  );
  // The first week is (40 + 61) / 2 = 50.5, rounded to 51. The last week has no scores and gets no
  // point.
  expect(trends.engagementTrend.map(({ value }) => value)).toEqual([51, 30, 0]);
  // Out of all four clients, 2 and then 1 have a score above 0. A score of 0 doesn't count as
  // retained, though it does enter the mean above.
  expect(trends.retentionRate.map(({ value }) => value)).toEqual([50, 25, 0, 0]);
  expect(trends.adherenceTrend).toHaveLength(12);
  // Twelve weekly points reach back 11 weeks, which is 77 days. The value stays 80 beside three
  // clients with an adherence of 0, so those are left out of this mean.
  expect(trends.adherenceTrend[0]).toEqual({ date: hoursAgo(77 * 24), value: 80 });
});

it('counts nobody before they joined or after they left', () => {
  const loyal = { weekly: [50, 50, 50, 50] };
  const trends = computePortfolioTrends(
    members(
      { ...loyal, terms: [{ from: '2026-10-01', to: null }] },
      { weekly: [null, null, null, 40], terms: [{ from: '2026-10-12', to: null }] },
      { weekly: [null, null, null, 10], terms: [{ from: '2026-10-05', to: '2026-10-08' }] },
      prepared,
    ),
    NOW,
  );
  // The week of 21 September has no point, since nobody's term had begun. In the week of 5 October
  // the client who left on the 8th still counts but has no score, hence 1 of 2. A week later they
  // are gone, and the prepared client isn't counted although their term begins within that week.
  expect(trends.retentionRate).toEqual([
    { date: '2026-09-28', value: 100 },
    { date: '2026-10-05', value: 50 },
    { date: '2026-10-12', value: 100 },
  ]);
  // The last value is (50 + 40) / 2 = 45. The 10 of the client who had left by then is ignored.
  expect(trends.engagementTrend.map(({ value }) => value)).toEqual([50, 50, 45]);
});

describe('alerts', () => {
  // Just high enough to raise no low-engagement alert, so that the cases on other alerts see only
  // their own.
  const fine = { score: 25 };
  // One hour past the limit of 48, while exactly 48 hours is still in time.
  const silent = { ...fine, synced: hoursAgo(49) };
  // Matching against a list of one also proves that no other alert is raised. The expected clients
  // are positions in the facts: an unreadable sync time, an ended or pending contract and an
  // ungraded member stay out, while a graded member without a score counts as low. A third silent
  // client raises the severity from medium to high.
  it.each<[string, Facts[], object]>([
    [
      'health-sync-stale',
      [
        silent,
        { ...fine, synced: hoursAgo(48) },
        { ...fine, synced: 'never' },
        silent,
        { ...silent, contract: 'expired' },
      ],
      { clients: ['0', '3'], severity: 'medium', params: { count: 2, hours: 48 } },
    ],
    ['health-sync-stale', [silent, silent, silent], { severity: 'high' }],
    [
      'contract-ending',
      [
        ...[29, 30, -3, undefined].map((daysRemaining) => ({ ...fine, daysRemaining })),
        { ...fine, daysRemaining: -3, isOpen: false },
        { ...fine, daysRemaining: 20, contract: 'pending' },
      ],
      { clients: ['0', '2'] },
    ],
    [
      'low-engagement',
      [
        { score: 24 },
        fine,
        {},
        { isGraded: false },
        { contract: 'pending' },
        { score: 3, contract: 'expired' },
      ],
      { clients: ['0', '2'], severity: 'critical' },
    ],
  ])('%s', (type, facts, alert) =>
    expect(generatePortfolioAlerts(members(...facts), NOW)).toMatchObject([{ type, ...alert }]),
  );

  it('offers advanced programming from a score of 80 and four records', () => {
    // The second misses the limit for records by one, and the third the limit for the score.
    const clients = members({ score: 80, prs: 4 }, { score: 80, prs: 3 }, { score: 79, prs: 9 });
    expect(findOpportunities(clients)).toMatchObject([{ clients: ['0'] }]);
  });
});

const old = { from: '2026-01-01', to: null };
/**
 * Ended 13 days before TODAY, so within the 30 days that turnover looks at.
 */
const ended = { ...old, to: '2026-10-01' };

// The numbers are the expected new clients and churn rate. One of two clients leaving makes 50. A
// later term cancels the departure even if it has yet to begin, and a renewal isn't a new client.
// Whoever left in March no longer counts at all, while someone who joined and left within the 30
// days counts as both.
it.each<[string, DayTerm[], number, number]>([
  ['left', [ended], 0, 50],
  ['renewed', [ended, { from: '2026-10-02', to: null }], 0, 0],
  ['continues next month', [ended, { from: '2026-11-01', to: null }], 0, 0],
  ['left long ago', [{ ...ended, to: '2026-03-01' }], 0, 0],
  ['joined', [{ from: '2026-10-02', to: null }], 1, 0],
  ['joined and left', [{ from: '2026-09-20', to: '2026-10-02' }], 1, 50],
])('turnover beside a loyal client, of one who %s', (_, terms, newClients30d, churnRate) => {
  expect(turnover([[old], terms], TODAY)).toMatchObject({
    newClients30d,
    churnRate,
    retentionRate: 100 - churnRate,
  });
});

it('says that the rates have no basis while everybody is only being prepared', () =>
  expect(turnover([prepared.terms], TODAY)).toMatchObject({ newClients30d: 0, clientsIn30d: 0 }));
