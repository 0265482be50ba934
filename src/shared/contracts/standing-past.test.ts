/*
 * Plays random sequences of edits against seven kinds of rows and checks that days already over
 * keep the answers they gave before each edit. A `Kind` supplies a first row, possible edits, a
 * way to keep the old state as a past row, and a count of what is due on a day. `keepsItsPast`
 * moves the date on, asks, edits, and asks again with the current row and its pasts together. The
 * old state has to be copied before the changes are merged, since the copy is taken from the
 * unedited row.
 */
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { toHabitCardVM } from '@/features/habits/lib/habit-records';
import { sum } from '../core/numbers';
import { addDays, eachDay } from '../days/civil-day';
import { pastRowId } from '../days/past-rows';
import { onClientCalendar, scheduledDosesInWindow, withPasts } from '../habits/habit-days';
import { pauseColumns } from '../habits/habit-pause';
import { makeNutritionTargetResolver } from '../nutrition/nutrition-day';
import { pastCopyOf } from '../sdk/past-copies';
import type { TableName } from '../sdk/schema/tables';
import type { TableRow } from '../sdk/table-row';
import { supplementDaySlotResolver } from '../supplements/dose-slots';
import { isPlanOpen } from '../supplements/schedule';
import { askedSurveys } from '../surveys/client-surveys';
import {
  type PlannedWorkoutFields,
  plannedWorkouts,
  type WorkoutPlanFields,
} from '../training/planned-days';

/**
 * Rows begin a week after the first day that is asked about, so something due too early shows up
 * as well. A history of 12 waits of 9 days reaches 108 days past `BEGUN`, to 2026-06-25, and so
 * runs well beyond `OVER`.
 */
const [SIGNED, BEGUN, OVER] = ['2026-03-02', '2026-03-09', '2026-05-03'];
const noon = (day: string) => `${day}T12:00:00.000Z`;
const OWN = {
  id: '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8',
  client_contract_id: 'contract',
  created_at: noon(BEGUN),
};
/**
 * The parent plans stay fixed while workouts or supplements are edited, so a changed answer can
 * only come from the edited row or its pasts.
 */
const PUBLISHED = { id: 'plan', start_date: BEGUN, end_date: OVER, published_at: noon(BEGUN) };
const SUPPLEMENT_PLAN = {
  id: 'plan',
  status: 'active',
  start_date: BEGUN,
  end_date: OVER,
} as const;

/** The hours of the day's workouts, so that another time shows as another day does. */
const plannedOn = (
  day: string,
  plans: readonly WorkoutPlanFields[],
  workouts: readonly PlannedWorkoutFields[],
) =>
  sum(
    plannedWorkouts({ plans, workouts, clientId: 'client', timeZone: 'UTC' }, day, day).map(
      ({ workout }) => Number.parseInt(workout.scheduled_time ?? '', 10),
    ),
  );

/** It ends, goes on after its end, or turns out to begin today. */
const OTHER_DAYS = [
  (today: string) => ({ end_date: today }),
  (today: string) => ({ end_date: addDays(today, 9) }),
  (today: string) => ({ start_date: today }),
];

/** One kind of what a client is given: how it begins, what a trainer does to it, and what it asks. */
interface Kind<Row> {
  /**
   * The state on `BEGUN`; `keepsItsPast` adds `updated_at` itself.
   */
  readonly first: Row;
  /**
   * Chosen by index, in any order and repeatedly, so an edit must make sense on a row that earlier
   * ones have already changed.
   */
  readonly edits: readonly ((today: string, row: Row) => Partial<Row>)[];
  /** Of the edited row, to be kept beside it. `rows` are all that there are. */
  past?(row: Row, changes: Partial<Row>, rows: readonly Row[], today: string): Row | null;
  /** Tells of any day how much is due. */
  due(rows: readonly Row[], today: string): (day: string) => number;
  /**
   * When true, the 14 days after the edit must have nothing due. False promises nothing, so a
   * state that may still have due days, such as a pause, belongs under false.
   */
  isOff(row: Row): boolean;
}

