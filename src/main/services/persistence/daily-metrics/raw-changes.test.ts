/*
 * Feeds pairs of stored row texts to the notifier and compares what the one registered listener
 * receives. The listener sits in module state, so it must be released.
 */
import { expect, it, vi } from 'vitest';
import { notifyMetricDailyRawChanges, setMetricDailyRawListener } from './raw-changes';

const row = (own: object = {}) =>
  JSON.stringify({
    user_id: 'client',
    company_id: 'studio',
    metric_key: 'steps',
    source_type: 'device',
    measured_at: '2026-09-04T10:00:00Z',
    ...own,
  });

it('names each day that a raw reading entered or left, once', () => {
  const listener = vi.fn();
  const release = setMetricDailyRawListener(listener);
  // The second change differs from the first only in its value, which a notice leaves out, so both
  // collapse into one notice for 4 September.
  notifyMetricDailyRawChanges('metric_entries', [
    { before: row(), after: row({ measured_at: '2026-09-05T10:00:00Z', value_number: 1 }) },
    { after: row({ value_number: 2 }) },
    { before: row({ source_type: 'manual' }), after: row({ source_type: 'trainer' }) },
    { before: row({ metric_key: 'mood' }), after: 'no JSON' },
    { before: row({ company_id: 7 }) },
  ]);
  const change = { subjectId: 'client', companyId: 'studio', measuredAt: '2026-09-04T10:00:00Z' };
  // A company id of 7 becomes null, and that makes a third, distinct notice.
  expect(listener.mock.calls).toEqual([
    [[change, { ...change, measuredAt: '2026-09-05T10:00:00Z' }, { ...change, companyId: null }]],
  ]);

  notifyMetricDailyRawChanges('profiles', [{ after: row() }]);
  notifyMetricDailyRawChanges('metric_entries', [{ after: row({ source_type: 'manual' }) }]);
  release();
  notifyMetricDailyRawChanges('metric_entries', [{ after: row() }]);
  // A call without notices never reaches the listener.
  expect(listener).toHaveBeenCalledOnce();
});
