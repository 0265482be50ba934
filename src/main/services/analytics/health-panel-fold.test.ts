/*
 * Feeds hand-made sensor rows to a HealthPanelFold and compares the model it returns. All tests
 * but the one on sleep stages start from folded(), which has consumed one night, the same row
 * again and a manual copy of it. Zone, first day and current time are passed in, so the results
 * don't depend on the machine's clock.
 */
import { expect, it } from 'vitest';
import { HealthPanelFold } from './health-panel-fold';

/**
 * 21:00 UTC is 23:00 in Berlin, so still 9 October there, yet the value is expected on 10 October.
 */
const night = {
  id: 'night',
  metric_key: 'sleep_asleep_min',
  value_number: 400,
  measured_at: '2026-10-09T21:00:00Z',
  source_type: 'health_connect',
  source_id: 'com.example.watch',
};

function folded() {
  const fold = new HealthPanelFold(
    'Europe/Berlin',
    '2026-10-01',
    Date.parse('2026-10-10T12:00:00Z'),
  );
  for (const row of [night, night, { ...night, id: 'typed', source_type: 'manual' }])
    fold.consume(row);
  return fold;
}

it("counts a sensor's reading once, on the day of waking, and nothing typed by hand", () => {
  expect(folded().model()).toMatchObject({
    series: [{ daily: [{ day: '2026-10-10', value: 400, sampleCount: 1 }], sources: ['Watch'] }],
    nightLatest: { measuredAt: night.measured_at },
  });
});

it('keeps no trace of a key that turns out to be withheld', () => {
  const fold = folded();
  fold.withhold([night.metric_key]);
  expect(fold.model()).toEqual({
    series: [],
    nightDaily: {},
    nightLatest: null,
    sources: [],
    withheld: [night.metric_key],
  });
});

it('takes the stages of a night from one of two apps, so that they fit into it', () => {
  const fold = new HealthPanelFold(
    'Europe/Berlin',
    '2026-10-01',
    Date.parse('2026-10-10T12:00:00Z'),
  );
  // The watch's night adds up to 90 + 310 = 400 minutes, the phone's to 200 + 150 = 350. Taking
  // the larger value of each stage would give 510, longer than either.
  const apps = { watch: { deep: 90, light: 310 }, phone: { deep: 200, light: 150 } };
  for (const [source_id, stages] of Object.entries(apps)) {
    for (const [stage, value_number] of Object.entries(stages))
      fold.consume({
        ...night,
        id: source_id + stage,
        source_id,
        value_number,
        metric_key: `sleep_${stage}_min`,
      });
  }
  expect(fold.model().nightDaily).toMatchObject({
    sleep_deep_min: [{ value: 90 }],
    sleep_light_min: [{ value: 310 }],
  });
});

it('goes on with the same metric when a new watch stores it under another spelling', () => {
  const fold = folded();
  const pulse = { resting_hr_bpm: '2026-10-08', resting_heart_rate: '2026-10-09' };
  for (const [metric_key, day] of Object.entries(pulse))
    fold.consume({ ...night, id: day, metric_key, value_number: 52, measured_at: `${day}T05:00Z` });
  const days = Object.values(pulse).map((day) => ({ day, value: 52 }));
  expect(fold.model().nightDaily.resting_hr_bpm).toMatchObject(days);
  // Withholding one spelling must shut out the other too, so the late row can't bring the metric
  // back.
  fold.withhold(['resting_hr_bpm']);
  fold.consume({ ...night, id: 'late', metric_key: 'resting_heart_rate', value_number: 52 });
  expect(fold.model().nightDaily.resting_hr_bpm).toBeUndefined();
});
