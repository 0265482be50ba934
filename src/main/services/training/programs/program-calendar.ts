/*
 * Derives from the mirrored plans where a studio program now stands in the calendar: its first and
 * last day, the day where a plan stops short of its own workouts, and the day on which each week
 * begins. One query finds the program's workouts, deleted ones included, through the prescriptions
 * of their exercises. The live ones are spread out by date, matched with the terms of their plans
 * and then grouped by week.
 */
import { groupBy } from '@shared/core/group-by';
import { addDays } from '@shared/days/civil-day';
import { resolveClientZone } from '@shared/days/client-day';
import type { ProgramCalendar } from '@shared/programs/program-calendar';
import { parseSpecificDates } from '@shared/supplements/schedule';
import { workoutPlanTerm } from '@shared/training/planned-days';
import { z } from 'zod';
import type { MirrorReader } from '../../persistence/reader/mirror-reader';

/**
 * SQLite has no booleans, so isLive arrives as 0 or 1. The dates stay unchecked until
 * parseSpecificDates reads them.
 */
const plannedWorkout = z.object({
  isLive: z.number(),
  planId: z.string(),
  week: z.number(),
  day: z.number().nullable(),
  dates: z.unknown(),
});

/** Nothing but its entries' prescriptions tells which plans a program of the studio has become. */
const workoutsOf = (reader: MirrorReader, contractId: string | null, programId: string) =>
  reader.aggregate({
    from: {
      workout_plans: { client_contract_id: contractId },
      workouts: {},
      workout_exercises: {},
    },
    includeDeleted: ['workout_plans', 'workouts', 'workout_exercises'],
    sql: `SELECT DISTINCT w.id, p.id AS planId, w.day_index AS day, w.specific_dates AS dates,
        coalesce(p.deleted_at, w.deleted_at, e.deleted_at) IS NULL AS isLive,
        1 + (e.prescription ->> '$.program_context.week_index') AS week
      FROM workout_plans p
      JOIN workouts w ON w.workout_plan_id = +p.id
      JOIN workout_exercises e ON e.workout_id = +w.id
      WHERE iif(json_valid(e.prescription),
        e.prescription ->> '$.program_context.program_id', NULL) = ? AND week > 0`,
    values: [programId],
    row: plannedWorkout,
  });

/** Null for a program that has never arrived here: it may have been published a moment ago. */
export function programCalendar(
  reader: MirrorReader,
  contractId: string | null,
  programId: string,
): ProgramCalendar | null {
  // Deleted rows count here: a program whose plans are all deleted gets a calendar with a null
  // term instead of null.
  const known = workoutsOf(reader, contractId, programId);
  if (known.length === 0) return null;
  const workouts = known.flatMap(({ isLive, dates, ...workout }) =>
    isLive ? [...parseSpecificDates(dates)].map((date) => ({ ...workout, date })) : [],
  );
  // A plan without a live, dated workout has no key here, so it is not looked up and adds nothing
  // to the term.
  const workoutsIn = groupBy(workouts, ({ planId }) => planId);
  const plans = [...reader.byIds('workout_plans', workoutsIn.keys()).values()].flatMap((plan) => {
    const { timezone } = resolveClientZone(reader.get('profiles', plan.user_id ?? '')?.timezone);
    const term = workoutPlanTerm(plan, timezone);
    return term ? { ...term, workouts: workoutsIn.get(plan.id) ?? [] } : [];
  });
  // Starts of 2, 2 and 4 March give the middle one, 2 March. Of two starts the later is taken.
  const weeks = groupBy(
    plans.flatMap((plan) => plan.workouts),
    ({ week }) => week,
  );
  // A single workout may have been moved: the others of its week tell where that begins.
  const startOf = (inWeek: readonly { date: string; day: number | null }[]) =>
    inWeek.map(({ date, day }) => addDays(date, -(day ?? 0))).sort()[inWeek.length >> 1];
  // Civil days compare as text. A plan that ends on the 10th with a workout on the 15th is cut at
  // the 10th; one without an end cannot be cut.
  const cut = plans.find(({ to, workouts }) => to && workouts.some(({ date }) => date > to));
  const [from] = plans.map((plan) => plan.from).sort();
  const ends = plans.map((plan) => plan.to).sort();
  // A single plan without an end leaves the whole program open, whatever the others say.
  const to = ends.includes(null) ? null : (ends.at(-1) ?? null);
  return {
    term: from ? { from, to } : null,
    cutAt: cut?.to ?? null,
    weeks: Object.fromEntries([...weeks].map(([week, inWeek]) => [week, startOf(inWeek)])),
  };
}
