/*
 * Plays random histories of edits on one plan and compares two things after each edit: the days
 * before today with those logged while they were still to come, and the next 30 days with the
 * current rules. `asked` is that log, and `rows` is the plan as stored, with the rows that
 * `pastToKeep` adds.
 */
import fc from 'fast-check';
import { it } from 'vitest';
import { addDays, eachDay } from '../days/civil-day';
import { isPastRow } from '../days/past-rows';
import { rruleOccursOn } from '../rrule/rule-days';
import type { TableRow } from '../sdk/table-row';
import { expandPlannedDays } from './planned-days';
import { pastToKeep } from './workout-changes';

const timeZone = 'Europe/Berlin';
/**
 * A Monday. Ten edits, each up to nine days later, can reach past the change to summer time at the
 * end of March.
 */
const FIRST = '2026-03-02';
const plan = { id: 'plan', created_at: FIRST, published_at: FIRST };

const rule = fc.constantFrom(
  ...['MO', 'WE,TH', 'SU', 'TU'].map((days) => `FREQ=WEEKLY;BYDAY=${days}`),
  'FREQ=DAILY;INTERVAL=3',
  'FREQ=WEEKLY;INTERVAL=2;BYDAY=FR',
  'FREQ=DAILY;COUNT=9',
  null,
);
const workout = fc.record({ id: fc.uuid({ version: 4 }), rrule: rule });
const edit = fc.record({
  daysLater: fc.nat(9),
  kind: fc.constantFrom('change', 'change', 'add', 'delete'),
  place: fc.nat(5),
  added: workout,
});

const sameDays = (a: Iterable<string>, b: Iterable<string>) =>
  [...a].sort().join() === [...b].sort().join();

it("changes a running plan's workouts from today, and no day before it", () => {
  const history = fc.property(
    fc.array(workout, { minLength: 1, maxLength: 3 }),
    fc.array(edit, { minLength: 1, maxLength: 10 }),
    (given, edits) => {
      // Reads `rows` when called, so the log has to be extended before an edit changes them.
      const planned = (from: string, to: string) =>
        expandPlannedDays({ plans: [plan], workouts: rows, timeZone }, from, to);
      let rows: TableRow<'workouts'>[] = given.map((row) => ({
        ...row,
        workout_plan_id: plan.id,
        created_at: FIRST,
      }));
      let today = FIRST;
      const asked: string[] = [];
      return edits.every(({ daysLater, kind, place, added }) => {
        // With `daysLater` 0 this lies before `today`, so a second edit on the same day must log
        // nothing.
        const yesterday = addDays(today, daysLater - 1);
        asked.push(...planned(today, yesterday));
        today = addDays(today, daysLater);

        const current = rows.filter((row) => !isPastRow(row));
        // With no workout left, the index is NaN and `chosen` undefined, so the edit becomes an
        // addition.
        const chosen = current[place % current.length];
        if (kind === 'add' || !chosen) {
          rows = [...rows, { ...added, workout_plan_id: plan.id, created_at: today }];
        } else {
          // Needs the rows from before the edit, as the old rule tells which days to keep.
          const past = pastToKeep(chosen, plan, rows, today, timeZone);
          const changed = kind === 'change' ? [{ ...chosen, rrule: added.rrule }] : [];
          rows = [...rows.filter((row) => row !== chosen), ...changed, ...(past ? [past] : [])];
        }
        const rules = rows.filter((row) => !isPastRow(row));
        const coming = eachDay(today, addDays(today, 30)).filter((day) =>
          rules.some(({ rrule }) => rruleOccursOn(rrule, FIRST, day)),
        );
        return (
          sameDays(planned(FIRST, addDays(today, -1)), asked) &&
          sameDays(planned(today, addDays(today, 30)), coming)
        );
      });
    },
  );
  fc.assert(history, { numRuns: 300 });
});
