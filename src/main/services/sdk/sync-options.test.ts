/*
 * Checks the metric keys that a sensor pull asks the server to leave out: `heart_rate` leads and
 * none repeats.
 */
import { expect, it } from 'vitest';
import { SENSOR_MIRROR_SYNC_OPTIONS } from './sync-options';

it('asks the server to keep back each sensor metric once, the heart rate first', () => {
  const { omitMetricKeys } = SENSOR_MIRROR_SYNC_OPTIONS;
  expect(omitMetricKeys[0]).toBe('heart_rate');
  expect(omitMetricKeys).toContain('hrv_sdnn_ms');
  expect(new Set(omitMetricKeys).size).toBe(omitMetricKeys.length);
});
