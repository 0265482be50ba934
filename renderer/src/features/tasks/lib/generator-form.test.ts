/*
 * Tests the way from a stored generator to its form and back to the row that is written. Each case
 * alters one part of the form and passes the stored row along, so that the result shows what is
 * kept.
 */
import { expect, it } from 'vitest';
import { buildGeneratorWritePayload, toGeneratorForm } from './generator-form';

it('rewrites an older shape, drops a cleared setting and keeps unknown keys', () => {
  const stored = {
    schedule_type: 'daily',
    schedule_config: '{"interval":2,"future":1}',
    task_template: { title_template: 'Call', default_priority: 'urgent' },
  };
  // The stored interval of 2 is emptied here, so it must be missing from the exact comparison
  // below, while `future` stays.
  const row = buildGeneratorWritePayload({ ...toGeneratorForm(stored), interval: '' }, stored);
  expect(row).toMatchObject({
    schedule_type: 'recurring',
    task_template: { title: 'Call', priority: 'critical' },
  });
  expect(row.schedule_config).toEqual({
    frequency: 'daily',
    time_of_day: '00:00',
    specific_days: [],
    future: 1,
  });
});

it.each([
  ['no_workout', { days: 90, other: 1 }],
  ['chat_no_response', { hours: 168 }],
])(
  'clamps the threshold of %s and keeps others only for the same trigger',
  (triggerType, thresholds) => {
    const stored = {
      schedule_type: 'triggered',
      trigger_config: { trigger_type: 'no_workout', thresholds: { days: 3, other: 1 } },
    };
    // 999 exceeds both limits. The unchanged trigger ends at 90 days and keeps `other`; the
    // switched one ends at 168 hours without it.
    const form = { ...toGeneratorForm(stored), triggerType, threshold: '999' };
    expect(buildGeneratorWritePayload(form, stored).trigger_config?.thresholds).toEqual(thresholds);
  },
);