/** As the repository stores it with the edit. Its last day is `days` before that. */
const copyOf =
  (table: TableName, days = 1) =>
  <Row extends { readonly id: string }>(
    row: Row,
    changes: Partial<Row>,
    rows: readonly Row[],
    today: string,
  ) => {
    // With `days` 1 the copy ends yesterday and today belongs to the edited row; with 0 the copy
    // keeps today too.
    const moment = { until: addDays(today, -days), now: noon(today) };
    const past = pastCopyOf(table, row, changes, moment);
    // A second edit on one day must not add another past, because the first copy already holds
    // what stood before. Today's id is checked too: a plan closed on 2026-04-01 has a copy up to
    // that day, and a further edit then would otherwise add one up to 2026-03-31.
    const kept = [moment.until, today].map((day) => pastRowId(row.id, day));
    return rows.some(({ id }) => kept.includes(id)) ? null : past;
  };

const workout: Kind<TableRow<'workouts'>> = {
  first: {
    ...OWN,
    workout_plan_id: 'plan',
    rrule: 'FREQ=WEEKLY;BYDAY=MO,TH',
    scheduled_time: '07:00',
  },
  edits: [
    () => ({ name: 'Push' }),
    () => ({ scheduled_time: '18:00' }),
    () => ({ rrule: 'FREQ=DAILY;INTERVAL=3' }),
    () => ({ rrule: 'FREQ=WEEKLY;BYDAY=TU;COUNT=9' }),
    () => ({ rrule: null }),
    (today) => ({ specific_dates: [addDays(today, 2), addDays(today, -2)] }),
    (today) => ({ deleted_at: noon(today) }),
  ],
  isOff: ({ deleted_at }) => Boolean(deleted_at),
  past: copyOf('workouts'),
  // A move from 07:00 to 18:00 turns 7 into 18, which a mere count of workouts would miss.
  due: (workouts) => (day) => plannedOn(day, [PUBLISHED], workouts),
};

const workoutPlan: Kind<TableRow<'workout_plans'>> = {
  first: { ...OWN, published_at: noon(BEGUN) },
  edits: [
    () => ({ notes: 'Slowly' }),
    ...OTHER_DAYS,
    () => ({ published_at: null }),
    (today) => ({ published_at: noon(today), is_active: true, archived_at: null }),
    () => ({ is_active: false }),
    (today) => ({ archived_at: noon(today) }),
  ],
  // A missing `is_active` counts as on, hence the comparison with false. An archived plan is off
  // only without an end date; with one, its coming days are not required to be empty.
  isOff: ({ published_at, is_active, archived_at, end_date }) =>
    !published_at || (archived_at ? !end_date : is_active === false),
  past: copyOf('workout_plans'),
  // Here the plan varies and its workout stands still: a due day gives 7, a free one 0, and a
  // workout counted twice would give 14.
  due: (plans) => (day) =>
    plannedOn(day, plans, [
      { workout_plan_id: OWN.id, rrule: 'FREQ=DAILY;INTERVAL=2', scheduled_time: '07:00' },
    ]),
};

const habit: Kind<TableRow<'habits'>> = {
  first: { ...OWN, start_date: BEGUN, is_active: true },
  edits: [
    () => ({ name: 'Walk', metric_key: 'steps' }),
    ...OTHER_DAYS,
    () => ({ is_active: false }),
    (today) => ({ is_active: false, archived_at: noon(today) }),
    () => ({ is_active: true, archived_at: null }),
    (today) => pauseColumns(today, 3),
    () => ({ paused_from: null, paused_until: null }),
    () => ({ schedule_kind: 'daily', scheduled_times: '{07:00,19:00}' }),
    () => ({ schedule_kind: 'weekdays', weekdays: '{1,2,4}' }),
    () => ({ schedule_kind: 'rrule', rrule_string: 'FREQ=DAILY;INTERVAL=3' }),
  ],
  // A pause is left out, since it covers a few days and doses may follow within the 14 that are
  // checked.
  isOff: ({ is_active, archived_at }) => !is_active || Boolean(archived_at),
  past: copyOf('habits'),
  // The pasts are joined to their habit before anything is counted, and the calendar has no days
  // off, so only the rows decide the result.
  due(rows) {
    const calendar = { isOff: () => false, timeZone: 'UTC' };
    const habits = withPasts(rows.map((row) => toHabitCardVM(row, null))).map((each) =>
      onClientCalendar(each, calendar),
    );
    return (day) => sum(habits.map((each) => scheduledDosesInWindow(each, day, day)));
  },
};

