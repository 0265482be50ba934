/*
 * Checks that stored values read in German as the screens write them, one row for each kind of
 * value.
 */
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { storedValueText } from './stored-value';

// The end date is stored with a time, yet must read as a bare day.
it.each([
  ['workouts.rrule', 'FREQ=WEEKLY;BYDAY=TU', 'Jede Woche Di · ohne Ende'],
  ['phases.intent', 'endurance', 'Ausdauer'],
  ['phases.end_date', '2026-09-01T00:00:00Z', '01.09.2026'],
  ['client_goals.category', 'nutrition', 'Ernährung'],
  ['habits.schedule_kind', 'weekly_target', 'Mehrmals pro Woche'],
  ['habits.kind', 'quit', 'Ablegen'],
])('writes %s as its form does: %s', (field, stored, text) => {
  expect(storedValueText(i18n.t, field, stored)).toBe(text);
});
