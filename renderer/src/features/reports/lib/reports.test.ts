/*
 * Checks the calculations and texts behind the report pages: churn, cohorts, funnel, engagement,
 * team activity and survey insights. Churn inputs run through the real response schema and report
 * builder, so parsing is tested along with counting. Texts are compared against the real English
 * and German translations, and a change of wording there can fail a test here.
 */
import { churnResponseSchema } from '@shared/analytics/churn-predictions';
import { churnReport } from '@shared/analytics/churn-report';
import { cohortResultSchema, funnelResultSchema } from '@shared/analytics/company-jobs';
import type { SurveyInsight } from '@shared/surveys/survey-metrics';
import { describe, expect, it } from 'vitest';
import { funnelColumns, retentionInk, scoreDistribution } from '@/features/analytics/lib/grading';
import { engagementSummary } from '@/features/analytics/lib/portfolio-rollups';
import { formatSurveyInsight } from '@/features/analytics/lib/survey-insight';
import { i18n } from '@/i18n';
import { factorBreakdown, firedFactorText } from './churn';
import { rangeFromDays, timeline } from './team-activity';

const t = i18n.getFixedT('en');
const german = i18n.getFixedT('de');

describe('churn', () => {
  // The fields each prediction here shares; a test names only what matters to it, and its own
  // values win.
  const base = {
    clientId: '',
    riskLevel: 'low',
    probability: 0,
    confidence: 0,
    engagementScore: 0,
  };
  // The limit of 2 caps the listed predictions, which lets a test tell the list from the totals.
  const reportOf = (...rows: object[]) => {
    const predictions = rows.map((row) => ({ ...base, ...row }));
    return churnReport(churnResponseSchema.parse({ predictions }), 2);
  };
  // The long fraction shows that values are rounded for display.
  const fired = (code: string) => ({ code, unit: 'days', value: 16.680000001, points: 20 });
  const text = (description: string) => ({ riskFactors: [{ type: 'idle', description }] });

  it('counts factors by identity, and only for clients with a score', () => {
    // Two different descriptions of the type `idle` count as one factor, giving 2. The code `idle`
    // has an identity of its own despite the same label, giving 1. A row with codes has its texts
    // ignored, and the row without a score adds nothing.
    const report = reportOf(
      text('No activity for 42 days'),
      text('No activity for 43 days'),
      { riskFactorCodes: [fired('no_activity_days'), fired('idle')], ...text('ignored') },
      { riskLevel: 'insufficient_data', ...text('too early') },
    );
    expect(factorBreakdown(report, t)).toEqual([
      { label: 'idle', value: 2 },
      { label: 'idle', value: 1 },
      { label: 'No activity', value: 1 },
    ]);
  });

  it('sums up all clients however few rows it lists, and leaves out those without a score', () => {
    const report = reportOf(
      { riskLevel: 'insufficient_data', probability: 90 },
      ...[10, 60, 20].map((probability) => ({ probability })),
    );
    // The mean is (10 + 60 + 20) / 3 = 30, without the 90 of the client who has no score. That
    // client still counts in `total` and `countsByLevel`.
    expect(report).toMatchObject({
      predictions: [{ probability: 60 }, { probability: 20 }],
      total: 4,
      countsByLevel: { low: 3, insufficient_data: 1 },
      meanProbability: 30,
    });
    expect(report.points).toHaveLength(3);
  });

  it("drops the server's advice", () => {
    expect(JSON.stringify(reportOf({ recommendedActions: ['Call'] }))).not.toContain('Call');
  });

  it('writes a measured value in the language of the reader', () => {
    expect(firedFactorText(fired('no_activity_days'), german, 'de')).toContain('16,68 Tage');
  });
});

it('reads the null lists and maps of a job as empty', () => {
  const cohorts = cohortResultSchema.parse({ cohorts: null, retention: { '2026-01': null } });
  expect(cohorts).toEqual({ cohorts: [], retention: { '2026-01': [] } });
  expect(funnelResultSchema.parse({ stages: null, byTrainer: null }).byTrainer).toEqual([]);
});

