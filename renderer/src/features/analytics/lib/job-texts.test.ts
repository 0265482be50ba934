/*
 * Checks how stored job results become text, from the shared readers through to the labels,
 * coefficients and insights of the panel. Many inputs are broken on purpose, with null lists,
 * missing fields or unknown names, because the readers have to turn them into something that can
 * be shown. Expected texts depend on the language, so tests that need a certain one set it first.
 */
import {
  isEmptyJobResult,
  readCorrelationResult,
  readTrendResult,
} from '@shared/analytics/job-results';
import { afterEach, expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { resolveMetricLabel } from '@/lib/labels/metric-label';
import { coefficientStrength, formatCoefficient, normalizeStrength } from './correlation-display';
import { formatCorrelationInsight } from './insight-text';
import { jobAge, seriesUnit, seriesValues } from './job-labels';

const initial = i18n.language;
// The language is shared by the whole file, so a test that changes it would otherwise decide the
// texts of the next.
afterEach(() => i18n.changeLanguage(initial));

// A series whose buckets are null still makes a trend result count as filled, and so does an
// insight with nothing but a title. A list that holds only null counts as empty.
it.each([
  ['trend', { series: null }, true],
  ['trend', 'nonsense', true],
  ['trend', { series: [{ metricKey: 'health.steps', buckets: null }] }, false],
  ['correlation', { correlations: null, insights: [null] }, true],
  ['correlation', { insights: [{ title: 'Only a title' }] }, false],
  ['dashboard', null, false],
])('a %s result of %j is empty: %s', (type, result, isEmpty) => {
  expect(isEmptyJobResult(type, result)).toBe(isEmpty);
});

it('a series is ordered by day, and a count has no unit', () => {
  // The days are out of order and the third has no value: the expected [1, 2] needs both the
  // sorting and the dropping of null.
  const buckets = { '2026-01-02': 2, '2026-01-01': 1, '2026-01-03': null };
  const { series } = readTrendResult({
    series: [
      { metricKey: 'workout.sessions', unit: 'sessions', buckets },
      { metricKey: 'workout.volume', unit: 'kg', buckets: null },
    ],
  });
  expect(series.map((each) => [seriesUnit(i18n.t, each), seriesValues(each)])).toEqual([
    ['', [1, 2]],
    ['kg', []],
  ]);
});

// The band goes by size alone, so -0.7 is strong. The written form uses a true minus sign, not a
// hyphen, and negative zero gets a plus.
it.each([
  [-0.7, '−0.70', 'strong'],
  [0.42, '+0.42', 'moderate'],
  [-0, '+0.00', 'negligible'],
  [Number.NaN, '—', 'negligible'],
  [null, '—', 'negligible'],
])('the coefficient %s is written %s and is %s', (coefficient, written, band) => {
  expect([formatCoefficient(coefficient), coefficientStrength(coefficient)]).toEqual([
    written,
    band,
  ]);
});

it('an unknown strength is the lowest band', () => {
  expect(new Set(['none', 'STRONG', '', undefined].map(normalizeStrength))).toEqual(
    new Set(['negligible']),
  );
});

// Without params and metric the title falls back to a general word and the description stays
// empty. A key that the texts don't know keeps the title it came with.
it.each([
  [
    'de',
    {
      key: 'surveyVolume',
      variant: 'positive',
      params: { pct: 41 },
      lagDays: 2,
      metricRefs: { metric: { key: 'energy_level', fallback: 'Energy Level' } },
    },
    'Energielevel korreliert mit dem Trainingsvolumen',
    'Höhere Werte bei Energielevel gehen mit 41 % mehr Trainingsvolumen einher. Die Wirkung zeigt sich 2 Tage später.',
  ],
  [
    'en',
    { key: 'sleepRpe', variant: 'negative', params: { r: -0.62 } },
    'Sleep affects training effort',
    'More sleep goes together with a lower perceived effort (r=-0.62).',
  ],
  [
    'en',
    { key: 'surveyVolume', params: null, metricRefs: null },
    'Metric correlates with workout volume',
    '',
  ],
  ['de', { key: 'fromTheFuture', title: 'Only a title' }, 'Only a title', ''],
])('an insight in %s: %j', async (language, raw, title, description) => {
  await i18n.changeLanguage(language);
  const texts = readCorrelationResult({ insights: [raw] }).insights.map((insight) =>
    formatCorrelationInsight(insight, i18n.t, (ref) =>
      resolveMetricLabel(ref, new Map(), (_, fallback) => fallback, language),
    ),
  );
  expect(texts).toEqual([{ title, description }]);
});

it("a job's age goes from seconds to hours and no further", async () => {
  await i18n.changeLanguage('en');
  // The values sit on the borders: 3599 s is 59.98 minutes and is cut to 59m, and 36 hours are not
  // turned into days.
  const ages = [59, 60, 3599, 36 * 3600].map((seconds) =>
    jobAge(i18n.t, new Date(0).toISOString(), seconds * 1000),
  );
  expect(ages).toEqual(['59s ago', '1m ago', '59m ago', '36h ago']);
  expect(jobAge(i18n.t, undefined, 0)).toBe('');
});