const supplement: Kind<TableRow<'supplement_plan_items'>> = {
  first: { ...OWN, plan_id: 'plan', rrule_string: 'FREQ=DAILY;INTERVAL=2' },
  edits: [
    () => ({ name: 'Zinc' }),
    () => ({ rrule_string: 'FREQ=WEEKLY;BYDAY=MO,FR' }),
    () => ({ rrule_string: '' }),
    () => ({ scheduled_times: ['08:00', '20:00'] }),
    (today) => ({ specific_dates: [addDays(today, 2), addDays(today, -2)] }),
    (today) => ({ deleted_at: noon(today) }),
  ],
  isOff: ({ deleted_at }) => Boolean(deleted_at),
  past: copyOf('supplement_plan_items'),
  // The resolver is built once for a set of rows and a date, then asked day by day.
  due(items, today) {
    const slotsOn = supplementDaySlotResolver({
      plans: [SUPPLEMENT_PLAN],
      items,
      today,
      timeZone: 'UTC',
    });
    return (day) => slotsOn(day).length;
  },
};

const supplementPlan: Kind<TableRow<'supplement_plans'>> = {
  first: { ...OWN, start_date: BEGUN, status: 'active', end_date: '2026-04-20' },
  edits: [
    () => ({ notes: 'With water' }),
    // Its end is that of its doses, whatever the status says.
    ...OTHER_DAYS.map(
      (edit) => (today: string, row: TableRow<'supplement_plans'>) =>
        isPlanOpen(row) ? edit(today) : {},
    ),
    (today) => ({ status: 'completed', end_date: today }),
    () => ({ status: 'active', end_date: null }),
  ],
  isOff: ({ status }) => status !== 'active',
  // The day on which it is closed is its last.
  past(row, changes, ...rest) {
    // Closing means open before the edit and not open after it, so a further edit of a closed plan
    // gets the usual copy. Completed on 2026-04-01, the plan's copy runs to that day; a new note
    // on the same date would end it on 2026-03-31.
    const isClosed = isPlanOpen(row) && !isPlanOpen({ ...row, ...changes });
    return copyOf('supplement_plans', isClosed ? 0 : 1)(row, changes, ...rest);
  },
  due(plans, today) {
    const slotsOn = supplementDaySlotResolver({
      plans,
      items: [{ id: 'zinc', plan_id: OWN.id }],
      today,
      timeZone: 'UTC',
    });
    return (day) => slotsOn(day).length;
  },
};

const nutritionPlan: Kind<TableRow<'nutrition_plans'>> = {
  first: { ...OWN, start_date: BEGUN, is_active: true, data: { calories: 2000 } },
  edits: [
    () => ({ name: 'Deficit' }),
    () => ({ is_active: false }),
    () => ({ is_active: true }),
    () => ({ data: { calories: 2300 } }),
    () => ({ end_date: '2026-04-20' }),
  ],
  isOff: ({ is_active }) => !is_active,
  past: copyOf('nutrition_plans'),
  // The answer is the target itself, so 2000 changed to 2300 is noticed; a day without a target
  // gives 0.
  due: (plans) => (day) => makeNutritionTargetResolver(plans)(day) ?? 0,
};

