import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { expect, it } from 'vitest';
import { rendererSyncPayload, SENSOR_MIRROR_SYNC_OPTIONS } from './sync-options';

it('asks the server to keep back each sensor metric once, the heart rate first', () => {
  const { omitMetricKeys } = SENSOR_MIRROR_SYNC_OPTIONS;
  expect(omitMetricKeys[0]).toBe('heart_rate');
  expect(omitMetricKeys).toContain('hrv_sdnn_ms');
  expect(new Set(omitMetricKeys).size).toBe(omitMetricKeys.length);
});

it('announces the rows of most tables, and of the heavy ones only that they changed', () => {
  const changes = { inserts: [{ id: 'a' }], updates: [], deletes: ['b'] };
  expect(rendererSyncPayload('client_notes', changes)).toBe(changes);
  expect(rendererSyncPayload('audit_log', changes)).toEqual(EMPTY_CHANGE_SET);
});
