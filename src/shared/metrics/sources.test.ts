/*
 * Checks how health sources are named, recognised and summarised, and how band keys are
 * normalised. The summaries run against a fixed `now`, with readings dated by their age in days,
 * so the cases don't depend on the clock.
 */
import { expect, it } from 'vitest';
import { DAY_MS } from '../days/civil-day';
import { normaliseMetricBandKeys } from './band-keys';
import { healthSourceDisplayName } from './source-names';
import { detectWearableSource } from './wearable-catalogue';
import { createWearableSourceAccumulator } from './wearable-sources';

it.each([
  [' ', null],
  ['0F1E2D3C4B5A69788796A5B4', null],
  ['com.apple.health.0F1E2D3C-4B5A-4978-8796-A5B4C3D2E1F0', 'Apple Health'],
  ['My Watch 2.0', 'My Watch 2.0'],
  ['com.example.sleepCycle_pro.android', 'Sleep Cycle Pro'],
  ['com.app', 'App'],
  ['...', null],
])('names the source %j %j', (id, name) => expect(healthSourceDisplayName(id)).toBe(name));

it.each([
  ['COM.A.B', 'exact'],
  ['com.a.b.c', 'long'],
  ['com.a.c', 'short'],
  ['org.a', undefined],
])('recognises %s by the %s rule', (id, name) => {
  // The broadest rule stands first and the exact one last, so taking the first match would fail:
  // exact beats prefix, the longer prefix beats the shorter, and case is ignored.
  const rules = [
    ['short', 'prefix', 'com.a'],
    ['long', 'prefix', 'com.a.b'],
    ['exact', 'exact', 'com.a.b'],
  ] as const;
  const sources = rules.map(([name, mode, id]) => ({
    name,
    match: [{ platform: 'health_connect' as const, mode, id }],
    gaps: [],
    values: {},
  }));
  expect(detectWearableSource('health_connect', id, { sources })?.name).toBe(name);
});

const now = Date.parse('2026-10-10T12:00:00Z');

it.each([
  ['a gap', { steps: 1 }, [], [{ gaps: { length: 1 }, sourceName: 'Uhr' }]],
  ['no gap once the value arrives', { steps: 1, hrv_rmssd_ms: 13 }, [], [{ gaps: [] }]],
  ['no source that fell silent', { steps: 31 }, [], []],
  [
    'nothing of a withheld key',
    { steps: 9, hrv_rmssd_ms: 1 },
    ['hrv_rmssd_ms'],
    [
      {
        gaps: [],
        sourceName: null,
        metrics: [{ metricKey: 'steps' }],
        lastAt: '2026-10-01T12:00:00.000Z',
      },
    ],
  ],
])('lists %s', (_, daysAgo, withheld, summaries) => {
  const sources = createWearableSourceAccumulator(now);
  for (const [metric_key, days] of Object.entries(daysAgo)) {
    sources.add({
      source_type: 'health_connect',
      source_id: 'com.garmin.android.apps.connectmobile',
      source_name: ' Uhr ',
      metric_key,
      measured_at: new Date(now - days * DAY_MS).toISOString(),
    });
  }
  // Withholding comes after the readings were added, so it must undo their traces: the last time
  // falls back from the HRV of one day ago to the steps of nine days ago, and the key isn't
  // reported as a gap.
  sources.removeMetricKeys(withheld);
  expect(sources.summaries()).toMatchObject(summaries);
});

// The number and the blank are dropped, and `health.steps` repeats the metric that `steps_daily`
// already stands for.
it('keeps the first spelling of each band key', () => {
  expect(normaliseMetricBandKeys(['steps_daily', 7, ' ', 'health.steps'])).toEqual([
    { requestedKey: 'steps_daily', metricKey: 'health.steps' },
  ]);
});
