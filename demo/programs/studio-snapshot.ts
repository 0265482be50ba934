/*
 * Compiles a studio source into a dated snapshot of phases, plans and workouts, and merges a new
 * snapshot with an earlier one. The ids are derived from the program id and the place within the
 * program, so two snapshots of one program can be matched by id, which is what `keepingPast`
 * relies on. `assertPublishable` runs the same compilation, but only to look for issues.
 */
import { groupBy } from '@shared/core/group-by';
import { addDays } from '@shared/days/civil-day';
import type {
  ProgramPhase,
  ProgramPlan,
  ProgramSnapshot,
  ProgramWorkout,
} from '@shared/programs/program-snapshot';
import {
  compileStudioPreview,
  type StudioPreviewOptions,
  type StudioPreviewWeek,
} from '@shared/programs/studio-preview';
import type { StudioSource } from '@shared/programs/studio-source';
import { Seed } from '../data/seed';
import { Refusal } from '../http/refusal';

/** The same place in the same program always has the same id, so publishing again updates rows. */
export const idsOf = (programId: string) => new Seed(programId, new Date(0));

function workoutsOf(week: StudioPreviewWeek, program_id: string): ProgramWorkout[] {
  const ids = idsOf(program_id);
  // `order_in_day` counts the earlier sessions of the same day, so sessions on days 1, 1 and 2 get
  // 0, 1 and 0. `week.index` starts at 1, the `week_index` in a prescription at 0. The sets of an
  // entry all share one `values` object.
  return week.sessions.map((session, index) => ({
    id: ids.id('workout', week.index, session.source_id),
    name: session.name,
    day_index: session.day,
    order_in_day: week.sessions.slice(0, index).filter(({ day }) => day === session.day).length,
    specific_dates: [session.date],
    notes: null,
    entries: session.entries.map((entry, order_index) => ({
      id: ids.id('entry', week.index, session.source_id, entry.id),
      kind: entry.activity_type ? 'activity' : 'exercise',
      exercise_id: entry.exercise_id || null,
      activity_type: entry.activity_type || null,
      order_index,
      notes: entry.notes || null,
      prescription: {
        program_context: { program_id, week_index: week.index - 1, source_entry_key: entry.id },
        sets: Array(entry.sets).fill(entry.values),
      },
    })),
  }));
}

/** One phase with one plan for each block. */
export function studioSnapshot(
  programId: string,
  source: StudioSource,
  options: StudioPreviewOptions,
): ProgramSnapshot {
  const { start_date } = options;
  const ids = idsOf(programId);
  const blocks = groupBy(compileStudioPreview(source, options).weeks, (week) => week.block_id);
  const phases = [...blocks].flatMap(([blockId, weeks]): ProgramPhase[] => {
    const [first] = weeks;
    if (!first) return [];
    // Week 1 begins on `start_date`, so a block whose first week is 3 begins 14 days later. With
    // two weeks it ends 13 days after that, since the end date is its last day. This takes the
    // weeks of a block to be consecutive.
    const begins = addDays(start_date, (first.index - 1) * 7);
    const span = {
      name: first.block_name,
      start_date: begins,
      end_date: addDays(begins, weeks.length * 7 - 1),
    };
    const workouts = weeks.flatMap((week) => workoutsOf(week, programId));
    const plan = { id: ids.id('plan', blockId), ...span, workouts };
    return [{ id: ids.id('phase', blockId), ...span, plans: [plan] }];
  });
  return { source: { id: source.id, content_version: source.schema_version }, start_date, phases };
}

/** The next version, in which the days before `today` stay as they were planned. */
export function keepingPast(
  earlier: ProgramSnapshot,
  next: ProgramSnapshot,
  today: string,
): ProgramSnapshot {
  // Days compare as strings, which works because the year comes first. Today is not past, and a
  // workout with several dates is past only when the last of them is.
  const isPast = ({ specific_dates }: ProgramWorkout) =>
    specific_dates?.every((day) => day < today) ?? false;
  const pastOf = new Map(
    earlier.phases
      .flatMap(({ plans }) => plans)
      .map((plan) => [plan.id, plan.workouts.filter(isPast)]),
  );
  const merged = (plan: ProgramPlan): ProgramPlan => {
    const past = pastOf.get(plan.id) ?? [];
    // Past workouts of the new version are dropped, since those days are settled. One that moved
    // from a past day to a later one is dropped too: its id is already among the kept ones and
    // must not occur twice.
    const ahead = plan.workouts.filter(
      (workout) => !isPast(workout) && !past.some(({ id }) => id === workout.id),
    );
    return { ...plan, workouts: [...past, ...ahead] };
  };
  const kept = new Set(next.phases.map(({ id }) => id));
  // A phase missing from the new version survives only if it has past workouts, and then with
  // those alone.
  const dropped = earlier.phases.filter(
    ({ id, plans }) => !kept.has(id) && plans.some((plan) => pastOf.get(plan.id)?.length),
  );
  const phases = [
    ...dropped.map((phase) => ({
      ...phase,
      plans: phase.plans.map((plan) => ({ ...plan, workouts: pastOf.get(plan.id) ?? [] })),
    })),
    ...next.phases.map((phase) => ({ ...phase, plans: phase.plans.map(merged) })),
  ];
  return { ...next, phases };
}

export function assertPublishable(source: StudioSource): void {
  // The issues of a source don't depend on its dates.
  const { issues } = compileStudioPreview(source, { start_date: '2000-01-03' });
  if (issues.length > 0)
    throw new Refusal(422, 'program_invalid', 'The program has issues', { issues });
}