const survey: Kind<TableRow<'surveys'>> = {
  first: { ...OWN, is_active: true, rrule_string: 'FREQ=WEEKLY;BYDAY=MO,TH;COUNT=9' },
  edits: [
    () => ({ name: 'Check-in' }),
    () => ({ is_active: false }),
    () => ({ is_active: true }),
    () => ({ scheduled_times: ['18:00'] }),
    () => ({ rrule_string: 'FREQ=DAILY;INTERVAL=2' }),
    () => ({ rrule_string: null }),
    (today) => ({ specific_dates: [addDays(today, 2), addDays(today, -2)] }),
  ],
  isOff: ({ is_active }) => !is_active,
  past: copyOf('surveys'),
  // Looked up under the id of the current row, so what a past row asked must be filed there too,
  // or its days would read 0.
  due: (rows) => (day) =>
    askedSurveys(rows, { from: day, to: day }, 'UTC', []).get(OWN.id)?.length ?? 0,
};

function keepsItsPast<Row extends object>(kind: Kind<Row>): void {
  // Both bounds are inclusive, hence the length less 1. A wait of 0 puts two edits on the same
  // day.
  const steps = fc.array(fc.tuple(fc.nat(9), fc.nat(kind.edits.length - 1)), { maxLength: 12 });
  // The day is part of each text, so a failed comparison shows which day moved, as in `2026-03-12
  // 7`.
  function asked(rows: readonly Row[], days: readonly string[], today: string) {
    const dueOn = kind.due(rows, today);
    return days.map((day) => `${day} ${dueOn(day)}`);
  }
  fc.assert(
    fc.property(steps, (history) => {
      // Row, pasts and date start afresh inside the property, because fast-check runs it many
      // times and replays shorter histories after a failure.
      let row: Row = { ...kind.first, updated_at: noon(BEGUN) };
      let pasts: readonly Row[] = [];
      let today = BEGUN;
      for (const [wait, edit] of history) {
        const rows = [row, ...pasts];
        const past = eachDay(SIGNED, addDays(today, -1));
        const before = asked(rows, past, today);
        today = addDays(today, wait);
        // Time alone must not alter a finished day, so this is checked before any edit is made.
        expect(asked(rows, past, today)).toEqual(before);
        // Now includes the days just waited through: from 2026-03-09 with a wait of 5, `past` ends
        // on 03-08 and `known` on 03-13.
        const known = eachDay(SIGNED, addDays(today, -1));
        const due = asked(rows, known, today);
        const changes = kind.edits[edit]?.(today, row) ?? {};
        // Must run before `row` is replaced, and sees the rows as they were. A null becomes an
        // empty list, which `flat` removes.
        pasts = [...pasts, ...[kind.past?.(row, changes, rows, today) ?? []].flat()] as Row[];
        row = { ...row, ...changes, updated_at: noon(today) };
        const edited = [row, ...pasts];
        expect(asked(edited, known, today)).toEqual(due);
        // Starts tomorrow, because a plan closed today may still have today's doses.
        const coming = eachDay(addDays(today, 1), addDays(today, 14));
        // The day before `SIGNED` must be empty after any edit, even while the row is on.
        const free = [addDays(SIGNED, -1), ...(kind.isOff(row) ? coming : [])];
        // Asked as if two weeks had gone by, so the days that were still ahead at the edit are
        // read as past ones.
        expect(asked(edited, free, addDays(today, 14))).toEqual(free.map((day) => `${day} 0`));
      }
    }),
  );
}

// One test for each kind, so a failure names what was being edited.
it('no edit of a workout changes a day before it', () => keepsItsPast(workout));
it('no edit of a workout plan changes a day before it', () => keepsItsPast(workoutPlan));
it('no edit of a habit changes a day before it', () => keepsItsPast(habit));
it('no edit of a supplement changes a day before it', () => keepsItsPast(supplement));
it('no edit of a supplement plan changes a day before it', () => keepsItsPast(supplementPlan));
it('no edit of a nutrition plan changes a day before it', () => keepsItsPast(nutritionPlan));
it('no edit of a questionnaire changes a day before it', () => keepsItsPast(survey));
