/*
 * Checks how metric keys, preset names and attention factors become words for the reader. Metric
 * names run through a table of German cases, and a second test covers overrides and the console
 * warning for a key that nobody names. The last two tests compare preset and attention texts with
 * their expected German wording.
 */
import { ATTENTION_RULES } from '@shared/analytics/attention';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import {
  attentionFactorIndicators,
  attentionFactorMeasurement,
  attentionFactorTitle,
} from './attention-label';
import { metricDisplayName, resolveMetricLabel } from './metric-label';
import { presetLabel } from './preset-label';

const t = i18n.getFixedT('de');
const company = new Map([['energy_level', { name: 'Energielevel' }]]);
/**
 * `returnObjects` lets a key that names a group, such as "workout", come back as an object.
 * `resolveMetricLabel` accepts only a string, so that row keeps its fallback.
 */
const translate = (key: string, defaultValue: string) =>
  t(key, { defaultValue, returnObjects: true });

// For "survey.mood", the fallback "Morgenstimmung" counts as a name and stays, whereas "mood" only
// repeats the bare key and gives way to its namesake's "Stimmung".
it.each([
  ['health.steps_daily', 'Step Count', 'Schritte'],
  ['nutrition-calories', '', 'Kalorien'],
  ['survey.energy_level', 'Energy', 'Energielevel'],
  ['energy_level', 'energy_level', 'Energielevel'],
  ['survey.mood', 'Morgenstimmung', 'Morgenstimmung'],
  ['survey.mood', 'mood', 'Stimmung'],
  ['survey.adherence', 'survey.adherence', 'Trainingstreue'],
  ['adherence', 'adherence', 'Einnahmetreue Supplemente'],
  ['workout.rpe', 'RPE', 'RPE im Training'],
  ['workout', 'Fallback Label', 'Fallback Label'],
  ['exercise.abc.volume', 'Kniebeuge — Volume', 'Kniebeuge — Volume'],
  ['survey.sleep_quality', 'survey.sleep_quality', 'Sleep quality'],
  ['', 'Something', 'Something'],
])('names "%s" with the fallback "%s" as "%s"', (key, fallback, name) => {
  expect(resolveMetricLabel({ key, fallback }, company, translate, 'de-AT')).toBe(name);
});

it('prefers an override under any form of the key, and reports a gap once', () => {
  // "steps_daily" finds its override through the canonical key. The blank one is trimmed to
  // nothing and skipped, so the catalogue's "Body weight" stands.
  const overrides = new Map([
    ['health.steps', 'Schrittziel'],
    ['body_weight', ' '],
  ]);
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const names = ['steps_daily', 'health.body_weight', 'foo.bar_baz', 'foo.bar_baz'].map((key) =>
    metricDisplayName(key, 'en', overrides),
  );
  expect(names).toEqual(['Schrittziel', 'Body weight', 'Bar baz', 'Bar baz']);
  // The set of reported keys outlives a call and a test: had an earlier test reported
  // `foo.bar_baz`, no warning would come here.
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
});

it('translates the presets of the system only', () => {
  const names = ['system', 'company'].map((scope) => presetLabel({ scope, name: 'Sleep & Mood' }));
  expect(names).toEqual(['Schlaf & Stimmung', 'Sleep & Mood']);
});

it('words every attention rule as the rule table does', () => {
  for (const { key, nameDe } of Object.values(ATTENTION_RULES)) {
    expect(attentionFactorTitle(t, key)).toBe(nameDe);
  }
  expect(attentionFactorTitle(t, 'new_rule', 'New rule')).toBe('New rule');
  expect(attentionFactorMeasurement(t, 'logging_gap', 6, 4)).toBe('6 Tage, Schwelle 4 Tage');
  // The negative value is turned round into a count, so -22 reads as 22 days and the threshold is
  // dropped.
  expect(attentionFactorMeasurement(t, 'contract_days_left', -22, 14)).toBe(
    'Seit 22 Tagen beendet',
  );
  const indicators = ['75 percent', 'threshold 40 percent', '1/4'];
  // Only the third indicator is used as it arrives; the first two lines are made anew from `value`
  // and `threshold`.
  expect(
    attentionFactorIndicators(t, { type: 'training_miss', value: 75, threshold: 40, indicators }),
  ).toEqual(['Gemessen: 75 %', 'Schwelle: 40 %', 'Geplante Einheiten absolviert: 1/4']);
  // With -5 days left the measured line is omitted, and without a third indicator there is no end
  // date, which leaves the threshold alone.
  const over = { type: 'contract_days_left', value: -5, threshold: 14, indicators: [] } as const;
  expect(attentionFactorIndicators(t, over)).toEqual(['Schwelle: 14 Tage']);
});
