/*
 * Checks that of two exceptions for the same day and feature the one updated last decides alone,
 * whether it skips, replaces or merely notes.
 */
import { expect, it } from 'vitest';
import { excusedDays, workoutExceptions } from './day-overrides';

const DAY = '2026-10-08';
const exception = (feature: string, mode: string, updated_at: string, payload?: object) => ({
  ...{ feature, mode, override_date: DAY, updated_at },
  payload: JSON.stringify(payload ?? {}),
});

it("lets the latest change of a day hold when the client's exception meets the trainer's", () => {
  const [before, after] = ['2026-10-05T08:00:00Z', '2026-10-06T08:00:00Z'];
  const swapped = exception('workout', 'replace', after, { workout_id: 'swim' });
  expect(workoutExceptions([exception('workout', 'skip', before), swapped])).toEqual({
    skipDates: [],
    replacements: new Map([[DAY, 'swim']]),
  });
  // Now the skip is the later one, by a day, so the swap is dropped although it comes last in the
  // list.
  expect(workoutExceptions([exception('workout', 'skip', '2026-10-07'), swapped])).toEqual({
    skipDates: [DAY],
    replacements: new Map(),
  });
  // The later note hides the skip, so the survey is due again.
  const due = [exception('survey', 'skip', before), exception('survey', 'note', after)];
  expect(excusedDays(due, 'survey')).toEqual(new Set());
});