// Four clients are too few to grade, however good the rate. From five on, 0.7 is already a success
// and 0.69 is not.
it.each([
  [4, 0.9, 'muted'],
  [5, 0.7, 'success'],
  [5, 0.69, 'warning'],
  [5, 0.39, 'danger'],
])('grades a cohort of %d at %d as %s', (totalClients, retentionRate, ink) => {
  expect(retentionInk({ totalClients, retentionRate })).toContain(ink);
});

// One of 100 invitations would be 1.2 high in proportion to 120, yet gets 8 to stay visible, while
// zero gets nothing. The steps are 1/100, 0/1, then twice a dash for 0/0, and the last stage has
// no next one.
it('draws no bar and no conversion for an empty stage of the funnel', () => {
  const empty = { contractsCreated: 0, firstSession: 0, active30d: 0, overallConversion: 0 };
  const columns = funnelColumns({ invitationsSent: 100, invitationsAccepted: 1, ...empty });
  expect(columns.map(({ height }) => height)).toEqual([120, 8, 0, 0, 0]);
  expect(columns.map(({ step }) => step)).toEqual(['1%', '0%', '—', '—', '']);
});

// Four scores for six clients leave two without data. 40 is active and 39 is not, and the average
// is 200 / 4 = 50.
it('counts a client without data neither as active nor as inactive', () => {
  const overview = { totalClients: 6, scores: [39, 40, 80, 41], lowest: [] };
  const summary = { active: 3, inactive: 1, noData: 2, avgScore: 50 };
  expect(engagementSummary(overview)).toEqual(summary);
});

// Counts run from the top band down: 80 and 79 fall into different bands, 25 and 24 share one, and
// 0 is alone.
it('puts a score at the edge of two bands into the higher one', () => {
  const counts = scoreDistribution([80, 79, 25, 24, 0]).map(({ count }) => count);
  expect(counts).toEqual([1, 1, 0, 2, 1]);
});

// The expected date has no zone and is read as local time, so the test holds in any time zone,
// also where the clocks change within that week.
it('starts the range of team activity at local midnight', () => {
  expect(new Date(rangeFromDays(7, '2026-04-01'))).toEqual(new Date('2026-03-25T00:00'));
});

// The later row comes first and the earlier day comes twice, so sorting and summing are tested as
// well: 1 + 1 = 2. The weeks start on the 16th, 23rd and 30th, and the middle one is filled with
// 0.
it.each([
  ['day', ['2026-03-27', '2026-03-30'], [2, 0, 0, 3]],
  ['week', ['2026-03-16', '2026-03-30'], [2, 0, 3]],
] as const)('shows a %s without any screen time as zero', (bucket, [first, last], expected) => {
  const row = (day: string, total_seconds: number) => ({
    bucket: `${day}T00:00:00Z`,
    feature_area: 'chat',
    total_seconds,
  });
  const rows = [row(last, 3), row(first, 1), row(first, 1)];
  expect(timeline(rows, bucket).map(({ seconds }) => seconds)).toEqual(expected);
});

// Covers a number written the German way, the singular for a count of 1, and a variant without a
// text, which gives an empty description.
it.each([
  [
    'decliningTrend',
    'withChange',
    { change: '-12.4' },
    'Stimmung zeigt im Zeitraum nach unten (-12,4 %).',
  ],
  [
    'staleMetric',
    'plain',
    { count: 1 },
    'Der letzte Eintrag liegt einen Tag zurück. Bitte um einen Check-in.',
  ],
  ['staleMetric', 'withChange', { count: 21 }, ''],
] as const)('describes the insight %s, %s', (key, variant, params, description) => {
  const metricRefs = { metric: { key: 'mood', fallback: 'Mood' } };
  const insight: SurveyInsight = {
    type: 'stale-metric',
    severity: 'info',
    key,
    variant,
    params,
    metricRefs,
  };
  expect(formatSurveyInsight(insight, german, () => 'Stimmung').description).toBe(description);
});

it.each([
  [{ title: 'Ready' }, { title: 'Ready', description: '' }],
  [
    { key: 'newer', description: 'Prose' },
    { title: '', description: 'Prose' },
  ],
])('shows the own texts of the insight %j, never a lookup key', (insight, texts) => {
  expect(formatSurveyInsight(insight, t, () => '')).toEqual(texts);
});
